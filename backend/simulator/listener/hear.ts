/**
 * What a line says, clause by clause. Whoever sits opposite (patient, relative, nurse) listens with this.
 *
 *   hear('开过刀没？哪一年的？', { about: 'cough' })
 *   → [{ act: 'ask', meaning: 'surgery', … }, { act: 'ask', meaning: 'surgery', side: 'onset', implied: true, … }]
 *
 * The tables are plain text in "../talk": acts.txt, symptoms.txt, history.txt and sides.txt hold example lines by
 * meaning, words.txt and cues.txt the words that tell a meaning, same.txt other words for the same. A new way of
 * asking is one more line there.
 */
import type { Facet, Topic } from '../topics'
import { EXAMPLES, isTest } from './examples'
import { formed, plain } from './plain'
import { isTopical, traitsOf, unitsOf, wordsIn, type Unit, type Word } from './words'
import { Weights } from './weights'

/** "ask" wants to know something; the others are the headings of acts.txt up to the point. */
export type ClauseAct =
  | 'ask'
  | 'greet'
  | 'introduce'
  | 'opening'
  | 'else'
  | 'more'
  | 'comfort'
  | 'privacy'
  | 'examine'
  | 'order'
  | 'admit'
  | 'operate'
  | 'spared'
  | 'treat'
  | 'advise'
  | 'offer'
  | 'summary'
  | 'invite'
  | 'consent'
  | 'thanks'
  | 'farewell'
  | 'agree'
  | 'focus'
  | 'news'
  | 'follows'
  | 'wait'
  | 'discuss'
  | 'again'
  | 'doubt'
  | 'chat'
  | 'rude'
  | 'machine'
  | 'askIllness'
  | 'verdict'
  | 'tell'

export interface Clause {
  /** The words as they were typed. */
  text: string
  act: ClauseAct
  /** Of a question the topic ("smoking", "it" where nothing was ever named); else the heading: "advise.rest". */
  meaning: Topic | 'it' | 'pain' | (string & {})
  /** What is asked of the topic; without it, whether and how. */
  side?: Facet
  /** 0 to 1. Below UNSURE nobody should build on it: ask back. */
  certainty: number
  /** The topic wasn't named: it is what the talk was about. */
  implied?: boolean
  /** The speaker took it for granted: "没有发烧吧？" claims false. */
  claim?: boolean
  /** Asked of earlier times: "以前有没有吐过血". */
  earlier?: boolean
  /** Forbids or puts off what it names: "先别推肾上腺素". */
  not?: boolean
  /** Drugs, persons, symptoms and parts of the body that were named. */
  words: readonly Word[]
}

export interface Context {
  /** What the talk was about last. */
  about?: Topic
}

export const UNSURE = 0.35

const own = (trait: string) =>
  trait.startsWith('cue:')
    ? trait.slice(4)
    : /^(symptom|illness|habit):/.test(trait)
      ? trait.slice(trait.indexOf(':') + 1)
      : null

interface Tables {
  acts: Weights
  topics: Weights
  sides: Weights
}
let tables: Tables | undefined

function learn(): Tables {
  const lessons = EXAMPLES.filter((one) => !isTest(one)).map(({ meaning, text }) => {
    const words = plain(text)
    const units = unitsOf(formed(words))
    return { meaning, traits: traitsOf(words, units), named: wordsIn(units).some(isTopical) }
  })
  const questions = lessons.filter(({ meaning }) => !meaning.startsWith('!'))
  const isSide = (meaning: string) => meaning.startsWith('.')
  return {
    acts: new Weights(
      lessons.map(({ meaning, traits }) => ({ traits, label: meaning.startsWith('!') ? meaning : 'ask' })),
      own,
    ),
    topics: new Weights(
      questions
        .filter(({ meaning, named }) => !isSide(meaning) || !named)
        .map(({ meaning, traits }) => ({ traits, label: isSide(meaning) ? 'it' : meaning })),
      own,
    ),
    sides: new Weights(
      questions.map(({ meaning, traits }) => ({ traits, label: isSide(meaning) ? meaning : 'whole' })),
      own,
    ),
  }
}
/** Read once, before the first line is heard. */
const known = () => (tables ??= learn())

const DENIED =
  /(没有?|不|无)(?!知道|舒服|多).{0,8}(吧|是吧|对吧|对吗|是吗)$|(?<!有)没有?(?!劲|力|精神|胃口).{1,6}吗$/
const ASSUMED = /(是吧|对吧|对吗|是吗|吧)$/
const FORBIDS = /别(?!的|人|处|家|墅)|不要|不能|不用|先不|不准|停(掉|用|了)|准备好/
const EARLIER = /以前|之前(?!吃)|过去|从前|曾经|原来/
/** "疼的时候出汗吗" asks about the sweat, not about the pain. */
const FRAME = /^.{0,9}?(的时候|时|之前|之后|以后|起来)(?!间|候)(?=.{2})/

const sure = (score: number) => Math.max(0, Math.min(1, score / 1.5))

function ask(text: string, clause: string, units: readonly Unit[], { about }: Context): Clause[] {
  const words = wordsIn(units)
  const traits = traitsOf(clause, units)
  const ranked = known().topics.judge(traits)
  const [best = { label: 'it', score: 0 }] = ranked
  const side = known().sides.judge(traits)[0]?.label ?? 'whole'
  const facet = side === 'whole' ? {} : { side: side.slice(1) as Facet }
  const claim = DENIED.test(text)
    ? { claim: false }
    : ASSUMED.test(text) && !/有没有|什么|哪|几|多/.test(text)
      ? { claim: true }
      : {}
  const common = { text, act: 'ask' as const, words }

  const framed = FRAME.exec(formed(clause))?.[0].length ?? 0
  const named = words.filter(isTopical)
  const outside = named.filter(({ start }) => start >= framed)
  const listed = (outside.length ? outside : named).map(({ id }) => id)
  if (listed.length && (best.label === 'it' || named.some(({ id }) => id === best.label)))
    return [...new Set(listed)].map((topic, index, all) => ({
      ...common,
      meaning: topic as Topic,
      ...(index === all.length - 1 || !facet.side ? facet : {}),
      ...claim,
      ...(EARLIER.test(text) && words.some(({ id, kind }) => id === topic && kind === 'symptom')
        ? { earlier: true }
        : {}),
      certainty: 1,
    }))
  if (best.label === 'it' || best.score < UNSURE) {
    const certainty = facet.side
      ? sure(
          Math.max(
            ...known()
              .sides.judge(traits)
              .slice(0, 1)
              .map(({ score }) => score),
          ),
        )
      : 0
    return [{ ...common, meaning: about ?? 'it', implied: true, ...facet, ...claim, certainty }]
  }
  return [{ ...common, meaning: best.label as Topic, ...facet, ...claim, certainty: sure(best.score) }]
}

const CUTS =
  /[，。？！；,.?!;…~\n]+|(?<=[一-鿿])\s+(?=[一-鿿])|(?<=吗|呢)(?=.{2})|(?<=.{3}(?:[不没].{1,2}|没有))(?=有没有|是不是|会不会)/

export function hear(line: string, context: Context = {}): Clause[] {
  const clauses: Clause[] = []
  let about = context.about
  for (const piece of line.normalize('NFKC').split(CUTS)) {
    const text = piece.trim()
    if (!text) continue
    const clause = plain(text).replace(/大小便|二便/g, '大便小便')
    const units = unitsOf(formed(clause))
    const act = known().acts.judge(traitsOf(clause, units))[0]
    if (act && act.label !== 'ask') {
      const meaning = act.label.slice(1)
      clauses.push({
        text,
        act: meaning.split('.')[0] as ClauseAct,
        meaning,
        certainty: sure(act.score),
        words: wordsIn(units),
        ...(FORBIDS.test(clause) ? { not: true } : {}),
      })
      continue
    }
    const asked = ask(text, clause, units, about ? { about } : {})
    clauses.push(...asked)
    const last = asked.at(-1)
    if (last && !last.implied) about = last.meaning as Topic
  }
  return clauses
}

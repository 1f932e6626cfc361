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
import { mended } from './sounds'
import { isTopical, traitsOf, unitsOf, wordsIn, type Unit, type Word, type WordKind } from './words'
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
  /** The patient is a small child, so that "he" is the patient. */
  child?: boolean
}

export const UNSURE = 0.35

const own = (trait: string) =>
  trait.startsWith('cue:')
    ? trait.slice(4)
    : /^(symptom|illness|habit):/.test(trait)
      ? trait.slice(trait.indexOf(':') + 1)
      : null

/** Which symptom it is tells nothing about the side that is asked of it. */
const anySymptom = (traits: ReadonlyMap<string, number>) =>
  new Map([...traits].filter(([trait]) => !trait.startsWith('symptom:')))

const SOME_SYMPTOM: Unit = { kind: 'symptom', words: [] }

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
    return { meaning, words, units, traits: traitsOf(words, units), named: wordsIn(units).some(isTopical) }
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
      questions.flatMap(({ meaning, traits, named, words, units }) => {
        const label = isSide(meaning) ? meaning : 'whole'
        // "头疼多少年了" stands under the headache, but asks since when.
        const aside =
          label === 'whole' &&
          wordsIn(units).some(({ kind }) => kind === 'symptom' || kind === 'illness') &&
          [...traits.keys()].some((trait) => trait.startsWith('cue:.'))
        if (aside) return []
        const lesson = { traits: anySymptom(traits), label }
        // "几天了" and "咳嗽几天了"
        const about =
          label === 'whole' || named ? [] : [{ traits: traitsOf(words, [SOME_SYMPTOM, ...units]), label }]
        return [lesson, ...about]
      }),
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
const EARLIER = /(?<![疼痛烧病作来饭吐食])(以前|之前|从前|原来|曾经|(?<![晕昏抽])过去)/
/** "疼的时候出汗吗" asks about the sweat, not about the pain. */
const FRAME = /^.{0,9}?(的时候|时|之前|之后|以后|(?<!晚上|早上|半夜)起来)(?!间|候)(?=.{2})/

/** "住院观察几天" counts no days, it only says a few. */
const SOME =
  /(这|前|过|那|等|好|没|观察|休息|住|住院|歇|养|做|查|问)(上|个)?几(?!岁|点|次|回|趟|片|粒|根|度|个)|几天(就|后|液)|(输|打|挂)几天|问你?几个|没什么|什么都|怎么都/g
const ASKS =
  /[?？]|吗|呢$|么$|什么|怎么|哪|谁|几|多少|多久|多大|多高|多重|多远|有没有|有无|是不是|是否|会不会|能不能|要不要|为什么|还是|贵姓|姓名|称呼|年龄|说说|讲讲|描述|介绍一下|指指|指一下|(.)[不没]\1|(.).{1,2}[不没]\2$|没有?$|不$|吧$/
const STATES =
  /^(如果|要是|万一|一旦)|[多少](喝|吃|动|走|休|睡|说)|^(赶紧|快|马上)|[了的]$|^你|\d|用|很|会|要|先|可以|放心|别|我|注意|记得|这|那|是|在|给|就|也/
const hasForm = (text: string, clause: string) =>
  !(/^(如果|要是|万一|一旦)/.test(clause) && !/[?？]$|吗$/.test(text)) &&
  [text, clause].some((one) => ASKS.test(one.replace(SOME, '')))
/** "过敏史" alone is a question, "手术很安全" isn't. */
const isTerse = (clause: string, units: readonly Unit[]) =>
  clause.length <= 9 &&
  !STATES.test(clause) &&
  units.filter((unit) => typeof unit === 'string').length <= (wordsIn(units).length ? 3 : 5)

/** After these "he" is somebody else than the patient. */
const PEOPLE: ReadonlySet<string> = new Set<Topic>(['family', 'parents', 'contact', 'smokers', 'companion'])
/** What a side already says: "吃完饭疼吗" asks about the pain, not about the appetite. */
const WITHIN: Partial<Record<Facet, readonly string[]>> = {
  eating: ['appetite', 'diet', 'meal', 'thirst'],
  moving: ['exercise', 'walking', 'job'],
  breathing: ['cough', 'nose', 'breathless'],
  posture: ['sleep', 'walking'],
  night: ['sleep'],
  pattern: ['sleep'],
  relief: ['sleep', 'appetite'],
  trigger: ['injury', 'diet', 'appetite', 'urine'],
  treatment: ['hospital'],
}
const PARTS: Partial<Record<string, Topic>> = { limb: 'limbWeak', skin: 'rash' }
/** What a topic is by itself: "咯血" asks for blood, not for its colour. */
const INHERENT: Partial<Record<Facet, readonly string[]>> = {
  colour: [
    'hemoptysis',
    'bloodVomit',
    'bloodUrine',
    'blackStool',
    'bleeding',
    'vaginalBleeding',
    'jaundice',
    'allergy',
    'ankleSwell',
    'lump',
    'plan',
    'wish',
  ],
  severity: ['heat', 'walking', 'chills'],
  relief: ['weight'],
  course: ['weight', 'appetite', 'hair', 'mood'],
  pace: ['panic', 'rebound'],
  character: ['touch', 'medication'],
  worse: ['touch'],
  amount: ['age', 'build', 'sex'],
  onset: ['meal', 'menses', 'day', 'age'],
}
/** A general word beside one that says it more exactly: "大便拉稀吗". */
const GENERAL: Partial<Record<string, readonly string[]>> = {
  stool: ['diarrhea', 'constipation', 'blackStool', 'bearing'],
  urine: ['polyuria', 'dysuria', 'bloodUrine', 'residue', 'retention'],
  diarrhea: ['blackStool', 'constipation'],
  throat: ['swallow', 'hemoptysis'],
  nose: ['smell'],
  toothache: ['bleeding'],
  hearing: ['bleeding'],
}

const sure = (score: number) => Math.max(0, Math.min(1, score / 1.5))

/** Who else is meant by a symptom or an illness: "身边有没有人发烧", "家里谁有糖尿病". */
function asOthers(clause: string, words: readonly Word[]): Topic | null {
  const who = words.filter(({ kind }) => kind === 'person').map(({ id }) => id)
  if (!who.length || /说|比|你(?!家|妈|爸)/.test(clause)) return null
  const has = (wanted: WordKind) => words.some(({ kind }) => kind === wanted)
  const ill = has('symptom') || /不舒服|有事|没事|生病|难受/.test(clause)
  if (words.some(({ id }) => id === 'smoking')) return 'smokers'
  if (words.some(({ id }) => id === 'pets')) return 'pets'
  if (who.includes('others')) return ill || /也|这样|一样|得|发病|症状/.test(clause) ? 'contact' : null
  if (has('illness') || /毛病|这种|这个病|变形|遗传/.test(clause)) return 'family'
  return ill ? 'contact' : null
}

interface Said {
  text: string
  clause: string
  units: readonly Unit[]
  traits: ReadonlyMap<string, number>
}

function ask({ text, clause, units, traits }: Said, { about, child }: Context, inLine: boolean): Clause[] {
  const words = wordsIn(units)
  const [first = { label: 'it', score: 0 }, second = first] = known().topics.judge(traits)
  const [side = { label: 'whole', score: 0 }] = known().sides.judge(anySymptom(traits))
  // "It" alone asks nothing.
  const best = first.label === 'it' && side.label === 'whole' ? second : first
  // What was taken as a drug isn't the cause.
  const drugs =
    (side.label === '.trigger' && /药/.test(clause)) ||
    (side.label === '.eating' && words.some(({ kind }) => kind === 'drug'))
  // "持续多久了" asks since when, "每次多久" how long it lasts.
  const lasting =
    side.label === '.pattern' && /(多久|几天|几年|多少年|几个月)了/.test(clause) && !/次/.test(clause)
  const facet =
    side.label === 'whole'
      ? {}
      : { side: drugs ? 'treatment' : lasting ? 'onset' : (side.label.slice(1) as Facet) }
  const claim = DENIED.test(text)
    ? { claim: false }
    : ASSUMED.test(text) && !/有没有|什么|哪|几|多/.test(text)
      ? { claim: true }
      : {}
  const common = { text, act: 'ask' as const, words }
  const sideOf = (topic: string) =>
    facet.side && INHERENT[facet.side]?.includes(topic) && !/色|什么|样/.test(clause) ? {} : facet

  // "他多大岁数得的" after the father's illness
  const them = about && PEOPLE.has(about) && !child && /他|她|老人/.test(text)
  if (them) {
    const since = best.label === 'age' ? { side: 'onset' as const } : facet
    return [{ ...common, meaning: about, implied: true, ...since, certainty: 1 }]
  }
  // "您父亲还在吗，有没有心脏病"
  const theirs = inLine && about && PEOPLE.has(about) && about !== 'companion' && !/你/.test(clause)
  if (theirs && words.some(({ kind }) => kind === 'illness'))
    return [{ ...common, meaning: 'family', certainty: 1 }]
  const others = asOthers(clause, words)
  if (others) return [{ ...common, meaning: others, certainty: 1 }]
  const within = (facet.side && WITHIN[facet.side]) || []
  const named = words.filter((word) => isTopical(word) && !within.includes(word.id))
  const framed = FRAME.exec(formed(clause))?.[0].length ?? 0
  const outside = named.filter(({ start }) => start >= framed)
  const ids = [...new Set((outside.length ? outside : named).map(({ id }) => id))]
  const listed = ids.includes('vaccine')
    ? ['vaccine']
    : ids.filter((id) => !GENERAL[id]?.some((exact) => ids.includes(exact)))
  const circumstance = within.includes(best.label)
  const inFrame = named.some(({ id }) => id === best.label)
  if (listed.length && (circumstance || best.label === 'it' || inFrame))
    return listed.map((topic, index) => ({
      ...common,
      meaning: topic as Topic,
      ...(index === listed.length - 1 ? sideOf(topic) : {}),
      ...claim,
      ...(EARLIER.test(text) && words.some(({ id, kind }) => id === topic && kind === 'symptom')
        ? { earlier: true }
        : {}),
      certainty: 1,
    }))
  const part = words.find(({ kind }) => kind === 'part')
  // "后背呢", "左手怎么样"
  if (part && best.score < 1 && (/呢$|怎么样$/.test(clause) || clause.length <= part.text.length + 1))
    return [{ ...common, meaning: PARTS[part.id] ?? (part.id as Topic), implied: true, certainty: 1 }]
  if (circumstance || best.label === 'it' || best.score < UNSURE) {
    const meaning = /疼/.test(clause) ? 'pain' : (about ?? 'it')
    const certainty = facet.side
      ? sure(side.score)
      : meaning === 'pain' || GOES_ON_ASKING.test(clause)
        ? 0.7
        : 0
    return [{ ...common, meaning, implied: true, ...facet, ...claim, certainty }]
  }
  const drug = words.some(({ kind }) => kind === 'drug') ? 0.7 : 0
  const certainty = Math.max(drug, sure(best.score))
  return [{ ...common, meaning: best.label as Topic, ...sideOf(best.label), ...claim, certainty }]
}

/** Never in the form of an open question. */
const STATEMENTS: ReadonlySet<string> = new Set<ClauseAct>([
  'advise',
  'order',
  'treat',
  'examine',
  'admit',
  'operate',
  'spared',
  'news',
  'verdict',
  'comfort',
  'tell',
  'introduce',
  'wait',
  'thanks',
])
const AGREES =
  /^(嗯|哦|噢|好|行|对|是|明白|知道|了|的|吧|啊|我|你|清楚|懂|收到|ok|原来|如此|这样|没事|没关系|那|可以|谢谢|呀|嘞)+$/
/** Never without that form. */
const QUESTIONS: ReadonlySet<string> = new Set(['!askIllness', '!invite', '!follows', '!else'])
/** "先去抽个血好吗" is an order all the same. */
const INVITES =
  /(好|行|可以|成)吗$|好不好$|行不行$|可不可以|能不能(把|少|抽|给|帮|先|让|配合)|^(能|可以)(把|给|帮|先|让我|配合)|知道吗$|^(我要|我给|我们|咱们|要|得|先|去|给你|需要|建议).*(看看|查查|查一下|看一下|明确|确定).{0,3}[有是]|^(先|再|去|得|要|给你)?(拍|做|查|抽|验|照)(个|一下|张|些).*(看|明确|确认)/

const BIDS =
  /^(以后|回去|写下|记下|千万|今后|记得|注意|每天|平时|尽量|最好|一定要|千万|多|少|得|要)|记得|一定要|尽量/

/** "如果一直吐要马上回来" */
const RETURNS = /^(如果|要是|万一|一旦).*(来|叫|告诉|找|说|急诊|复诊)/
/** "做个CT，看看里面有没有出血" */
const LOOKS = /^(看看|看一下|看|查查|明确|排除)/

/** "规律吗" goes on about whatever was told last. */
const GOES_ON_ASKING = /^(平时|现在|一般|都|还|那)?(规律|正常|准|多|经常|稳定)(吗|呢)$/

/** Goes on with what the clause before it did: "饭先别吃了，水也别喝". */
const GOES_ON: ReadonlySet<ClauseAct> = new Set<ClauseAct>([
  'advise',
  'order',
  'treat',
  'comfort',
  'admit',
  'operate',
  'tell',
])
const ADDRESS =
  /^(大爷|大妈|大娘|大叔|大姐|大哥|阿姨|叔叔|师傅|老师傅|老人家|老伯|姑娘|小伙子|小朋友|宝宝|同学|先生|女士|美女|帅哥|同志|老乡|哥们|兄弟|妈妈|家长|李明|那|嗯+|哦+|好|好的|对了|另外|还有|请问)+$/

function read(text: string) {
  const take = (clause: string) => {
    const units = unitsOf(formed(clause))
    return { clause, units, traits: traitsOf(clause, units) }
  }
  const typed = take(plain(text).replace(/大小便|二便/g, '大便小便'))
  const told = (trait: string) => /^(symptom|illness|habit|drug|person|cue):[^.]/.test(trait)
  if ([...typed.traits.keys()].some(told)) return typed
  // Nothing in it names a thing: perhaps a word was typed by its sound only.
  const spelt = take(mended(formed(typed.clause)))
  return wordsIn(spelt.units).some(isTopical) ? spelt : typed
}

const CUTS =
  /(?<=[，。？！；,.?!;…~\n])|(?<=[一-鿿])\s+(?=[一-鿿])|(?<=吗|呢)(?=[^，。？！,.?!]{2})|(?<=.{3}(?:[不没].{1,2}|没有))(?=有没有|是不是|会不会)/

export function hear(line: string, context: Context = {}): Clause[] {
  const clauses: Clause[] = []
  let about = context.about
  for (const piece of line.normalize('NFKC').split(CUTS)) {
    const text = piece.trim()
    const bare = text.replace(/[，。？！；,.?!;…~\s]+$/, '')
    if (!bare || (ADDRESS.test(bare) && line.length > text.length + 1)) continue
    const { clause, units, traits } = read(bare)
    const ranked = known().acts.judge(traits)
    const before = clauses.at(-1)
    const form = hasForm(text, clause)
    const question = form || (isTerse(clause, units) && !(before && GOES_ON.has(before.act)))
    const open =
      form && !bare.endsWith('吧') && !INVITES.test(clause) && !(BIDS.test(clause) && !/[?？]$/.test(text))
    // Nobody asks without the form of a question, though a few bare words do; nor orders with one.
    const act = ranked.find(({ label }) =>
      open
        ? !STATEMENTS.has(label.slice(1).split('.')[0]!)
        : form
          ? label !== '!tell'
          : label === 'ask'
            ? question
            : !QUESTIONS.has(label) && (label !== '!agree' || AGREES.test(clause)),
    )!
    const doubtful = question && act.score < (wordsIn(units).some(isTopical) ? 0.6 : 0.2)
    const looks = before?.act === 'order' && LOOKS.test(clause)
    if (!looks && (act.label === 'ask' || doubtful)) {
      if (before?.act === 'examine' && /疼/.test(clause) && /按|压|摸|敲|碰/.test(before.text))
        about = 'touch'
      const asked = ask(
        { text: bare, clause, units, traits },
        { ...context, ...(about ? { about } : {}) },
        clauses.length > 0,
      )
      if (about === 'touch' && asked[0]?.implied) asked[0] = { ...asked[0], meaning: 'touch', certainty: 1 }
      clauses.push(...asked)
      const last = asked.at(-1)
      if (last && !last.implied) about = last.meaning as Topic
      continue
    }
    const weak = act.score < 0.4
    const goesOn = before && GOES_ON.has(before.act) && (weak || LOOKS.test(clause))
    const bids = FORBIDS.test(clause) || BIDS.test(clause)
    const meaning = RETURNS.test(clause)
      ? 'advise.return'
      : goesOn
        ? before.meaning
        : !weak
          ? act.label.slice(1)
          : bids
            ? 'advise.other'
            : 'tell'
    clauses.push({
      text: bare,
      act: meaning.split('.')[0] as ClauseAct,
      meaning,
      certainty: sure(act.score),
      words: wordsIn(units),
      ...(FORBIDS.test(clause) ? { not: true } : {}),
    })
  }
  return clauses
}

/** What the three tables make of a clause, for whoever looks into a misunderstanding. */
export const judged = (traits: ReadonlyMap<string, number>) => ({
  acts: known().acts.judge(traits),
  topics: known().topics.judge(traits),
  sides: known().sides.judge(anySymptom(traits)),
})

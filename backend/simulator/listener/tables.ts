import { EXAMPLES, isTest } from './examples'
import { formed, plain } from './plain'
import { Weights } from './weights'
import { isTopical, traitsOf, unitsOf, wordsIn, type Unit } from './words'

type Traits = ReadonlyMap<string, number>

const own = (trait: string) =>
  trait.startsWith('cue:')
    ? trait.slice(4)
    : /^(symptom|illness|habit):/.test(trait)
      ? trait.slice(trait.indexOf(':') + 1)
      : null

/** Which symptom it is tells nothing about the side that is asked of it. */
const anySymptom = (traits: Traits) => new Map([...traits].filter(([trait]) => !trait.startsWith('symptom:')))

const SOME_SYMPTOM: Unit = { kind: 'symptom', words: [] }

const isSide = (meaning: string) => meaning.startsWith('.')

/** Three tables from one set of lines: what a clause does, what it is about, and which side of that it asks for. */
function learn() {
  const lessons = EXAMPLES.filter((one) => !isTest(one)).map(({ meaning, text }) => {
    const words = plain(text)
    const units = unitsOf(formed(words))
    return { meaning, words, units, traits: traitsOf(words, units), named: wordsIn(units).some(isTopical) }
  })
  const questions = lessons.filter(({ meaning }) => !meaning.startsWith('!'))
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

let tables: ReturnType<typeof learn> | undefined
/** Read before the first line is heard. */
const known = () => (tables ??= learn())

/** What a clause does, is about and asks of it, the likeliest first. */
export const judgeAct = (traits: Traits) => known().acts.judge(traits)
export const judgeTopic = (traits: Traits) => known().topics.judge(traits)
export const judgeSide = (traits: Traits) => known().sides.judge(anySymptom(traits))

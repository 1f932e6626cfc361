import type { CaseFile, Patient } from './case'
import { matter, sentencesIn, type Memory } from './recall'
import { PAINS } from './symptoms'
import type { Topic } from './topics'

/** Other words by which a case may speak of the same part. */
const NEAR: ReadonlyArray<readonly [part: RegExp, words: RegExp]> = [
  [/睾丸|蛋|阴囊|腹股沟|会阴|大腿根/, /大腿根|阴囊|睾丸/],
  [/胳膊|肩/, /胳膊|肩/],
  [/手|指/, /手(?!脚)|指/],
  [/脚/, /脚/],
  [/腿|膝/, /腿|膝/],
  [/屁股|臀/, /屁股/],
  [/背|腰/, /背|腰/],
]

/** Whether some part of the body hurts that the illness may or may not reach: "胳膊疼不疼". */
export function soreness(file: CaseFile, patient: Patient, part: string): Memory {
  const words = NEAR.find(([one]) => one.test(part))?.[1] ?? new RegExp(part)
  const told = [file.main, ...PAINS, 'numb' as const]
    .flatMap((topic) => {
      const known = matter(file, patient, topic)
      return known ? sentencesIn(known) : []
    })
    .find((text) => words.test(text) && /疼|酸|麻|窜|胀/.test(text))
  return told
    ? { answer: [told], absent: /不疼|没疼/.test(told) }
    : { answer: [`${part}不疼。`], absent: true }
}

const BOTH = /两|双|左右/
/** "左眼怎么样" of somebody whose right eye hurts; null where the question is about the ill side, or about none. */
export function otherSide(file: CaseFile, patient: Patient, topic: Topic, question: string) {
  const sides = question.match(/[左右](?=[边侧眼耳手脚腿胳肩膝腰胸])/g) ?? []
  const known = matter(file, patient, topic)
  if (new Set(sides).size !== 1 || !known) return null
  const hand = sides[0] ?? ''
  const told = sentencesIn(known).filter((text) => /[左右]/.test(text))
  if (!told.length || told.some((text) => BOTH.test(text))) return null
  const same = told.find((text) => text.includes(hand))
  if (same) return told[0]?.includes(hand) ? null : same
  const part = new RegExp(`${hand}[边侧眼耳手脚腿胳肩膝腰胸]`).exec(question)?.[0] ?? ''
  return `${part.replace('胳', '胳膊').replace('肩', '肩膀').replace('膝', '膝盖')}没事。`
}

const SPREADS: ReadonlySet<Topic> = new Set<Topic>(['rash', 'itch', 'swelling', 'numb'])
/** "胳膊上呢" of a rash that isn't there; null where it is, or where nothing can spread. */
export function unmarked(file: CaseFile, patient: Patient, topic: Topic, part: string) {
  const known = SPREADS.has(topic) && matter(file, patient, topic)
  const words = NEAR.find(([one]) => one.test(part))?.[1] ?? new RegExp(part)
  return known && !sentencesIn(known).some((text) => words.test(text) || /全身|浑身|身上/.test(text))
    ? `${part}上没有。`
    : null
}

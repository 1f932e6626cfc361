import type { CaseFile, Matters, Patient } from './case'
import { EXAMPLES } from './listener/examples'
import { plain } from './listener/plain'
import { matter, sentencesIn } from './recall'
import type { Topic } from './topics'

const pairsOf = (text: string) => {
  const letters = plain(text).replace(/[^一-鿿a-z0-9]/g, '')
  return new Set(
    Array.from({ length: Math.max(0, letters.length - 1) }, (_, at) => letters.slice(at, at + 2)),
  )
}

/** Pairs of letters that stand in questions of any kind: "什么", "时候", "有没". */
const COMMON = (() => {
  const meanings = new Map<string, Set<string>>()
  for (const { meaning, text } of EXAMPLES)
    for (const pair of pairsOf(text)) meanings.set(pair, (meanings.get(pair) ?? new Set()).add(meaning))
  return new Set([...meanings].filter(([, found]) => found.size > 12).map(([pair]) => pair))
})()

/** What a question has in common with a sentence, beyond the words of any question. */
export const shares = (question: string, sentence: string) => {
  const own = pairsOf(sentence)
  return [...pairsOf(question)].filter((pair) => !COMMON.has(pair) && own.has(pair)).length
}

export interface Own {
  topic: Topic
  answer: string
}

/** The sentence of the case (or of one thing in it) that speaks of what the question names, if there is one. */
export function ownWords(
  file: CaseFile,
  patient: Patient,
  question: string,
  { only, least = 0.3 }: { only?: Topic; least?: number } = {},
): Own | null {
  const asked = [...pairsOf(question)].filter((pair) => !COMMON.has(pair))
  if (!asked.length) return null
  let best: (Own & { shared: number }) | null = null
  const persona: Matters = file.people[patient.persona]?.matters ?? {}
  const topics = Object.keys({ ...file.matters, ...persona }) as Topic[]
  for (const topic of only ? [only] : topics) {
    const known = matter(file, patient, topic)
    const chief = topic === file.main ? [file.chief].flat() : []
    for (const answer of known ? [...sentencesIn(known), ...chief] : []) {
      const own = pairsOf(answer)
      const shared = asked.filter((pair) => own.has(pair)).length
      if (shared > (best?.shared ?? 0)) best = { topic, answer, shared }
    }
  }
  return best && best.shared / asked.length >= least ? best : null
}

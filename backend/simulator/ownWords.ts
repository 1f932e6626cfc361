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

/** In how many sorts of questions a pair of letters stands: "什么" in nearly all, "柿子" in none. */
const USES = (() => {
  const meanings = new Map<string, Set<string>>()
  for (const { meaning, text } of EXAMPLES)
    for (const pair of pairsOf(text)) meanings.set(pair, (meanings.get(pair) ?? new Set()).add(meaning))
  return new Map([...meanings].map(([pair, found]) => [pair, found.size]))
})()
const COMMON = new Set([...USES].filter(([, uses]) => uses > 12).map(([pair]) => pair))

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
    if (file.child && (topic === 'smoking' || topic === 'alcohol')) continue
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

/** Letters that join words and name nothing. */
const JOINING =
  /[的了是在有没不吗呢吧啊什么怎哪几多少这那你我他她它就也都还又再很太去来过上下个时候样得着把被给跟和到会能要想让]/

const ADDRESS = /小伙子?|姑娘|大爷|大妈|大姐|大哥|同学|师傅|奶奶|爷爷|阿姨|宝宝|孩子/g

/** What the case tells under a word that no table knows: "切子宫是哪一年的事", "那几个柿子". */
export function mention(file: CaseFile, patient: Patient, question: string): Topic | null {
  const named = [...pairsOf(question.replace(ADDRESS, ''))].filter(
    (pair) => !JOINING.test(pair) && (USES.get(pair) ?? 0) < 4,
  )
  if (!named.length) return null
  let best: { topic: Topic; told: number } | null = null
  for (const topic of Object.keys({ ...file.matters, ...file.people[patient.persona]?.matters }) as Topic[]) {
    const known = matter(file, patient, topic)
    const own = pairsOf(known ? sentencesIn(known).join('。') : '')
    const told = named
      .filter((pair) => own.has(pair))
      .reduce((sum, pair) => sum + 1 / (1 + (USES.get(pair) ?? 0)), 0)
    if (told > (best?.told ?? 0.3)) best = { topic, told }
  }
  return best?.topic ?? null
}

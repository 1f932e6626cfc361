export const sentencesOf = (text: string): readonly string[] => text.match(/[^。！？]+[。！？]?/g) ?? []

/** "不恶心，没吐，也没拉肚子。" */
export function joined(denials: string[]) {
  if (denials.length > 3) return '这些都没有。'
  const last = denials.pop() ?? ''
  const also = denials.length && /^[没不]/.test(last) ? '也' : ''
  return [...denials, also + last].join('，') + '。'
}

const pairs = (text: string) => {
  const letters = text.replace(/[^一-鿿]/g, '')
  return Array.from({ length: Math.max(0, letters.length - 1) }, (_, at) => letters.slice(at, at + 2))
}

/** How much two questions have in common, from 0 to 1. */
export function likeness(one: string, other: string) {
  const [own, others] = [one, other].map((text) => new Set(pairs(text))) as [Set<string>, Set<string>]
  const shared = [...own].filter((pair) => others.has(pair)).length
  return own.size + others.size ? (2 * shared) / (own.size + others.size) : Number(one === other)
}

/** Says in other words what has just been said. */
export function echoes(text: string, said: string) {
  if (said.includes(text)) return true
  const known = new Set(pairs(said))
  const own = pairs(text)
  return own.length > 2 && own.filter((pair) => known.has(pair)).length / own.length >= 0.6
}

/** Causes that can be asked for one by one, and how somebody says that it wasn't that. */
const CAUSES: ReadonlyArray<readonly [RegExp, string]> = [
  [/吃|喝|食/, '没吃什么特别的'],
  [/凉|寒|淋|冷/, '没着凉'],
  [/累|熬夜/, '也不算累'],
  [/气/, '没生气'],
]

/** "没着凉，就是昨天跟人吵了一架。" */
export function caused(answer: string, asked: string) {
  const cause = CAUSES.find(([words]) => words.test(asked))
  if (!cause || cause[0].test(answer) || /^(没|想不起|说不|不知道)/.test(answer)) return answer
  return `${cause[1]}，就是${answer}`
}

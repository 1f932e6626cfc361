export const sentencesOf = (text: string): readonly string[] => text.match(/[^。！？]+[。！？]?/g) ?? []

/** What stands between two marks: "疼了三天，没发烧" has two phrases. */
export const phrasesOf = (text: string) => {
  const phrases = text.split(/[，。？！；、?!,;\s]+/).filter((phrase) => phrase.length > 1)
  return phrases.length ? phrases : [text]
}

const pairs = (text: string) => {
  const letters = text.replace(/[^一-鿿]/g, '')
  return Array.from({ length: Math.max(0, letters.length - 1) }, (_, at) => letters.slice(at, at + 2))
}

/** Whether both have two letters in a row in common. */
export const shares = (one: string, other: string) => pairs(one).some((pair) => other.includes(pair))

/** "有变化叫我" → "有变化叫你" */
export const retold = (text: string) => text.replace(/[我你您]/g, (who) => (who === '我' ? '你' : '我'))

/** What a text tells beyond what was said just before: "黄的，有点像脓。" after "白带多，黄的。" leaves "有点像脓。" */
export function unsaid(text: string, said: string) {
  if (!said || !text) return text
  const left = text.split(/(?<=[，。！？])/).filter((part) => {
    const words = part.replace(/[，。！？…]/g, '')
    // "后来是黄绿的苦水" says it in nearly the same words; "右边不疼" after "左边疼" doesn't.
    return words.length > 1 && !said.includes(words) && (/[没不]/.test(words) || !echoes(words, said, 0.5))
  })
  const rest = left.join('').replace(/，$/, '。')
  return rest && !echoes(rest, said, 0.5) ? rest : ''
}

/** Says in other words what has just been said. */
export function echoes(text: string, said: string, most = 0.6) {
  if (said.includes(text)) return true
  const known = new Set(pairs(said))
  const own = pairs(text)
  return own.length > 2 && own.filter((pair) => known.has(pair)).length / own.length >= most
}

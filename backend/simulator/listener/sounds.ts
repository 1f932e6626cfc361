import { EXAMPLES } from './examples'
import { table } from './lines'
import { plain } from './plain'
import { names } from './words'

/** "zhong" and "zong", "ying" and "yin" are mixed up by half the country. */
const rough = (syllable: string) => syllable.replace(/^([zcs])h/, '$1').replace(/([aei])ng$/, '$1n')
const SOUNDS = new Map(
  table('sounds.txt', ' ').flatMap(([syllable, [letters = '']]) =>
    [...letters].map((letter) => [letter, rough(syllable)] as const),
  ),
)
const spell = (text: string) => [...text].map((letter) => SOUNDS.get(letter) ?? letter)

const known: string[] = []
for (const entries of names.values())
  for (const { first, second, kind } of entries)
    if (
      !second &&
      first.length > 1 &&
      first.length < 5 &&
      kind !== 'person' &&
      !/^[有没不会是很老能]/.test(first)
    )
      known.push(first)

/** Letters that stand side by side in some question are no slip. */
const USUAL = new Set(
  EXAMPLES.flatMap(({ text }) => [...plain(text)].map((letter, at, all) => letter + (all[at + 1] ?? ''))),
)

/** What belongs to other words more often than not. */
const SMALL = /[有没不会是很的了能在我你吗几多]/

/** Puts one of these words where another of the same sound was typed: "法烧" becomes "发烧". */
export function mender(words: readonly string[], usual: ReadonlySet<string> = USUAL) {
  const longest = Math.max(...words.map(({ length }) => length))
  const meant = new Map(
    words.flatMap((word) =>
      [word, word.replace('疼', '痛')].map((typed) => [spell(typed).join(' '), word] as const),
    ),
  )
  return (text: string) => {
    const letters = [...text]
    const sounds = spell(text)
    for (let from = 0; from < letters.length - 1; from++)
      for (let length = Math.min(longest, letters.length - from); length > 1; length--) {
        const word = meant.get(sounds.slice(from, from + length).join(' '))
        if (
          !word ||
          ![...word].some((letter, at) => letter === letters[from + at]) ||
          letters.slice(from, from + length).some((letter) => SMALL.test(letter)) ||
          usual.has(letters.slice(from, from + 2).join(''))
        )
          continue
        letters.splice(from, length, ...word)
        from += length - 1
        break
      }
    return letters.join('')
  }
}
export const mended = mender(known)

import { listing, sections, table } from './lines'
import { formed, plain } from './plain'

export type WordKind = 'symptom' | 'illness' | 'habit' | 'drug' | 'person' | 'part'
export interface Word {
  kind: WordKind
  /** The topic, or what sort of drug, person or part it is. */
  id: string
  text: string
  start: number
  end: number
}
/** What a clause is made of: a known word (or several of a kind in a row), or a letter. */
export type Unit = string | { kind: WordKind; words: Word[] }

interface Entry<Kind> {
  kind: Kind
  id: string
  first: string
  /** Comes a few letters after the first. */
  second: string
}
const GAP = 8

/** The entries of a list by their first two letters. */
function byStart<Kind>(lists: Iterable<readonly [Kind, ReadonlyArray<readonly [string, string[]]>]>) {
  const found = new Map<string, Entry<Kind>[]>()
  for (const [kind, list] of lists)
    for (const [id, words] of list)
      for (const word of new Set(words.map(plain))) {
        const [first = '', second = ''] = word.split('~')
        const start = first.slice(0, 2)
        const entries = found.get(start) ?? []
        found.set(start, entries)
        entries.push({ kind, id, first, second })
      }
  return found
}

interface Found<Kind> extends Entry<Kind> {
  start: number
  end: number
  /** Where the letters between the first and the second part stand. */
  gap: readonly [number, number]
}

function seen<Kind>(text: string, index: ReadonlyMap<string, readonly Entry<Kind>[]>) {
  const found: Found<Kind>[] = []
  const look = (entries: readonly Entry<Kind>[] | undefined, start: number) => {
    if (!entries) return
    for (const entry of entries) {
      const { first, second } = entry
      const middle = start + first.length
      if (second) {
        const at = text.indexOf(second, middle)
        if (at < 0 || at > middle + GAP || !text.startsWith(first, start)) continue
        if (!/[、和跟]/.test(text.slice(middle, at)))
          found.push({ ...entry, start, end: at + second.length, gap: [middle, at] })
      } else if (text.startsWith(first, start))
        found.push({ ...entry, start, end: middle, gap: [middle, middle] })
    }
  }
  for (let start = 0; start < text.length; start++) {
    look(index.get(text[start]!), start)
    if (start + 1 < text.length) look(index.get(text.slice(start, start + 2)), start)
  }
  return found
}

export const names = byStart(
  [...sections('words.txt')].map(([kind, lines]) => [kind as WordKind, listing(lines, ':')]),
)
const cues = byStart([['cue' as const, table('cues.txt', ':')]])

/** Every known word of a clause; where two overlap, the one with more letters counts. */
export function namesIn(text: string) {
  const size = ({ first, second }: Found<WordKind>) => first.length + second.length
  const found = seen(text, names).sort(
    (a, b) => size(b) - size(a) || a.end - a.start - (b.end - b.start) || a.start - b.start,
  )
  const kept: Found<WordKind>[] = []
  for (const one of found)
    if (kept.every((other) => one.end <= other.start || one.start >= other.end)) kept.push(one)
  return kept.sort((a, b) => a.start - b.start)
}

const JOINS = /^(、|和|跟|及|以及|或|或者|还有|与|有|是|和有|、有|、和)?$/

/** Takes a clause apart. "恶心呕吐" and "恶心、呕吐" are one unit with two words. */
export function unitsOf(text: string): Unit[] {
  const units: Unit[] = []
  const letters = (from: number, to?: number) => units.push(...text.slice(from, to).replace(/、/g, ''))
  let at = 0
  for (const { kind, id, gap, start, end } of namesIn(text)) {
    const word: Word = { kind, id, text: text.slice(start, end), start, end }
    const last = units.at(-1)
    if (typeof last === 'object' && last.kind === kind && JOINS.test(text.slice(at, start)))
      last.words.push(word)
    else {
      letters(at, start)
      units.push({ kind, words: [word] })
    }
    letters(...gap)
    at = end
  }
  letters(at)
  return units
}
export const wordsIn = (units: readonly Unit[]) =>
  units.flatMap((unit) => (typeof unit === 'string' ? [] : unit.words))

export const wordsOf = (text: string) => wordsIn(unitsOf(formed(plain(text))))

/**
 * The meanings that a clause's words speak for, with the length of the longest such word. A word inside a longer
 * one is silent: "平时吃什么" in "平时吃什么药".
 */
function cuesIn(text: string) {
  const found = seen(text, cues)
  const size = ({ first, second }: Entry<unknown>) => first.length + second.length
  const parts = found.flatMap((one) => {
    const { first, second, start, end } = one
    const rest = second ? [{ from: end - second.length, to: end, size: size(one) }] : []
    return [{ from: start, to: start + first.length, size: size(one) }, ...rest]
  })
  const lengths = new Map<string, number>()
  for (const one of found) {
    const from = one.second ? one.end - one.second.length : one.start
    const within = parts.some(
      (part) =>
        part.from <= from &&
        part.to >= one.end &&
        (part.to - part.from > one.end - from || part.size > size(one)),
    )
    if (!within) lengths.set(one.id, Math.max(lengths.get(one.id) ?? 0, size(one)))
  }
  return lengths
}

/** What can be told from a clause at all, with its weight: letters in pairs and threes, known words, cues. */
export function traitsOf(clause: string, units: readonly Unit[]) {
  const traits = new Map<string, number>()
  const letters = units.map((unit) =>
    typeof unit === 'string' ? unit : TOPICAL.has(unit.kind) ? 'topic' : unit.kind,
  )
  const row = ['^', ...letters, '$']
  const each = 1.5 / Math.sqrt(3 * letters.length + 1)
  for (let at = 0; at < row.length - 1; at++) {
    if (at) traits.set(row[at]!, each)
    traits.set(`${row[at]} ${row[at + 1]}`, each)
    if (at < row.length - 2) traits.set(`${row[at]}_${row[at + 2]}`, each)
  }
  for (const { kind, id } of wordsIn(units)) traits.set(`${kind}:${id}`, 1)
  for (const text of [formed(clause), clause])
    for (const [id, length] of cuesIn(text)) traits.set(`cue:${id}`, Math.min(1.4, (length + 1) / 4))
  return traits
}
const TOPICAL: ReadonlySet<WordKind> = new Set<WordKind>(['symptom', 'illness', 'habit'])
export const isTopical = ({ kind }: Word) => TOPICAL.has(kind)

/** The known words of a clause and the meanings that its words speak for. */
export const tellingWords = (clause: string) => {
  const text = formed(clause)
  return [
    ...namesIn(text).map(({ kind, id }) => `${kind}:${id}`),
    ...[...cuesIn(text).keys()].map((id) => `cue:${id}`),
  ]
}

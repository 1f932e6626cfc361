/** UTF-16 offsets in a paragraph's text, the end exclusive. */
export interface TextRange {
  start: number
  end: number
}

const SENTENCE_BOUNDARY_CHARS = '。；！？\n.;!?，,、'
const SENTENCE_END_CHARS = '。；！？.;!?'

/** Whether a sentence may end here; the point in 39.2 ends none. */
function bounds(text: string, at: number, characters = SENTENCE_BOUNDARY_CHARS) {
  const character = text.charAt(at)
  if (!character || !characters.includes(character)) return false
  return character !== '.' || !/^\d\.\d$/.test(text.slice(Math.max(0, at - 1), at + 2))
}

const isBlank = (character: string) => character !== '' && !character.trim()

/** The sentence or clause around a place in the text; null where there is only space. */
export function findSentenceRange(text: string, offset: number): TextRange | null {
  let start = Math.min(Math.max(0, offset), text.length)
  let end = start
  while (start > 0 && !bounds(text, start - 1)) start--
  while (end < text.length && !bounds(text, end)) end++
  if (bounds(text, end, SENTENCE_END_CHARS)) end++
  while (start < end && isBlank(text.charAt(start))) start++
  while (end > start && isBlank(text.charAt(end - 1))) end--
  return end > start ? { start, end } : null
}

/** Widens the first range to a place before or behind it; it never shrinks. */
export const mergeRange = (first: TextRange, offset: number): TextRange => ({
  start: Math.min(first.start, offset),
  end: Math.max(first.end, offset),
})

export interface TextSegment {
  text: string
  /** Saved marks that cover it. */
  ids: string[]
  pending: boolean
}

/** Cuts a text wherever a mark or the pending selection begins or ends. */
export function buildTextSegments(
  text: string,
  marks: ReadonlyArray<TextRange & { id: string }>,
  pending: TextRange | null = null,
): TextSegment[] {
  const inText = (offset: number) => Math.min(Math.max(0, offset), text.length)
  const edges = [...marks, ...(pending ? [pending] : [])].flatMap(({ start, end }) => [start, end])
  const cuts = [...new Set([0, text.length, ...edges.map(inText)])].sort((a, b) => a - b)
  if (cuts.length < 2) return [{ text, ids: [], pending: false }]
  return cuts.slice(1).map((to, index) => {
    const from = cuts[index]!
    const covers = ({ start, end }: TextRange) => start <= from && end >= to
    return {
      text: text.slice(from, to),
      ids: marks.filter(covers).map(({ id }) => id),
      pending: pending !== null && covers(pending),
    }
  })
}

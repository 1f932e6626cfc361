const OPEN_BRACKETS = '（(【['
const CLOSE_BRACKETS = '）)】]'
const CIRCLED_NUMBERS = '①②③④⑤⑥⑦⑧⑨⑩'
/** After one of these, "1）" begins an item. */
const ENUM_PRECEDERS = '：:；;，,。、'
/** A piece of at most this length is never cut. */
const POINT_MAX_LENGTH = 60
/** A single line is only cut from this length on. */
const LONG_LINE = 80

const tidy = (pieces: string[]) => pieces.map((piece) => piece.trim()).filter(Boolean)

/** Walks a text outside of brackets; `cuts` says whether a cut lies before or after the character. */
function cutOutsideBrackets(
  text: string,
  cuts: (character: string, place: number, before: string) => 'before' | 'after' | null,
) {
  const pieces: string[] = []
  let current = ''
  let depth = 0
  let place = 0
  for (const character of text) {
    if (OPEN_BRACKETS.includes(character)) depth++
    else if (CLOSE_BRACKETS.includes(character)) depth = Math.max(0, depth - 1)
    const cut = depth ? null : cuts(character, place, current)
    if (cut === 'before') {
      pieces.push(current)
      current = ''
    }
    current += character
    if (cut === 'after') {
      pieces.push(current)
      current = ''
    }
    place += character.length
  }
  return tidy([...pieces, current])
}

/** Each piece ends with its terminator, except the last. */
export const splitAtTerminators = (text: string, terminators: string) =>
  cutOutsideBrackets(text, (character) => (terminators.includes(character) ? 'after' : null))

/** Each piece but the first begins with its marker: "①" anywhere, "1）" after a comma or the like. */
export const splitAtEnumerations = (text: string) =>
  cutOutsideBrackets(text, (character, place, before) => {
    if (!before) return null
    if (CIRCLED_NUMBERS.includes(character)) return 'before'
    const numbered =
      ENUM_PRECEDERS.includes(before.at(-1)!) && /^\d{1,2}）/.test(text.slice(place, place + 3))
    return numbered ? 'before' : null
  })

/** Cuts a long comment into points: at its sentences, else at its clauses, else before its numbers. */
export function splitIntoPoints(value: unknown): string[] {
  const text = typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''
  if (!text) return []
  const lines = tidy(text.split(/[\r\n]+/))
  if (lines.length < 2 && text.length < LONG_LINE) return [text]
  const passes = [
    (piece: string) => splitAtTerminators(piece, '。！？'),
    (piece: string) => splitAtTerminators(piece, '；;'),
    splitAtEnumerations,
  ]
  const pieces = passes.reduce(
    (all, cut) => all.flatMap((piece) => (piece.length > POINT_MAX_LENGTH ? cut(piece) : [piece])),
    lines,
  )
  const points = tidy(pieces.map((piece) => piece.trim().replace(/[；;]$/, '')))
  return points.length > 1 ? points : [text]
}

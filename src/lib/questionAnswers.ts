// How answers and keys are written and read. The pages and the local backend both keep to it.

/** Answered in free text. */
export const SUBJECTIVE_TYPES: ReadonlySet<unknown> = new Set(['essay', 'image_text'])

type Option = string | { key?: string; text?: string; content?: string; value?: string } | null | undefined

interface WithOptions {
  options?: readonly Option[] | null
  type?: string
  question_type?: string
}

export interface OptionRow {
  letter: string
  /** Without the letter in front. */
  text: string
  /** What is written down when it is chosen. */
  answer: string
  /** As it came. */
  whole: string
}

/** "A" for the first. */
export const letterAt = (place: number) => String.fromCharCode(65 + place)

const LABEL = /^[a-z]\s*[.．、:：)）]\s*/i
const LETTER_AND_BLANK = /^[a-z]\s+/i

const beginsWith = (option: Option, place: number) =>
  typeof option === 'string' && option.trim().charAt(0).toUpperCase() === letterAt(place)

/**
 * The options of a question. A letter in front counts only at its own place: the first option "B超" is no B. An
 * option without one is answered by its whole text.
 */
export function normalizeOptions({ options, question_type, type = question_type }: WithOptions): OptionRow[] {
  const given = Array.isArray(options) && (options.length || type !== 'true_false') ? options : null
  if (!given) return type === 'true_false' ? normalizeOptions({ options: ['A. 正确', 'B. 错误'] }) : []
  // "C 肽" is named by its letter and blank only where all the others are, too
  const blanks = given.every(
    (one, place) => beginsWith(one, place) && LETTER_AND_BLANK.test(String(one).trim()),
  )
  return given.map((option, place) => {
    if (typeof option !== 'string') {
      const letter = option?.key || letterAt(place)
      const text = option?.text || option?.content || option?.value || ''
      return { letter, text, answer: letter, whole: text }
    }
    const whole = option.trim()
    const letter = letterAt(place)
    if (!beginsWith(option, place)) return { letter, text: whole, answer: whole, whole }
    return { letter, text: whole.replace(blanks ? LETTER_AND_BLANK : LABEL, ''), answer: letter, whole }
  })
}

const given = (value: unknown): unknown[] => {
  if (value === null || value === undefined) return []
  return Array.isArray(value) ? value : [value]
}

/** The letters in an answer or a key of any form: ["A. 甲", "c"], "A、C" and "ac" all hold A and C. */
export function parseAnswerLetters(value: unknown): string[] {
  const pieces = Array.isArray(value)
    ? value
    : given(value).flatMap((one) => String(one).split(/[\s,，、;；/|]+/))
  return pieces.flatMap((piece) => {
    const text = String(piece ?? '')
      .trim()
      .toUpperCase()
    if (!text) return []
    const [, labelled] = /^([A-Z])\s*[.)、，,:：]/.exec(text) ?? []
    if (labelled) return [labelled]
    return /^[A-Z]+$/.test(text) ? [...text] : [text]
  })
}

/** The options that an answer or a key names, by their letters. An option's own text goes before any letter in it. */
export function optionLetters(value: unknown, rows: readonly OptionRow[]): Set<string> {
  return new Set(
    given(value).flatMap((one) => {
      const text = String(one ?? '').trim()
      const row =
        rows.find(({ answer, whole }) => text && (answer === text || whole === text)) ??
        rows.find((row) => text && row.text === text)
      return row ? [row.letter] : parseAnswerLetters(one)
    }),
  )
}

/** Sub-questions are answered under "12:sq2". */
export const subQuestionId = ({ id }: { id?: string | number }, place: number) =>
  String(id || `sq${place + 1}`)

/** Runs of three or more underscores part the stem. */
export const stemPieces = (stem: string) => stem.split(/_{3,}/)

const plain = (text: unknown) =>
  String(text ?? '')
    .trim()
    .toLowerCase()

/** Whether a blank holds one of the answers that its key accepts: "aspirin|阿司匹林". */
export const blankMatches = (answer: unknown, key: unknown) =>
  plain(answer) !== '' && plain(key).split('|').map(plain).includes(plain(answer))

/** Whether an answer of any type holds anything. */
export function hasAnswer(value: unknown): boolean {
  if (Array.isArray(value)) return value.some((one) => plain(one) !== '')
  if (typeof value === 'string') return plain(value) !== ''
  return typeof value === 'object' && value !== null && Object.keys(value).length > 0
}

/*
 * Turns questions and sub-questions as the server sends them into one shape and tells whether each
 * has been answered. The normalizer settles type, score, text and options, and does the same for
 * the sub-questions of a shared stem. The other helpers take the normalized question: one makes
 * rows for the choice input, another counts the blanks in a text. Answers are looked up by
 * question id, and for a shared stem by `subKey`, so whatever writes answers has to use the same
 * keys.
 */
import type { PaperItem } from '@/api/assessment'
import { letterAt, stemPieces, type OptionRow } from '@/lib/questionAnswers'

export interface PaperOption {
  /** What is stored when it is chosen. */
  key: string
  value: string
}

export interface PaperQuestion extends Omit<PaperItem, 'options' | 'sub_questions'> {
  id: string | number
  question_type: string
  score: number
  content: string
  options: PaperOption[]
  sub_questions?: PaperQuestion[]
}

/** By question id; sub-questions under the stem's id, a colon and their own. */
export type PaperAnswers = Record<string, unknown>

const DEFAULT_POINTS = 5
const WRITTEN = ['essay', 'image_text', 'short_answer', 'case_analysis', 'fill_blank']
/**
 * Splits "A. Yes" into the letter "A" and the text "Yes". `[^]*` also takes line breaks, so an
 * option of several lines keeps its whole text.
 */
const LABELLED = /^([A-Z])\.\s*([^]*)$/

export const PAPER_TYPES: Record<string, string> = {
  single_choice: '单选题',
  multiple_choice: '多选题',
  true_false: '判断题',
  short_answer: '简答题',
  essay: '论述题',
  image_text: '图文题',
  fill_blank: '填空题',
  case_analysis: '病历分析题',
  shared_stem: '共用题干题',
}
export const paperType = (type: string) => (Object.hasOwn(PAPER_TYPES, type) ? PAPER_TYPES[type]! : type)

/**
 * `question_type` wins whenever it is set; otherwise the short `single` and `multiple` are written
 * out, any other `type` is kept, and an empty one gives `otherwise`.
 */
const typeOf = ({ question_type, type = '' }: PaperItem, otherwise = '') =>
  question_type ?? ({ single: 'single_choice', multiple: 'multiple_choice' }[type] || type || otherwise)

/**
 * Works in two passes, because whether a leading letter is a label can be told only from all
 * options together. Anything but an array gives no options.
 */
function normalizeOptions(options: unknown[] | null | undefined): PaperOption[] {
  if (!Array.isArray(options)) return []
  const labelled = options.map((option) => (typeof option === 'string' ? LABELLED.exec(option) : null))
  const keys = options.map((option, place) => {
    const own =
      typeof option === 'string' ? labelled[place]?.[1] : (option as Partial<PaperOption> | null)?.key
    return own || letterAt(place)
  })
  // "E. coli" is no option E: letters count only where together they are the first letters
  const first = new Set(options.map((_, place) => letterAt(place)))
  // ["A. x", "B. y"] gives the keys A and B, so the labels are cut off. ["Salmonella", "E. coli"]
  // gives A and E; E is not among the first two letters, so both texts stay whole and are keyed A
  // and B by place. Duplicate keys fail the test too.
  const lettersHold = new Set(keys).size === keys.length && keys.every((key) => first.has(key))
  return options.map((option, place) => {
    if (typeof option === 'string')
      return lettersHold && labelled[place]
        ? { key: keys[place]!, value: labelled[place][2]! }
        : { key: letterAt(place), value: option }
    // An option that is an object keeps its own key even where the letters do not hold; a null one
    // becomes an empty text under the letter of its place.
    const { value, text, content } = (option ?? {}) as Record<string, string | undefined>
    return { key: keys[place]!, value: value || text || content || '' }
  })
}

/**
 * A missing, zero, negative or unreadable number counts as 5, so every sub-question adds something
 * to the sum for its stem.
 */
const pointsOfSub = ({ points, score }: PaperItem) => {
  const given = Number(points ?? score)
  return Number.isFinite(given) && given > 0 ? given : DEFAULT_POINTS
}

const normalizeSub = (sub: PaperItem, place: number): PaperQuestion => ({
  ...sub,
  id: sub.id ?? `sq${place + 1}`,
  question_type: typeOf(sub, 'single_choice'),
  score: sub.score ?? sub.points ?? DEFAULT_POINTS,
  content: sub.content || sub.question || '',
  options: normalizeOptions(sub.options),
  sub_questions: undefined,
})

/** One shape for all questions. `position` counts from 0. */
export function normalizePaperQuestion(question: PaperItem, position: number): PaperQuestion {
  const question_type = typeOf(question)
  const subs = question_type === 'shared_stem' ? (question.sub_questions ?? []) : []
  const usual = WRITTEN.includes(question_type) ? 2 * DEFAULT_POINTS : DEFAULT_POINTS
  // Used only when the question states no points itself: sub-questions worth 2, 3 and nothing
  // stated make 2 + 3 + 5 = 10. Without sub-questions the sum is 0 and `usual` applies.
  const together = subs.reduce((sum, sub) => sum + pointsOfSub(sub), 0)
  return {
    ...question,
    id: question.id ?? `q_${position}`,
    question_type,
    score: question.score ?? question.points ?? (together || usual),
    content: question.content || question.question || '',
    options: question_type === 'shared_stem' ? [] : normalizeOptions(question.options),
    sub_questions: question_type === 'shared_stem' ? subs.map(normalizeSub) : undefined,
  }
}

export const subKey = (stem: PaperQuestion, sub: PaperQuestion) => `${stem.id}:${sub.id}`

/** The form in which the choice input takes options; the letter is the one that stands on the screen. */
export const optionRows = ({ options }: PaperQuestion): OptionRow[] =>
  options.map(({ key, value }, place) => ({
    letter: letterAt(place),
    text: value,
    answer: key,
    whole: value,
  }))

/**
 * The text is cut at its blanks, so there is one piece more than there are blanks.
 */
export const blanksOf = ({ content }: PaperQuestion) => stemPieces(content).length - 1

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''

/**
 * One filled blank is enough for `fill_blank`, while other lists need just one entry. A true/false
 * answer counts only if `truthLetter` can read it, and text of nothing but spaces does not count.
 */
function holds(type: string, answer: unknown) {
  if (answer === undefined || answer === null) return false
  if (type === 'true_false') return Boolean(truthLetter(answer))
  if (typeof answer === 'string') return isText(answer)
  if (Array.isArray(answer)) return type === 'fill_blank' ? answer.some(isText) : answer.length > 0
  return true
}

export function isQuestionAnswered(question: PaperQuestion, answers: PaperAnswers) {
  if (question.question_type !== 'shared_stem') return holds(question.question_type, answers[question.id])
  const subs = question.sub_questions ?? []
  // `every` is true for an empty list, so a stem without sub-questions has to be ruled out first.
  return subs.length > 0 && subs.every((sub) => holds(sub.question_type, answers[subKey(question, sub)]))
}

/** "A" for right, "B" for wrong, whatever form it was saved in. */
export function truthLetter(answer: unknown) {
  // Only the first entry of a list is read: ['true'] and true both give "A", false gives "B".
  // Null, an empty list or an unknown word gives undefined.
  const [first] = Array.isArray(answer) ? (answer as unknown[]) : [answer]
  return { true: 'A', a: 'A', false: 'B', b: 'B' }[String(first ?? '').toLowerCase()]
}

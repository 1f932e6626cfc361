/*
 * Holds the rules for reading questions and answers, whichever page shows them. Answers are kept
 * by question id, and a shared stem keeps a map by sub-question under its own id. `answerOf`
 * settles the shape that each type must have; `answerFor` uses it for display and
 * `buildAnswerEntries` for filling in what was not answered.
 */
import type { AnswerDetail, AnswerEntry, Question, SubQuestion } from '@/api/exam'
import { SUBJECTIVE_TYPES, subQuestionId } from '@/lib/questionAnswers'

export type Answers = Record<string, unknown>
/** Of a question with a shared stem: the letters by sub-question. */
export type SubAnswers = Record<string, string[]>

const TYPES: Record<string, { name: string; short: string; tint: string }> = {
  single: { name: '单选题', short: '单选', tint: 'bg-sky-50 text-sky-800' },
  multiple: { name: '多选题', short: '多选', tint: 'bg-violet-50 text-violet-800' },
  true_false: { name: '判断题', short: '判断题', tint: 'bg-cyan-50 text-cyan-800' },
  fill_blank: { name: '填空题', short: '填空题', tint: 'bg-amber-50 text-amber-800' },
  essay: { name: '问答题', short: '问答题', tint: 'bg-emerald-50 text-emerald-800' },
  image_text: { name: '图文题', short: '图文题', tint: 'bg-pink-50 text-pink-800' },
  shared_stem: { name: '共用题干', short: '共用题干', tint: 'bg-indigo-50 text-indigo-800' },
}
const UNKNOWN = { name: '题目', short: '', tint: 'bg-ink/5 text-ink-2' }

/**
 * Follows the order in which the types are written above.
 */
export const QUESTION_TYPES = Object.keys(TYPES)

/** Names and colours of a type; "题目" for any other. */
export const typeLook = (type = '') => (Object.hasOwn(TYPES, type) ? TYPES[type]! : UNKNOWN)

/**
 * Lets the readers below accept a question, a reviewed answer or a sub-question, which name the
 * same things differently.
 */
type Any = Partial<Question> & Partial<AnswerDetail> & SubQuestion

export const typeOf = ({ question_type, type }: Pick<Any, 'question_type' | 'type'>) =>
  question_type || type || ''
export const stemOf = ({
  question_text,
  content,
  question,
}: Pick<Any, 'question_text' | 'content' | 'question'>) => question_text || content || question || ''
export const isChoice = (type: string) => type === 'single' || type === 'multiple' || type === 'true_false'

export function picturesOf({ image_urls, image_url }: Pick<Question, 'image_urls' | 'image_url'>) {
  // The list wins when it has entries; otherwise the single picture is used. Empty addresses drop
  // out, so a question without pictures gives [].
  return (image_urls?.length ? image_urls : [image_url]).filter((url): url is string => Boolean(url))
}

/** "其他" says nothing. */
export const knowledgePointOf = ({ knowledge_point: point }: Pick<Question, 'knowledge_point'>) =>
  point && point !== '其他' ? point : ''

/**
 * Arrays are objects too and must be ruled out, or a list of letters would pass as answers by
 * sub-question.
 */
const isMap = (value: unknown): value is Answers =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The value of a question's type that `stored` holds, or the empty one. */
export function answerOf(type: string | undefined, stored?: unknown): unknown {
  // Checked by type first, so an array left under a text question becomes '' and never reaches a
  // text field.
  if (SUBJECTIVE_TYPES.has(type)) return typeof stored === 'string' ? stored : ''
  if (type === 'shared_stem') return isMap(stored) ? stored : {}
  // A single text becomes the first gap: 'x' gives ['x']. An empty text falls through to [].
  if (type === 'fill_blank' && typeof stored === 'string' && stored) return [stored]
  return Array.isArray(stored) ? stored : []
}

export const answerFor = (question: Question | null | undefined, answers: Answers) =>
  question ? answerOf(question.type, answers[question.id]) : []

/** What a submission says of a question: one entry, or one for each of its sub-questions. */
export function buildAnswerEntries(question: Question | null | undefined, answers: Answers): AnswerEntry[] {
  if (!question) return []
  const { id, type, sub_questions = [] } = question
  const stored = answers[id]
  // Whatever is stored goes out as it is; only null or undefined is replaced by the empty value of
  // the type.
  if (type !== 'shared_stem') return [{ question_id: id, answer: stored ?? answerOf(type) }]
  return sub_questions.map((sub, place) => {
    // The place serves as a name when the sub-question has no id, so the order of the
    // sub-questions must stay the same between answering and sending.
    const key = subQuestionId(sub, place)
    const given = isMap(stored) ? stored[key] : null
    // With id 12 and key "a" this is "12:a". An unanswered sub-question is still sent, with [].
    return { question_id: `${id}:${key}`, answer: Array.isArray(given) ? given : [] }
  })
}

/** An answer or a key as a review prints it. */
export function formatAnswerText(value: unknown, type: string) {
  if (type === 'true_false') {
    // Accepts a letter or an array, in either case: ['b'] becomes "B" and prints 错误. Anything but
    // A or B prints nothing.
    const letter = String((Array.isArray(value) ? value[0] : value) ?? '').toUpperCase()
    return { A: '正确', B: '错误' }[letter] ?? ''
  }
  if (value === null || value === undefined) return ''
  // Arrays are joined, so ['A', 'C'] prints "A, C"; a map of sub-answers prints nothing rather
  // than "[object Object]".
  return Array.isArray(value) ? value.join(', ') : typeof value === 'object' ? '' : String(value)
}

/*
 * Prepares the answers of a review for reading. rowsOf yields the option rows by which
 * printedAnswer turns stored keys into letters; with no rows, answers are printed as filled
 * blanks. writtenAnswer gives free text instead.
 */
import type { ReviewQuestion } from '@/api/assessment'
import type { OptionRow } from '@/lib/questionAnswers'
import { normalizePaperQuestion, optionRows } from '../take/paper/paperQuestion'

const TYPES: Record<string, string> = {
  single: '单选题',
  single_choice: '单选题',
  multiple: '多选题',
  multiple_choice: '多选题',
  true_false: '判断题',
  judge: '判断题',
  fill_blank: '填空题',
  essay: '问答题',
  image_text: '图文题',
  short_answer: '简答题',
  case_analysis: '病例分析',
  shared_stem: '共用题干',
}
export const typeLabel = (type = '') => (Object.hasOwn(TYPES, type) ? TYPES[type]! : type || '题目')

const WRITTEN = ['essay', 'image_text', 'short_answer', 'case_analysis']
export const isWritten = ({ type = '' }: ReviewQuestion) => WRITTEN.includes(type)

/** The options as they stood on the screen. */
export function rowsOf({ type = '', options }: Pick<ReviewQuestion, 'type' | 'options'>): OptionRow[] {
  // A judgement question without options gets the two usual ones, so that there are rows to match
  // against.
  const judged = ['true_false', 'judge'].includes(type) && !options?.length
  return optionRows(normalizePaperQuestion({ type, options: judged ? ['A. 正确', 'B. 错误'] : options }, 0))
}

/**
 * Values that aren't text, numbers or booleans become '' and aren't removed, so each blank keeps
 * its position.
 */
const given = (answer: unknown): string[] =>
  (Array.isArray(answer) ? answer : [answer]).map((one) =>
    typeof one === 'string' || typeof one === 'number' || typeof one === 'boolean' ? String(one).trim() : '',
  )

/** An answer in the letters that its reader saw; blanks stay as they were written. */
export function printedAnswer(answer: unknown, rows: readonly OptionRow[]): string[] {
  const texts = given(answer)
  if (!texts.some(Boolean)) return []
  // 'a|b' prints as 'a / b', and an empty blank is marked so that the others don't move up.
  if (!rows.length) return texts.map((text) => text.split('|').join(' / ') || '（空）')
  return texts
    .filter(Boolean)
    .map((text) => rows.find(({ answer: key }) => key.toUpperCase() === text.toUpperCase())?.letter ?? text)
}

/** An answer in words. */
export function writtenAnswer(answer: unknown) {
  if (answer === null || answer === undefined) return ''
  if (typeof answer === 'string') return answer
  // Lists put one entry on each line, and other values are shown as JSON.
  return Array.isArray(answer) ? given(answer).join('\n') : JSON.stringify(answer)
}

import type { WrongQuestion } from '@/api/exam'
import { now, table } from '../core'
import { firstWrongQuestions } from '../seed/questionBank'
import { explained, isWritten, parentIdOf, questionById } from './questions'

/** That somebody answered a question wrong. */
export interface WrongRow {
  id: string
  doctor_id: string
  question_id: string
  count: number
  answer: unknown
  source: string
  mastered: boolean
  last_wrong_at: string
}

const wrongBook = table<WrongRow>('wrongQuestions', firstWrongQuestions, { owner: (row) => row.doctor_id })
const idOf = (userId: string, questionId: string) => `${userId}:${questionId}`

/** Puts a question into somebody's wrong book, or back among those to be learnt. */
export function noteWrong(userId: string, questionId: string, answer: unknown, source: string) {
  const id = idOf(userId, questionId)
  wrongBook.put({
    id,
    doctor_id: userId,
    question_id: questionId,
    count: (wrongBook.get(id)?.count ?? 0) + 1,
    answer: answer ?? null,
    source,
    mastered: false,
    last_wrong_at: now(),
  })
}

/** Settles wrong questions or takes them up again, and tells how many that changed. */
export function setMastered(userId: string, questionIds: readonly unknown[], mastered: boolean) {
  const rows = questionIds
    .map((one) => wrongBook.get(idOf(userId, String(one))))
    .filter((row) => row && row.mastered !== mastered)
  for (const row of rows) wrongBook.change(row!.id, (one) => (one.mastered = mastered))
  return rows.length
}

/** Somebody's wrong questions as the book shows them, the latest first. */
export const wrongQuestionsOf = (userId: string): WrongQuestion[] =>
  wrongBook
    .all()
    .filter((row) => row.doctor_id === userId)
    .toSorted((one, other) => other.last_wrong_at.localeCompare(one.last_wrong_at))
    .flatMap((row) => {
      const question = questionById(row.question_id)
      if (!question) return []
      const { id, type, content, ...rest } = explained(question)
      return {
        ...rest,
        question_id: id,
        question_type: type ?? '',
        question_text: content ?? '',
        parent_question_id: parentIdOf(row.question_id),
        is_subjective: isWritten(question),
        last_user_answer: row.answer,
        last_exam_title: row.source,
        last_wrong_at: row.last_wrong_at,
        wrong_count: row.count,
        mastered: row.mastered,
      }
    })

import type { FavoriteQuestion, StudyNoteRow } from '@/api/exam'
import { table, type PaidOrder } from '../core'
import { firstExamFavorites, firstFavorites, firstNotes, firstProgress } from '../seed/questionBank'
import { explained, isWritten, questionById } from './questions'

/** What people keep of the question bank: favourites, notes, and where they stopped. */

export interface FavoriteRow {
  /** The owner, ":" and the favourite's key. */
  id: string
  doctor_id: string
  exam_id: string
  exam_title: string
  question_id: string
  created_at: string
}

const owner = (row: { doctor_id: string }) => row.doctor_id

export const questionFavorites = table<FavoriteRow>('questionFavorites', firstFavorites, { owner })
/** "paper::question", as the client keeps them. */
export const favoriteKey = ({ exam_id, question_id }: Pick<FavoriteRow, 'exam_id' | 'question_id'>) =>
  `${exam_id}::${question_id}`

/** Somebody's favourite questions with their answers, the latest first. */
export const favoritesOf = (userId: string): FavoriteQuestion[] =>
  questionFavorites
    .all()
    .filter((row) => row.doctor_id === userId)
    .toSorted((one, other) => other.created_at.localeCompare(one.created_at))
    .flatMap(({ exam_id, exam_title, question_id, created_at }) => {
      const question = questionById(question_id)
      if (!question) return []
      const { id: _id, type, content, ...rest } = explained(question)
      const is_subjective = isWritten(question)
      return {
        ...rest,
        exam_id,
        exam_title,
        question_id,
        question_type: type,
        question_text: content,
        is_subjective,
        created_at,
      }
    })

/** Favourite papers: the id is the owner, ":" and the paper. */
export const examFavorites = table<{ id: string; doctor_id: string; exam_id: string }>(
  'examFavorites',
  firstExamFavorites,
  { owner },
)

export interface NoteRow extends StudyNoteRow {
  user_id: string
}
export const studyNotes = table<NoteRow>('studyNotes', firstNotes)

/** The last graded question of a category: the id is the owner, ":" and the category. */
export interface ProgressRow {
  id: string
  doctor_id: string
  category_id: string
  position: number
  total: number
  saved_at: string
}
export const bankProgress = table<ProgressRow>('bankProgress', firstProgress, { owner })

export interface ExamPurchase extends PaidOrder {
  exam_id: string
  exam_title: string
  created_at: string
}
export const examPurchases = table<ExamPurchase>('examPurchases', () => [])
/** Whether somebody has bought this paper singly. */
export const hasBought = (userId: string, examId: string) =>
  examPurchases.all().some((one) => one.user_id === userId && one.exam_id === examId && one.status === 'paid')

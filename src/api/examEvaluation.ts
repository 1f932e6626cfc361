/*
 * Has a paper that was handed in assessed by the AI or by a person, and reads the outcome. Both
 * kinds are stored by the id of the submission, not of the paper, and come back side by side from
 * `getEvaluations`. Either may be null or absent, so a reader has to cope with one, both or none.
 */
import { at, get, post, type ApiResult, type Id } from './call'

/** What the AI says of a paper that was handed in. */
export interface ExamEvaluationDetails {
  overall_assessment?: string
  /** `mastery` from 0 to 1. */
  knowledge_points?: { point: string; mastery: number; correct: number; total: number }[]
  weak_areas?: { area: string; description: string }[]
  error_analysis?: { reason: string; suggestion: string }[]
  improvement_suggestions?: string[]
}

/**
 * What the two kinds of assessment share. The score may be null, which is not a score of 0.
 */
interface Opinion {
  score?: number | null
  comment?: string
  created_at?: string
}

export interface ExamEvaluation {
  ai_evaluation?:
    | (Opinion & {
        evaluation?: ExamEvaluationDetails | null
        /** Read when `evaluation` is empty. */
        evaluation_data?: ExamEvaluationDetails | null
      })
    | null
  manual_evaluation?: Opinion | null
}

export const examEvaluationAPI = {
  // The reply tells only whether it worked, without the assessment itself; that has to be read
  // with `getEvaluations` afterwards.
  aiEvaluate: (id: Id) =>
    post<{ success: boolean; message?: string }>(at`/exams/evaluations/submissions/${id}/ai-evaluate`),
  manualEvaluate: (id: Id, score: number, comment: string) =>
    post(at`/exams/evaluations/submissions/${id}/manual-evaluate`, { score, comment }),
  getEvaluations: (id: Id) => get<ApiResult<ExamEvaluation>>(at`/exams/evaluations/submissions/${id}`),
  getStats: (id: Id) => get(at`/exams/evaluations/stats/${id}`),
  listEvaluations: (userId: Id, page = 1, page_size = 10) =>
    get(at`/exams/evaluations/doctor/${userId}`, { page, page_size }),
}

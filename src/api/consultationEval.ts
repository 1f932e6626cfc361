import { at, get, type ApiResult, type Id } from './call'

export interface DimensionResult {
  score?: number | null
  comment?: string | null
}

/** How much of what matters was asked or ordered. */
export interface ChecklistReview {
  has_checklist?: boolean
  key_hit?: number
  key_total?: number
  /** A fraction of 1. */
  coverage?: number | null
}

export interface ExaminationReview extends ChecklistReview {
  missed_key?: { type: string; name: string }[]
  over_ordered?: { type: string; name: string }[]
}

export interface InquiryReview extends ChecklistReview {
  missed_key?: string[]
  missed_optional?: string[]
}

/** Beside the fields named here it holds one `DimensionResult` under the key of each dimension. */
export interface EvaluationData {
  /** A fraction of 1 or points of 100. */
  total_score?: number | null
  dimensions_meta?: { key: string; name?: string }[] | null
  strengths?: string[]
  key_issues?: string[]
  user_diagnosis?: string | null
  diagnosis_correct?: boolean | null
  examination_review?: ExaminationReview | null
  inquiry_review?: InquiryReview | null
  [dimension: string]: unknown
}

export interface ConsultationAiEvaluation {
  evaluation_data?: EvaluationData | null
  consultation_id?: string
  symptom?: string
  department?: string
  start_time?: string | null
}

export interface ConsultationEvaluation {
  success: boolean
  ai_evaluation?: ConsultationAiEvaluation | null
  /** The same under its older name. */
  evaluation?: ConsultationAiEvaluation | null
  manual_evaluation?: { score?: number | null; comment?: string | null } | null
}

export const consultationEvalAPI = {
  getEvaluation: (consultationId: Id) =>
    get<ConsultationEvaluation>(at`/consultation/evaluations/${consultationId}`),
  listDoctorEvaluations: (userId: Id, page = 1, page_size = 10) =>
    get<ApiResult<{ evaluations?: ConsultationAiEvaluation[] } | null>>(
      at`/consultation/evaluations/doctor/${userId}`,
      { page, page_size },
    ),
  getEvaluationStats: (id: Id) => get(at`/consultation/evaluations/stats/${id}`),
}

/*
 * Sends feedback and reads it back with its status and reply. Remarks about the product and errors
 * reported in a question share one path and one list; `target_type` tells them apart.
 */
import { at, get, post, type Id } from './call'

interface QuestionSnapshot {
  type?: string
  content?: string
  options?: unknown[]
  correct_answer?: unknown
  seq_no?: number | null
}

export interface QuestionError {
  /**
   * A fixed value, so this body can't be taken for product feedback, which goes through the same
   * `submit`.
   */
  target_type: 'question'
  type: string
  content: string
  contact?: string
  images?: string[]
  question_id: Id
  question_snapshot?: QuestionSnapshot
  scene?: string
  source_id?: Id
}

/** Product feedback has neither `target_type` nor `type`. */
export interface FeedbackItem {
  id: string
  created_at: string
  status: string
  target_type?: string
  type?: string
  question_snapshot?: QuestionSnapshot | null
  content: string
  images?: string[]
  contact?: string
  reply?: string | null
}

export interface FeedbackReply {
  success: boolean
  message?: string
}

export interface FeedbackList {
  success: boolean
  data: FeedbackItem[]
  total: number
}

export const feedbackAPI = {
  // The user goes into the query, not into the body.
  submit: (userId: Id, body: { content: string; contact?: string } | QuestionError) =>
    post<FeedbackReply>('/feedback/submit', body, { params: { user_id: userId } }),
  // Posts to the same path but names no user and accepts any object.
  submitTyped: (body: object) => post('/feedback/submit', body),
  // `pageSize` is sent in camelCase, so don't align it with the `page_size` of other lists.
  getList: (userId: Id, page = 1, pageSize = 10) =>
    get<FeedbackList>(at`/feedback/list/${userId}`, { page, pageSize }),
  getDetail: (id: Id) => get(at`/feedback/detail/${id}`),
}

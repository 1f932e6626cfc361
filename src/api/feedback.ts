import { at, get, post, type Id } from './call'

export interface QuestionError {
  target_type: 'question'
  type: string
  content: string
  contact?: string
  images?: string[]
  question_id: Id
  question_snapshot?: {
    type?: string
    content?: string
    options?: unknown[]
    correct_answer?: unknown
    seq_no?: number
  }
  scene?: string
  source_id?: Id
}

export const feedbackAPI = {
  submit: (userId: Id, body: { content: string; contact?: string } | QuestionError) =>
    post('/feedback/submit', body, { params: { user_id: userId } }),
  submitTyped: (body: object) => post('/feedback/submit', body),
  getList: (userId: Id, page = 1, pageSize = 10) => get(at`/feedback/list/${userId}`, { page, pageSize }),
  getDetail: (id: Id) => get(at`/feedback/detail/${id}`),
}

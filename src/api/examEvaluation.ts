import { at, get, post, type Id } from './call'

export const examEvaluationAPI = {
  aiEvaluate: (id: Id) => post(at`/exams/evaluations/submissions/${id}/ai-evaluate`),
  manualEvaluate: (id: Id, score: number, comment: string) =>
    post(at`/exams/evaluations/submissions/${id}/manual-evaluate`, { score, comment }),
  getEvaluations: (id: Id) => get(at`/exams/evaluations/submissions/${id}`),
  getStats: (id: Id) => get(at`/exams/evaluations/stats/${id}`),
  listEvaluations: (userId: Id, page = 1, page_size = 10) =>
    get(at`/exams/evaluations/doctor/${userId}`, { page, page_size }),
}

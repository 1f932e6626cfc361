import { at, get, type Id } from './call'

export const consultationEvalAPI = {
  getEvaluation: (consultationId: Id) => get(at`/consultation/evaluations/${consultationId}`),
  listDoctorEvaluations: (userId: Id, page = 1, page_size = 10) =>
    get(at`/consultation/evaluations/doctor/${userId}`, { page, page_size }),
  getEvaluationStats: (id: Id) => get(at`/consultation/evaluations/stats/${id}`),
}

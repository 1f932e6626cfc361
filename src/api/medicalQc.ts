import { at, del, get, none, noVipPrompt, post, put, type Id, type PageQuery } from './call'

export const medicalQcAPI = {
  listRecords: (query: PageQuery & { record_class?: string } = {}) => get('/exams/medical-qc/records', query),
  listRecordClasses: () => get('/exams/medical-qc/record-classes'),
  overview: () => get('/exams/medical-qc/overview'),
  listSessions: (query: PageQuery = {}) => get('/exams/medical-qc/sessions', query),
  startSession: (record_id: Id) =>
    post('/exams/medical-qc/sessions', none, { params: { record_id } }, noVipPrompt),
  getSession: (id: Id) => get(at`/exams/medical-qc/sessions/${id}`),
  /** Takes the session's whole list of annotations. */
  saveDraft: (id: Id, annotations: object[]) => put(at`/exams/medical-qc/sessions/${id}`, { annotations }),
  submitSession: (id: Id, annotations: object[], duration_seconds = 0) =>
    post(at`/exams/medical-qc/sessions/${id}/submit`, { annotations, duration_seconds }),
  abandonSession: (id: Id) => del(at`/exams/medical-qc/sessions/${id}`),
}

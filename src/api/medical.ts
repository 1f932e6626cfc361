import { at, blob, del, filled, get, noVipPrompt, post, put, seconds, type FileReply, type Id } from './call'

/** Beside these members, one text for each field of the document type, under the field's key. */
export interface RecordBody {
  consultation_id: Id
  doctor_id: Id
  department?: string
  doc_type: string
  duration_seconds: number
  [field: string]: unknown
}

export const medicalAPI = {
  getDocTypes: (consultation_id?: Id | null, profession_type?: string | null) =>
    get('/medical/doc-types', {
      consultation_id: filled(consultation_id),
      profession_type: filled(profession_type),
    }),
  createRecord: (body: RecordBody) => post('/medical/records', body),
  getDocLibrary: (scope = 'mine') => get('/medical/doc-library', { scope }),
  createDocPractice: (body: object) => post('/medical/practices', body, noVipPrompt),
  getDocPractice: (id: Id) => get(at`/medical/practices/${id}`),
  getRecord: (recordId: Id) => get(at`/medical/records/${recordId}`),
  exportRecord: (recordId: Id, format: string) =>
    get<FileReply>(at`/medical/records/${recordId}/export`, { format }, blob, seconds(60), noVipPrompt),
  getRecordsByConsultation: (consultationId: Id) => get(at`/medical/records/consultation/${consultationId}`),
  updateRecord: (recordId: Id, body: object) => put(at`/medical/records/${recordId}`, body),
  submitRecord: (recordId: Id) => post(at`/medical/records/${recordId}/submit`),
  deleteRecord: (recordId: Id) => del(at`/medical/records/${recordId}`),
  listRecords: (doctor_id: Id, page = 1, page_size = 10) =>
    get('/medical/records', { doctor_id, page, page_size }),
  getCount: (userId: Id) => get(at`/medical/count/${userId}`),
  getEvaluationByRecordId: (recordId: Id) => get(at`/medical/evaluations/record/${recordId}`),
  listEvaluations: (doctor_id: Id, page = 1, page_size = 10) =>
    get('/medical/evaluations', { doctor_id, page, page_size }),
  getEvaluationStats: (id: Id) => get(at`/medical/evaluations/stats/${id}`),
  getWeeklyCount: (userId: Id) => get(at`/medical/weekly-count/${userId}`),
}

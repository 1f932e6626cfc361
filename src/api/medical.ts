import {
  at,
  blob,
  del,
  filled,
  get,
  noVipPrompt,
  post,
  put,
  seconds,
  type ApiResult,
  type FileReply,
  type Id,
} from './call'

/** One field of a document. */
export interface DocTypeField {
  /** Records carry the field's text under it. */
  key: string
  label: string
  required?: boolean
  hint?: string
  placeholder?: string
  rows?: number
}

/** A kind of medical document. */
export interface DocType {
  doc_type: string
  name: string
  short_name?: string
  icon?: string
  summary?: string
  record_class: string
  /** The norm for its completion, as a sentence. */
  time_limit?: string
  fields: DocTypeField[]
}

export interface DocTypeGroup {
  record_class: string
  name: string
  doc_types: DocType[]
}

export interface DocTypes {
  success: boolean
  groups?: DocTypeGroup[]
  /** All groups in one list. */
  doc_types?: DocType[]
  /** Set when the offer is narrowed to what this kind of encounter leads to. */
  scenario?: string
}

/** A record that was handed in. The fields' texts stand beside these members, in older ones under "sections". */
export interface MedicalRecord {
  id: string
  consultation_id?: Id
  doc_type?: string
  /** How older records name their type. */
  case_type?: string
  department?: string
  preliminary_diagnosis?: string
  created_at?: string
  evaluation_status?: string
  ai_score?: number | null
  manual_score?: number | null
  manual_comment?: string | null
  ai_evaluation?: object | null
  manual_evaluation?: object | null
  sections?: Record<string, string>
  [field: string]: unknown
}

export interface MedicalEvaluationBody {
  total_score?: number
  element_breakdown?: Array<{ element?: string; hit?: boolean; comment?: string }>
  strengths?: string[]
  improvement_suggestions?: string[]
  /** Each dimension: an object with "score" and "comment". */
  [dimension: string]: unknown
}
/** What the AI thinks of a record. */
export interface MedicalEvaluation {
  evaluation?: MedicalEvaluationBody | null
  total_score?: number | null
}
/** What a teacher or an expert thinks of it. */
export interface ManualEvaluation {
  score?: number | null
  comment?: string | null
}

export interface RecordEvaluations {
  success: boolean
  ai_evaluation?: MedicalEvaluation | null
  manual_evaluation?: ManualEvaluation | null
  expert_evaluation?: ManualEvaluation | null
  /** Why there is no AI evaluation. */
  message?: string
}

export interface RecordEvaluationItem {
  record_id: string
  score?: number | null
  created_at?: string
  evaluation?: { total_score?: number }
  evaluation_data?: {
    strengths?: string[]
    key_issues?: string[]
    [dimension: string]: unknown
  }
}

export interface RecordReply {
  success: boolean
  record?: MedicalRecord | null
  message?: string
}

/** A document that the AI made of an encounter: one text for each field, and what was missing. */
export interface GeneratedEmr {
  info_gaps?: string[]
  [field: string]: string | string[] | undefined
}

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
    get<DocTypes>('/medical/doc-types', {
      consultation_id: filled(consultation_id),
      profession_type: filled(profession_type),
    }),
  createRecord: (body: RecordBody) => post<RecordReply>('/medical/records', body),
  getDocLibrary: (scope = 'mine') => get('/medical/doc-library', { scope }),
  createDocPractice: (body: object) => post('/medical/practices', body, noVipPrompt),
  getDocPractice: (id: Id) => get(at`/medical/practices/${id}`),
  getRecord: (recordId: Id) => get<RecordReply>(at`/medical/records/${recordId}`),
  exportRecord: (recordId: Id, format: string) =>
    get<FileReply>(at`/medical/records/${recordId}/export`, { format }, blob, seconds(60), noVipPrompt),
  getRecordsByConsultation: (consultationId: Id) => get(at`/medical/records/consultation/${consultationId}`),
  updateRecord: (recordId: Id, body: object) => put(at`/medical/records/${recordId}`, body),
  submitRecord: (recordId: Id) => post(at`/medical/records/${recordId}/submit`),
  deleteRecord: (recordId: Id) =>
    del<{ success: boolean; message?: string }>(at`/medical/records/${recordId}`),
  listRecords: (doctor_id: Id, page = 1, page_size = 10) =>
    get<ApiResult<{ records?: MedicalRecord[] }>>('/medical/records', { doctor_id, page, page_size }),
  getCount: (userId: Id) => get<{ success: boolean; count: number }>(at`/medical/count/${userId}`),
  getEvaluationByRecordId: (recordId: Id) =>
    get<RecordEvaluations>(at`/medical/evaluations/record/${recordId}`),
  listEvaluations: (doctor_id: Id, page = 1, page_size = 10) =>
    get<ApiResult<{ evaluations?: RecordEvaluationItem[] }>>('/medical/evaluations', {
      doctor_id,
      page,
      page_size,
    }),
  getEvaluationStats: (id: Id) => get(at`/medical/evaluations/stats/${id}`),
  getWeeklyCount: (userId: Id) => get(at`/medical/weekly-count/${userId}`),
}

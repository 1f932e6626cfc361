/*
 * Types and calls for practice sessions in which a user marks defects in a teaching record.
 * startSession or getSession brings the record, its rules and the marks made so far; saveDraft
 * stores the marks, and submitSession hands them in and may bring the report. Anchors refer to
 * documents and blocks by id, so marks make sense only together with their own record.
 */
import type { PrivilegeAccess } from '@/lib/memberAccess'
import {
  at,
  del,
  get,
  none,
  noVipPrompt,
  outlivesPage,
  post,
  put,
  type Id,
  type ListPage,
  type PageQuery,
} from './call'

/** One paragraph of a document; its id is unique within the record. */
export interface QcBlock {
  id: Id
  label?: string
  text: string
}

/**
 * Everything but the id is optional, so a document may come without a title or blocks.
 */
export interface QcDocument {
  id: Id
  title?: string
  doc_type?: string
  doc_type_name?: string
  meta?: { record_time?: string }
  blocks?: QcBlock[]
}

/** A teaching record under review. */
export interface QcRecord {
  title?: string
  documents?: QcDocument[]
  stats?: { defect_count?: number; document_count?: number }
  patient_brief?: { name?: string; gender?: string; age?: Id; bed_no?: Id; admission_no?: Id }
  qc_config?: { hint_defect_count?: boolean; total_score?: number }
}

export interface QcRule {
  code: Id
  name: string
  dimension?: string
  /** Document types it applies to; all of them when absent, empty or with "*". */
  applicable_doc_types?: string[]
}

export interface QcMeta {
  dimensions?: { code: string; name: string }[]
}

/** Where a mark points; what its level doesn't need is empty or null. */
export interface QcAnchor {
  /**
   * Runs from the widest target to the narrowest. A mark at level "span" with start 3 and end 7
   * covers four characters, text.slice(3, 7).
   */
  level: 'record' | 'document' | 'block' | 'span'
  document_id: Id
  block_id: Id
  /** Offsets in the block's text, the end exclusive. */
  span: { start: number; end: number } | null
  quote: string
}

/** One defect that the user marked. */
export interface QcAnnotation {
  id: string
  rule_code: Id
  /**
   * Name and dimension travel with the mark beside the rule's code, so a list of marks can be
   * shown without looking up the rules.
   */
  rule_name: string
  dimension: string
  note: string
  anchor: QcAnchor
}

/**
 * One shape serves all four lists of a report, which is why every member is optional. The name may
 * stand in rule_name or in name.
 */
export interface QcReportEntry {
  rule_code?: Id
  rule_name?: string
  name?: string
  match_type?: string
  earned?: number
  is_critical?: boolean
  quote?: string
  explanation?: string
  basis?: string
  note?: string
  reason?: string
}

export interface QcReport {
  /**
   * Zero is a real score, while null or undefined means there is none; test with ?? or a null
   * check, not with ||.
   */
  score?: number | null
  total_score?: number | null
  score_detail?: { hit_rate?: number | null; false_positive_penalty?: number }
  matched?: QcReportEntry[]
  missed?: QcReportEntry[]
  false_positives?: QcReportEntry[]
  extra_valid?: QcReportEntry[]
  comment?: string
  dimension_scores?: Record<string, { rate?: number }>
}

/**
 * Used both in the list of sessions and in the payload of a single one; only the id is certain to
 * be there.
 */
export interface QcSession {
  id: Id
  record_id?: Id
  record_title?: string
  record_class_name?: string
  department?: string
  disease_name?: string
  time_limit_minutes?: number
  duration_seconds?: number
  status?: string
  score?: number | null
  passed?: boolean
  hit_count?: number
  gold_count?: number
  submitted_at?: string | null
  updated_at?: string
}

export interface QcRecordSummary {
  id: Id
  title: string
  record_class_name?: string
  department?: string
  disease_name?: string
  difficulty?: string
  document_count?: number
  word_count?: number
  /**
   * Null and 0 differ: the first gives no count, the second says there are none.
   */
  defect_count?: number | null
  time_limit_minutes?: number
  document_types?: string[]
  /**
   * The user's own history with this record. A resume_session_id that is set can go straight to
   * getSession.
   */
  my?: { best_score?: number | null; resume_session_id?: Id | null; attempts?: number }
}

export interface QcOverview {
  success: boolean
  total_sessions?: number
  avg_score?: number | null
  hit_rate?: number | null
  weakest_dimension?: string | null
}

/**
 * Starting, opening and submitting a session answer with this same shape. Only success is certain,
 * so check session and record before use.
 */
export interface QcSessionPayload {
  success: boolean
  session?: QcSession
  record?: QcRecord
  rules?: QcRule[]
  meta?: QcMeta
  annotations?: QcAnnotation[]
  /** Starting gave back an unfinished session. */
  resumed?: boolean
  report?: QcReport
}

export interface QcRecordList extends ListPage<QcRecordSummary> {
  success: boolean
  /** The right to begin another session. */
  access?: PrivilegeAccess
}
export interface QcRecordClasses {
  success: boolean
  items: { code: string; name: string }[]
}
export interface QcSessionList extends ListPage<QcSession> {
  success: boolean
}
/** What a call answers that only does something. */
export interface QcDone {
  success: boolean
}

export const medicalQcAPI = {
  listRecords: (query: PageQuery & { record_class?: string } = {}) =>
    get<QcRecordList>('/exams/medical-qc/records', query),
  listRecordClasses: () => get<QcRecordClasses>('/exams/medical-qc/record-classes'),
  overview: () => get<QcOverview>('/exams/medical-qc/overview'),
  listSessions: (query: PageQuery = {}) => get<QcSessionList>('/exams/medical-qc/sessions', query),
  // The record's id travels as a query parameter; none fills the place of the body, which would
  // otherwise be taken from the next argument.
  startSession: (record_id: Id) =>
    post<QcSessionPayload>('/exams/medical-qc/sessions', none, { params: { record_id } }, noVipPrompt),
  getSession: (id: Id) => get<QcSessionPayload>(at`/exams/medical-qc/sessions/${id}`),
  /** Takes the session's whole list of annotations. */
  saveDraft: (id: Id, annotations: QcAnnotation[]) =>
    put<QcDone>(at`/exams/medical-qc/sessions/${id}`, { annotations }, outlivesPage({ annotations })),
  // Sends the whole list of marks again, so changes made since the last saveDraft are handed in
  // too. Without a duration it sends 0.
  submitSession: (id: Id, annotations: QcAnnotation[], duration_seconds = 0) =>
    post<QcSessionPayload>(at`/exams/medical-qc/sessions/${id}/submit`, { annotations, duration_seconds }),
  // Shares its path with getSession and saveDraft; only the verb differs.
  abandonSession: (id: Id) => del<QcDone>(at`/exams/medical-qc/sessions/${id}`),
}

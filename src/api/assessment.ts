import { API_BASE } from '@/net/base'
import { identityHeaders } from '@/net/identity'
import {
  at,
  form,
  get,
  post,
  put,
  quietNetwork,
  seconds,
  upload,
  type Id,
  type ListPage,
  type PageQuery,
} from './call'
import type { ConsultationMessage, PatientProfile, ScenarioBriefing } from '@/store/types'
import type { QcAnnotation, QcMeta, QcRecord, QcReport, QcRule } from './medicalQc'
import type { PhoneCodeReply, PhoneProof, PhoneProofReply } from './user'

export type SectionKind = 'consultation' | 'medical_case' | 'medical_qc' | 'exam'

/** The answers of one section as they travel; what else they hold depends on the kind. */
export interface SectionData {
  type: SectionKind
  /** Finished by the user or by its time limit. */
  completed: boolean
  [field: string]: unknown
}

export interface ScenarioMeta {
  key?: string
  name?: string
  scenario_goal?: string
  /** "in_hospital" wants material that the server writes. */
  patient_stage?: string
  counterpart_kind?: 'patient' | 'family' | 'colleague'
  counterpart_role?: string
  student_role?: string
  disease_disclosed?: boolean
  has_briefing?: boolean
  opening_line?: string
}

export interface ScenarioContext {
  scenario_briefing?: ScenarioBriefing | null
}

export interface DocSchemaField {
  key: string
  label: string
  hint?: string
  placeholder?: string
  rows?: number
  required?: boolean
}

export interface AssessmentSection {
  /** Sections of older assessments have none. */
  id?: string
  type: SectionKind
  title?: string
  /** Share of the total score in per cent; only what counts is taken. */
  weight?: number | string
  /** Minutes; anything that isn't above 0 is untimed. */
  duration?: number | string
  patient_id?: Id
  patient_info?: PatientProfile | null
  scenario_type?: string
  scenario_meta?: ScenarioMeta | null
  scenario_context?: ScenarioContext | null
  guided_rounds?: number | string
  case_type?: string
  doc_schema?: { name?: string; icon?: string; fields?: DocSchemaField[] } | null
  linked_consultation_id?: string
  /** The record that was reviewed, once the score is out. */
  medical_record_title?: string
}

export interface AntiCheatConfig {
  enabled?: boolean
  forbid_copy_paste?: boolean
  require_fullscreen?: boolean
}

export interface AssessmentAttempt {
  assessment_id: Id
  status: string
}

/** The user's own attempt as the runner needs it. */
export interface AssessmentRecord extends AssessmentAttempt {
  id: Id
  joined_at?: string | null
  exam_session_token?: string
  anti_cheat_config?: AntiCheatConfig | null
  sections_data?: Record<string, SectionData> | null
  // older copies, one for each kind
  consultation_data?: Partial<SectionData> | null
  medical_case_data?: Partial<SectionData> | null
  exam_data?: Partial<SectionData> | null
}

export interface AssessmentSummary {
  id: Id
  name?: string
  status?: string
  start_time?: string | null
  end_time?: string | null
  created_at?: string | null
  user_record?: AssessmentAttempt | null
}

export interface Assessment extends AssessmentSummary {
  sections?: AssessmentSection[]
  user_record?: AssessmentRecord | null
  remark_enabled?: boolean
  /** False forbids handing in before the end. */
  allow_early_submit?: boolean
  min_duration_minutes?: number
  medical_case_voice_input_enabled?: boolean
}

/** The server refuses in words or by a code; "SESSION_TAKEN" when another device has the attempt. */
export interface AttemptReply {
  success: boolean
  code?: string
  error?: string
}

export interface JoinReply extends AttemptReply {
  record?: AssessmentRecord | null
  require_phone_verification?: boolean
  phone_verify?: { allow_sms_fallback?: boolean } | null
  masked_phone?: string
}

export interface AttemptProofReply extends PhoneProofReply {
  record?: AssessmentRecord | null
  attempts_exhausted?: boolean
}

export interface SectionSave {
  sections_data?: Record<string, SectionData>
  consultation_data?: SectionData
  medical_case_data?: SectionData
  exam_data?: SectionData
  /** The section's time limit handed it in. */
  auto_submitted?: true
  section_id?: string
}

export interface SaveReply extends Partial<AttemptReply> {
  /** Names of diseases that may be known from now on, by section. */
  revealed_disease?: Record<string, string> | null
}

export interface RemarkImage {
  url: string
  object_key: string
}

export interface AssessmentRemark {
  text: string
  images: RemarkImage[]
}

export interface ProctorEvent {
  type: string
  section: string
  payload: object
  client_time: string
  severity?: 'warn' | 'critical'
}

export interface EventsReply extends AttemptReply {
  risk_score?: number
  risk_level?: string
  auto_submitted?: boolean
}

/** A question of an assessment's paper as it comes; papers of different ages name things differently. */
export interface PaperItem {
  id?: Id
  question_type?: string
  type?: string
  score?: number
  points?: number
  content?: string
  question?: string
  options?: unknown[] | null
  sub_questions?: PaperItem[] | null
  image_urls?: (string | null)[] | null
  image_url?: string | null
}

export type AttemptStatus =
  'not_joined' | 'not_started' | 'pending_verification' | 'in_progress' | 'submitted' | 'grading' | 'graded'

/** An assessment in the user's list, with how far the user has come. */
export interface AssessmentListItem extends AssessmentSummary {
  description?: string
  assessment_type?: string
  sections?: Pick<AssessmentSection, 'type' | 'weight'>[] | null
  total_questions?: number
  duration_minutes?: number
  user_status?: AttemptStatus | null
  /** Everything is answered, only the paper hasn't been handed in. */
  user_all_sections_completed?: boolean
  user_score?: number | null
  user_record_id?: Id | null
}

type BySection<Value> = Record<string, Value>

export interface AssessmentGrade {
  /** "ai", else a teacher: "manual", "expert" or "admin". */
  grader_type: string
  total_score?: number | null
  comments?: string | null
  section_scores?: BySection<number> | null
  /** By section, or one text for all of them. */
  section_comments?: BySection<string | object> | string | null
  /** The AI's reports of reviewed records. */
  section_evaluations?: BySection<QcReport> | null
}

export interface AssessmentResultDetail {
  assessment_id?: Id
  assessment?: { name?: string; pass_score?: number | null; sections?: AssessmentSection[] | null }
  total_score?: number | null
  section_scores?: BySection<number> | null
  grades?: AssessmentGrade[] | null
  review?: { can_view?: boolean; reason?: string } | null
  time_spent_seconds?: number | null
  submitted_at?: string | null
}

export interface RankedParticipant {
  user_name?: string
  total_score?: number | null
  rank: number
  is_me?: boolean
}
export interface AssessmentRanking {
  top?: RankedParticipant[]
  total?: number
  my_rank?: number | null
  my_score?: number | null
}

/** A question of a graded paper with everything that is known of it. */
export interface ReviewQuestion {
  id: Id
  order?: number
  type?: string
  content?: string
  image_url?: string | null
  points?: number | null
  max_points?: number | null
  /** Absent when nobody judges it right or wrong. */
  is_correct?: boolean | null
  options?: unknown[] | null
  my_answer?: unknown
  correct_answer?: unknown
  reference_answer?: string | null
  ai_grade?: { score?: number | null; comment?: string } | null
  /** A teacher still has to read it. */
  awaiting_grade?: boolean
  explanation?: string | null
  knowledge_point?: string | null
  sub_questions?: ReviewQuestion[] | null
}

/** What there is to read again of a section; which of it depends on its kind. */
export interface ReviewContent {
  ai_evaluation?: Record<string, unknown> | null

  scenario?: { key?: string; name?: string; student_role?: string; counterpart_role?: string } | null
  patient?: {
    name?: string
    gender?: string
    age_text?: string
    department?: string
    chief_complaint?: string
    disease_name?: string
  } | null
  diagnosis?: Record<string, unknown> | null
  diagnosis_correct?: boolean | null
  messages?: ConsultationMessage[] | null

  case_type_name?: string
  fields?: { key: string; label: string; value?: string }[] | null

  report?: QcReport | null
  record_title?: string
  annotations?: (QcAnnotation & { quote?: string })[] | null
  record?: QcRecord | null

  paper?: { title?: string } | null
  summary?: { objective_total?: number; objective_correct?: number } | null
  questions?: ReviewQuestion[] | null
}

export interface SectionReviewDetail {
  section?: { display_name?: string; type?: string; weight?: number | null }
  score?: {
    final?: number | null
    ai?: number | null
    manual?: number | null
    manual_comment?: string | null
    ai_comment?: string | null
  }
  content?: ReviewContent
}

export type AssessmentList = Partial<ListPage<AssessmentListItem>>

/** Older servers put the payload under "data". */
type Enveloped<T> = T & { data?: T | null }
const opened = <T>(reply: Enveloped<T>): T => reply.data ?? reply

// An exam can't wait for a dead connection: each call has a limit of its own.
const SHORT = seconds(12)
const MATERIAL = seconds(30)
const WRITTEN_MATERIAL = seconds(60)

export const assessmentAPI = {
  /** The user's own attempts. */
  getMyList: (query: PageQuery) =>
    get<{ data?: ListPage<AssessmentAttempt> }>('/assessment/my/list', query, quietNetwork),
  getList: (query: PageQuery) =>
    get<Enveloped<AssessmentList>>('/assessment/list', query).then(
      ({ items, ...rest }) => items ?? rest.data?.items ?? [],
    ),
  getResult: (recordId: Id) =>
    get<Enveloped<AssessmentResultDetail>>(at`/assessment/my/${recordId}/detail`).then(opened),
  getRanking: (id: Id, top_n: number) =>
    get<Enveloped<AssessmentRanking>>(at`/assessment/${id}/ranking`, { top_n }, quietNetwork).then(opened),
  getSectionReview: (recordId: Id, sectionKey: string) =>
    get<Enveloped<SectionReviewDetail>>(at`/assessment/my/${recordId}/section/${sectionKey}`).then(opened),
  /** Facts for the announcement, which asks unbidden. */
  getSummary: (id: Id) => get<AssessmentSummary>(at`/assessment/${id}`, undefined, quietNetwork),

  get: (id: Id) => get<Assessment>(at`/assessment/${id}`, undefined, MATERIAL),
  join: (id: Id) => post<JoinReply>(at`/assessment/${id}/join`, undefined, SHORT),
  verifyPhone: (id: Id, proof: PhoneProof) =>
    post<AttemptProofReply>(at`/assessment/${id}/phone-verify`, proof, SHORT),
  sendPhoneCode: (id: Id) =>
    post<PhoneCodeReply>(at`/assessment/${id}/phone-verify/send-code`, undefined, SHORT),
  enterSection: (id: Id, section: { section_type: SectionKind; section_id?: string }) =>
    post<{ entered_at?: string }>(at`/assessment/${id}/section-entered`, section, SHORT, quietNetwork),
  save: (id: Id, save: SectionSave) => put<SaveReply>(at`/assessment/${id}/save`, save, SHORT, quietNetwork),
  uploadRemarkImage: (id: Id, file: File) =>
    upload<{ data?: Partial<RemarkImage> }>(
      at`/assessment/${id}/remark/image`,
      form({ file }),
      WRITTEN_MATERIAL,
    ),
  submit: (id: Id, remark?: AssessmentRemark) =>
    post<AttemptReply>(at`/assessment/${id}/submit`, remark ? { remark } : {}, MATERIAL),

  sendEvents: (id: Id, events: ProctorEvent[]) =>
    post<EventsReply>(at`/assessment/${id}/events`, { events }, SHORT, quietNetwork),
  heartbeat: (id: Id, section: string) =>
    post(at`/assessment/${id}/heartbeat`, { section }, SHORT, quietNetwork),

  getPatient: (patientId: Id) =>
    get<PatientProfile>(at`/admin/assessment/patient/${patientId}`, undefined, MATERIAL),
  getPaper: (id: Id, section_id?: string) =>
    get<{ questions?: PaperItem[] | null }>(at`/assessment/${id}/paper-questions`, { section_id }, MATERIAL),
  getQcRecord: (id: Id, section_id?: string) =>
    get<{ record?: QcRecord | null; rules?: QcRule[] | null; meta?: QcMeta | null }>(
      at`/assessment/${id}/qc-record`,
      { section_id },
      MATERIAL,
    ),
  writeScenarioContext: (id: Id, section_id: string) =>
    post<{ scenario_context?: ScenarioContext | null }>(
      at`/assessment/${id}/scenario-context`,
      { section_id },
      WRITTEN_MATERIAL,
    ),
}

/** Answers of a page that is being closed: sent as they are, in the hope that they arrive. */
export function keepaliveSave(id: Id, save: SectionSave) {
  const address = API_BASE + at`/assessment/${id}/save`
  const body = JSON.stringify(save)
  try {
    fetch(address, {
      method: 'PUT',
      body,
      keepalive: true,
      credentials: 'include',
      headers: { 'Content-Type': 'application/json', ...identityHeaders() },
    }).catch(() => undefined)
  } catch {
    navigator.sendBeacon?.(address, new Blob([body], { type: 'application/json' }))
  }
}

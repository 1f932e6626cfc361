/*
 * Holds the types and requests of a training consultation, from the choice of a scenario or
 * patient to the talk, its end and the later reviews. `start` or `startStage` opens a
 * consultation, and the `consultationId` from the reply to `start` is what `reply`, `coach`, the
 * clinical actions, `guidedNextRound` and `end` work on. Assessments share several of these paths
 * but have no such id: they name the patient and user instead and, for talk, send the messages
 * along. The object keeps no state of its own, so callers hold the ids and the conversation.
 */
import type { CaseElement } from '@/lib/caseElements'
import type { ScaleChoice, ScaleItem } from '@/lib/scales'
import type { ConsultationMessage, GuidedState, PatientProfile, ScenarioBriefing } from '@/store/types'
import {
  at,
  blob,
  del,
  filled,
  form,
  get,
  notBlank,
  noVipPrompt,
  post,
  quietNetwork,
  seconds,
  upload,
  type ApiResult,
  type FileReply,
  type Id,
  type PageQuery,
} from './call'
import type { GeneratedEmr } from './medical'

export interface Scenario {
  key: string
  name: string
  /** Whom the trainee plays. */
  studentRole: string
  counterpartRole: string
  why: string
  briefingSections?: string[]
}

/** What somebody did today. */
export interface TodayOverview {
  consultations?: { count?: number; scenarios?: string[] }
  medical_records?: { count?: number; doc_types?: string[] }
}

/**
 * `startStage` posts to the same path without a real department or symptom, which is why both are
 * required here and missing from `StageRequest`.
 */
export interface ConsultationStartRequest {
  doctorId: Id
  department: string
  symptom: string
  mode: 'text' | 'voice'
  diseaseMode?: 'blind' | 'specified'
  blindRandomDept?: boolean
  patientInfo?: object | null
  scenarioType?: string
}

export interface ConsultationStartReply {
  success: boolean
  consultationId: string
  /** Empty, or the lines that open the conversation. */
  chatHistory?: ConsultationMessage[]
  guidedState?: GuidedState | null
  scenarioBriefing?: ScenarioBriefing | null
  message?: string
}

/** One consultation, running or ended. Older ones lack some fields. */
export interface ConsultationRecord {
  /**
   * A string, although the requests take the wider `Id`.
   */
  id: string
  /** The disease. */
  symptom?: string
  department?: string
  mode?: string
  status: string
  disease_mode?: 'blind' | 'specified' | null
  scenario_type?: string
  start_time?: string | null
  end_time?: string | null
  /** Whole seconds. */
  duration?: number | null
  chat_history?: ConsultationMessage[]
  /** In lists, which may leave out the talk itself. */
  message_count?: number
  patient_info?: PatientProfile | null
  /** Where older records keep the patient. */
  disease_info?: PatientProfile | null
  ai_score?: number | null
  /**
   * Kept apart from `ai_score`, so a record can carry both marks, one of them or neither.
   */
  manual_score?: number | null
  manual_comment?: string | null
  user_diagnosis?: string | null
  diagnosis_correct?: boolean | null
  blind_random_dept?: boolean
  scenario_briefing?: ScenarioBriefing | null
  guided_state?: GuidedState | null
}

/**
 * Has no department or symptom, since `startStage` fills in both.
 */
export interface StageRequest {
  doctorId: Id
  continueFrom?: Id
  episodeId?: Id
  scenarioType?: string
  mode?: 'text' | 'voice'
}

/** How a generated patient shall be. */
export interface CaseStyle {
  /**
   * Each trait is required here; the requests that let a caller set just some of them wrap the
   * type in `Partial`.
   */
  typicality: 'typical' | 'subtypical' | 'atypical'
  stage: 'acute' | 'progressive' | 'chronic_stable' | 'recovery'
  comorbidity: 'none' | 'one' | 'multiple'
  comm_style: 'cooperative' | 'verbose' | 'reluctant' | 'elderly_vague' | 'low_literacy'
  emotion: 'calm' | 'anxious' | 'depressed' | 'fearful' | 'irritable' | 'denial'
  teaching_focus: 'comprehensive' | 'history' | 'differential' | 'urgent' | 'communication'
}

/**
 * The traits of `CaseStyle` are optional one by one, so a request may set `emotion` and leave out
 * the rest. Disease and department must be given.
 */
export interface CustomPatientRequest extends Partial<CaseStyle> {
  disease_name: string
  department: string
  difficulty?: string
  extra_requirement?: string
  guided_enabled?: boolean
  guided_rounds?: number
}

/** A patient that a member had made. */
export interface CustomPatient extends PatientProfile {
  id: string
  disease_id?: Id
  disease_name: string
  guided_config?: { enabled?: boolean; rounds?: number } | null
  /** Openings that older patients brought along. */
  guided_dialogues?: { levels?: { messages?: unknown[] }[] } | null
}

export interface CustomPatientReply {
  success: boolean
  /**
   * May be null or absent even in a reply that reports success, so check it before use.
   */
  patient?: CustomPatient | null
}

export interface CustomPatientList {
  success: boolean
  items?: CustomPatient[]
  total?: number
}

/** How somebody's scores have grown. */
export interface GrowthCurve {
  /** Evaluated consultations. */
  total: number
  avg_score?: number | null
  best_score?: number | null
  trend_delta?: number | null
  /** The oldest first. */
  points?: { score: number; date?: string }[]
  /** In percent. */
  dimensions?: { key: string; label: string; avg?: number | null }[]
}

export interface GrowthCurveReply {
  success: boolean
  growth?: GrowthCurve | null
}

/** A line of the trainee, or the whole talk of an assessment, whose messages the backend doesn't keep. */
export type ReplyRequest =
  | { consultationId: Id; message: string; sender: 'doctor' }
  | {
      mode: 'assessment'
      messages: unknown[]
      patient_id: Id
      user_id: Id
      scenario_type: string
      assessment_id: Id
      section_id: Id
    }

export interface SpokenReply {
  success: boolean
  reply?: string
}

/** The points that the trainee should ask about, and which are still missing. */
export interface CoachHints {
  /**
   * Tells a consultation without a checklist apart from one where nothing was hit; `key_hit` alone
   * can't show that difference.
   */
  has_checklist?: boolean
  key_total?: number
  key_hit?: number
  missed_key?: string[]
  missed_optional?: string[]
}

/**
 * Adds the outcome of the request to the hints, so that `CoachHints` can be passed around without
 * it.
 */
export interface CoachReply extends CoachHints {
  success: boolean
  /** What documents about this encounter should say. */
  case_elements?: CaseElement[]
}

export interface ExamCatalogGroup {
  category?: string
  items: string[]
}

/** Answers a clinical action with a message for the chat. */
export interface ActionReply {
  success: boolean
  /**
   * May be null, in which case there is nothing to append to the chat.
   */
  message?: ConsultationMessage | null
}

export interface ClinicalScale {
  id: Id
  name: string
  description?: string
  category?: string
  items: ScaleItem[]
}

export interface ScaleCatalog {
  success: boolean
  scales?: ClinicalScale[]
}

export interface MedicationOrder {
  name: string
  spec?: string
  dose?: string
  route?: string
  frequency?: string
  days?: string | number
}

export interface ScenarioList {
  success: boolean
  scenarios?: Scenario[]
}

export interface ExamCatalog {
  /**
   * `Partial` makes a lookup by type possibly undefined, so the compiler asks callers to handle a
   * type without groups.
   */
  catalog?: Partial<Record<string, ExamCatalogGroup[]>>
}

/** A review of the trainee's questions, one by one. Any part may be missing. */
export interface DeepReview {
  summary?: string
  per_question?: { question: string; good?: string; improve?: string }[]
  missing_questions?: string[]
  followup_suggestions?: string[]
  standard_comparison?: string
  next_focus?: string[]
}

export interface DeepReviewReply {
  success: boolean
  review?: DeepReview | null
}

export interface ConsultationStats {
  success: boolean
  duration?: number
  chatCount?: number
}

/**
 * The total and `hasMore` stand beside the fields of `ApiResult`, not inside the list of records.
 */
export interface ConsultationHistory extends ApiResult<ConsultationRecord[]> {
  total?: number
  hasMore?: boolean
}

export interface GeneratedPatient {
  success: boolean
  patient?: PatientProfile | null
}

export interface StandardPatients {
  success: boolean
  patients?: PatientProfile[]
}

export interface ConsultationEndReply {
  success: boolean
  message?: string
  /**
   * Null or absent means that no verdict was given, which isn't the same as false, a wrong
   * diagnosis.
   */
  diagnosis_correct?: boolean | null
}

/** Whom a clinical action is for: a consultation, or a patient of an assessment. */
export type ActionTarget = { consultationId: Id } | { mode: 'assessment'; patient_id: Id; user_id: Id }

/**
 * The intersection spreads over both forms of `ActionTarget`: a request carries either a
 * `consultationId` or the three assessment fields, plus its own content.
 */
export type ExamRequest = ActionTarget & { type: string; items: string[] }
export type ScaleRequest = ActionTarget & { scale_id: Id; answers: ScaleChoice[] }
export type OrdersRequest = ActionTarget & { medications: MedicationOrder[]; treatments: string[] }

export interface AssessmentRound {
  patientId: Id
  userId: Id
  messages: { role: string; content: string; guided?: boolean }[]
  /** Counted from 1. */
  roundIndex: number
  /**
   * With 3 rounds `roundIndex` runs 1, 2, 3, so the last round is the one where both numbers are
   * equal.
   */
  roundsTotal: number
  scenarioType?: string
  assessmentId: Id
  sectionId: Id
}

/** One round of a guided opening. */
export interface GuidedRoundReply {
  success: boolean
  doctorMessage?: ConsultationMessage | null
  replyMessage?: ConsultationMessage | null
  roundsDone?: number
  roundsTotal?: number
  /** The backend has ended the opening. */
  finished?: boolean
}

export interface NewPatientsQuery {
  days?: number
  /**
   * Null is allowed beside undefined so that an unset filter can be handed over as it is;
   * `getNewStandardPatients` puts it through `notBlank`.
   */
  diseaseId?: Id | null
  department?: string | null
  limit?: number
}

/** Local midnight, asked at each call: a page may stay open over night. */
const today = () => ({ since: new Date(new Date().setHours(0, 0, 0, 0)).toISOString() })

/** What somebody's consultations come to; durations in minutes. */
export interface ConsultationStatistics {
  /**
   * May be 0 or absent, and the averages below may then be null, so don't divide by it unchecked.
   */
  total?: number
  duration_stats?: { average?: number | null; max?: number | null; min?: number | null } | null
  /** By name, as are the symptoms inside. */
  by_department?: Record<string, { count?: number; symptoms?: Record<string, number> | null }> | null
}

export const consultationAPI = {
  start: (body: ConsultationStartRequest) => post<ConsultationStartReply>('/consultation/start', body),
  // Uses the path of `start` with "-" for department and symptom, which that request requires but
  // a stage doesn't choose. `continueFrom` and `episodeId` go along as given, so they are
  // undefined for a stage without a predecessor. The default of `mode` applies to undefined.
  startStage: ({ doctorId, continueFrom, episodeId, scenarioType, mode = 'text' }: StageRequest) =>
    post(
      '/consultation/start',
      { doctorId, department: '-', symptom: '-', mode, scenarioType, continueFrom, episodeId },
      seconds(180),
    ),
  // Both filters pass through `filled`, so a caller may hand over a form value without checking it
  // first.
  getScenarios: (profession_type?: string, medical_system?: string) =>
    get<ScenarioList>('/consultation/scenarios', {
      profession_type: filled(profession_type),
      medical_system: filled(medical_system),
    }),
  // The two body forms share one path. In a consultation a single line goes out with its id; in an
  // assessment the whole `messages` array has to go with each call, because the backend doesn't
  // keep it.
  reply: (body: ReplyRequest) => post<SpokenReply>('/consultation/reply', body),

  getExamCatalog: (type: string) => get<ExamCatalog>('/consultation/exam-catalog', { type }),
  // Examinations, scales and orders work alike: the same target, their own content, and an
  // `ActionReply` whose message belongs in the chat.
  performExam: (body: ExamRequest) => post<ActionReply>('/consultation/exam', body),
  getScaleCatalog: () => get<ScaleCatalog>('/consultation/scale-catalog'),
  performScale: (body: ScaleRequest) => post<ActionReply>('/consultation/scale', body),
  performOrders: (body: OrdersRequest) => post<ActionReply>('/consultation/orders', body),
  // Unlike the clinical actions next to it, this passes `quietNetwork`, as its hints accompany the
  // talk and aren't a step of it.
  coach: (body: { consultationId: Id }) => post<CoachReply>('/consultation/coach', body, quietNetwork),
  getQuotaStatus: () => get('/consultation/quota/status'),

  // Waits up to 1200 seconds, that is 20 minutes, since a whole patient is generated within this
  // one request.
  createMemberCustomPatient: (body: CustomPatientRequest) =>
    post<CustomPatientReply>('/consultation/member/custom-patient', body, seconds(1200), noVipPrompt),
  createCasePatient: (body: object) => post('/consultation/member/custom-patient/from-case', body),
  retryCasePatient: (id: Id) => post(at`/consultation/member/custom-patient/${id}/retry`),
  getCasePatientSource: (id: Id) => get(at`/consultation/member/custom-patient/${id}/source`),
  // The file travels as the form field `file`, a name that the backend reads and that must not
  // change with the parameter.
  extractCaseText: (file: Blob) =>
    upload('/consultation/member/case-text/extract', form({ file }), seconds(240)),
  listMemberCustomPatients: (page = 1, page_size = 20) =>
    get<CustomPatientList>('/consultation/member/custom-patients', { page, page_size }),
  getMemberCustomPatient: (id: Id) => get<CustomPatientReply>(at`/consultation/member/custom-patient/${id}`),
  deleteMemberCustomPatient: (id: Id) => del<ApiResult>(at`/consultation/member/custom-patient/${id}`),

  listEpisodes: (query: PageQuery = {}) => get('/consultation/episodes', query),
  // `withMessages` false becomes undefined, so the query holds either true or no value, never
  // false. The default of the whole second argument lets callers pass just the id.
  getEpisode: (id: Id, { withMessages = false, exclude }: { withMessages?: boolean; exclude?: Id } = {}) =>
    get(at`/consultation/episodes/${id}`, {
      with_messages: withMessages || undefined,
      exclude: filled(exclude),
    }),
  // Sends `regenerate` as false unless asked otherwise, so that a plain call doesn't request a new
  // review.
  reviewEpisode: (id: Id, regenerate = false) =>
    post(at`/consultation/episodes/${id}/review`, { regenerate }, seconds(300)),
  // `format` belongs to the query and the three values after it are options; `blob` is needed
  // because the reply is a file.
  exportEpisode: (id: Id, format: string) =>
    get<FileReply>(at`/consultation/episodes/${id}/export`, { format }, blob, seconds(120), noVipPrompt),
  deleteEpisode: (id: Id) => del(at`/consultation/episodes/${id}`),

  // The body goes out with the names it has here, so this takes `consultation_id` where
  // `guidedSkip` and `end` send `consultationId`. Mixing them up leaves the backend without the
  // id.
  getMemberDeepReview: (body: { consultation_id: Id; regenerate?: boolean }) =>
    post<DeepReviewReply>('/consultation/member/deep-review', body, seconds(1200), noVipPrompt),
  getExpertAnalysis: (id: Id) => get(at`/consultation/${id}/expert-analysis`),
  // A consultation needs just its id. An assessment sends an `AssessmentRound` with the messages
  // so far and its own round count, so the caller must raise `roundIndex` from round to round.
  guidedNextRound: (body: { consultationId: Id } | AssessmentRound) =>
    post<GuidedRoundReply>('/consultation/guided/next-round', body, seconds(120)),
  guidedSkip: (consultationId: Id) => post('/consultation/guided/skip', { consultationId }),
  getMemberGrowthCurve: () => get<GrowthCurveReply>('/consultation/member/growth-curve'),
  // Here `regenerate` is required, unlike in `getMemberDeepReview`, so each caller has to decide
  // between an existing document and a new one.
  generateMemberEmr: (body: { consultation_id: Id; doc_type: string; regenerate: boolean }) =>
    post<{ success: boolean; emr?: GeneratedEmr | null }>(
      '/consultation/member/generate-emr',
      body,
      seconds(1200),
      noVipPrompt,
    ),

  // The two diagnoses are treated differently: `user_diagnosis` goes out as given, so an empty
  // string stays one and an omitted value becomes null, while `tcm_diagnosis` passes through
  // `notBlank` first.
  end: (consultationId: Id, user_diagnosis: string | null = null, tcm_diagnosis: string | null = null) =>
    post<ConsultationEndReply>('/consultation/end', {
      consultationId,
      user_diagnosis,
      tcm_diagnosis: notBlank(tcm_diagnosis),
    }),
  getStats: (consultationId: Id) => get<ConsultationStats>(at`/consultation/stats/${consultationId}`),
  // Starts with page 1 and 10 records; a caller that loads more passes the next page and reads
  // `hasMore` from the reply.
  getHistory: (userId: Id, page = 1, page_size = 10) =>
    get<ConsultationHistory>(at`/consultation/history/${userId}`, { page, page_size }),
  getDetail: (consultationId: Id) =>
    get<ApiResult<ConsultationRecord>>(at`/consultation/detail/${consultationId}`),
  exportRecord: (consultationId: Id, format: string) =>
    get<FileReply>(
      at`/consultation/detail/${consultationId}/export`,
      { format },
      blob,
      seconds(60),
      noVipPrompt,
    ),
  // A reserved word may name a property but not a variable, so call it as `consultationAPI.delete`
  // and don't destructure it without renaming.
  delete: (consultationId: Id) => del<ApiResult>(at`/consultation/${consultationId}`),

  getCount: (userId: Id) => get<{ success: boolean; count: number }>(at`/consultation/count/${userId}`),
  getWeeklyCount: (userId: Id) => get(at`/consultation/weekly-count/${userId}`),
  // `since` is the user's midnight written in UTC: at UTC+8 it reads 16:00Z of the day before. The
  // backend thus counts by the user's day and not by its own.
  getTodayCount: (userId: Id) => get(at`/consultation/today-count/${userId}`, today()),
  getTodayOverview: (userId: Id) => get<TodayOverview>(at`/consultation/today-overview/${userId}`, today()),
  getUserStatistics: (userId: Id) =>
    get<ApiResult<ConsultationStatistics | null>>(at`/consultation/statistics/${userId}`),

  getPatientsByDisease: (diseaseId: Id) => get(at`/consultation/patient/disease/${diseaseId}`),
  // `disease_id` goes into the query unfiltered, unlike the optional filters of
  // `getNewStandardPatients`.
  getStandardPatient: (symptom: string, department: string, disease_id?: Id) =>
    get('/consultation/patient/expert', { symptom, department, disease_id }),
  /** Members of `extra` replace those of the same name. */
  generateAIRandomPatient: (
    disease_id: Id | undefined,
    symptom: string,
    department: string,
    difficulty = 'normal',
    extra: Partial<CaseStyle> | null = null,
  ) =>
    post<GeneratedPatient>('/consultation/patient/ai-random', {
      disease_id,
      symptom,
      department,
      difficulty,
      ...extra,
    }),
  // Takes the disease, not a patient, as does `getAllStandardPatients` below.
  getAIPatientVersions: (disease_id: Id) => get('/consultation/patient/ai-versions', { disease_id }),
  getAllStandardPatients: (disease_id: Id) =>
    get<StandardPatients>('/consultation/patient/expert/list', {
      disease_id,
    }),
  getPatientMyRank: (patientId: Id) => get(at`/consultation/patient/${patientId}/my-rank`),
  // Defaults apply to undefined and not to null, so `days` and `limit` have no null in their type.
  // A call without arguments asks for 7 days and at most 6 patients.
  getNewStandardPatients: ({ days = 7, diseaseId, department, limit = 6 }: NewPatientsQuery = {}) =>
    get('/consultation/patient/new', {
      days,
      disease_id: notBlank(diseaseId),
      department: notBlank(department),
      limit,
    }),
  getPhrasebook: (disease_id: Id) => get('/consultation/phrasebook', { disease_id }),
  // Without arguments this asks for 10 patients with a score of 4 or more.
  getRecommendedPatients: (limit = 10, min_score = 4) =>
    get('/consultation/patient/recommended', { limit, min_score }),
  deletePatient: (patientId: Id) => del(at`/consultation/patient/${patientId}`),
  getQualityStatsByDifficulty: () => get('/consultation/patient/quality-stats-by-difficulty'),
  // An omitted reason goes out as an empty string, so the field is still present in the body.
  markPatientForImprovement: (patient_id: Id, reason = '') =>
    post('/consultation/patient/mark-for-improvement', { patient_id, reason }),
  getClassificationStats: () => get('/consultation/patient/classification-stats'),
}

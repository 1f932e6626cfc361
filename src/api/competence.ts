/*
 * Describes the competence profile that the backend sends and holds the requests under
 * `/competence` that read, refresh and export it. `getProfileV2` brings a `CompetenceProfile`,
 * which keeps the older parts together under `legacy`. Its AI section, `clinical_thinking`, has
 * the same type as the answers of `refreshAiAnalysis` and `ensureAiAnalysis`, so such an answer
 * fits straight into a loaded profile.
 */
import { blob, get, none, noVipPrompt, post, seconds, type ApiResult, type FileReply } from './call'

/**
 * Null means that there is no score, while 0 is a real one, so test against null and undefined
 * rather than for truthiness.
 */
type Score = number | null

export interface KnowledgePoint {
  key?: string
  label: string
  /** Share of right answers in percent. */
  mastery?: Score
  correct?: number
  attempts?: number
}

/** What the AI makes of somebody's clinical thinking. */
export interface ClinicalThinking {
  summary?: string
  weak_points?: Array<{ title: string; evidence?: string; impact?: string }>
  recommendations?: Array<{ priority?: string; title: string; detail?: string }>
  next_focus?: string[]
  /** "fallback" when it was made by rules, from too little training. */
  source?: string
}

export interface Covered {
  key: string
  name: string
  icon?: string
  count: number
  avg_score?: Score
}
export interface TrainingCoverage {
  scenarios?: Covered[]
  doc_types?: Covered[]
  question_bank?: { total_count: number; accuracy?: Score; practice_days: number; week_count: number }
}

export interface DimensionGroup {
  key: string
  label: string
  score?: Score
  /** `sample_count` says on how many graded things a score rests. */
  dims: Array<{ key: string; label: string; score?: Score; sample_count?: number }>
}

export interface RadarEntry {
  label: string
  score?: Score
}
export type TrendSeries = 'consultation' | 'medical' | 'exam' | 'assessment'
/**
 * A month may lack a series or hold null for it: `{ month, exam: 70 }` is valid and leaves
 * `consultation` undefined.
 */
export type TrendMonth = { month: string } & Partial<Record<TrendSeries, Score>>

export interface PeerComparison {
  scope?: string
  peer_count?: number
  items?: Array<{ label: string; percentile?: Score; mine?: Score; peer?: Score }>
}
export interface TrainingGap {
  label: string
  /**
   * With 80 here and 65 in `assessment` the gap is 15; a better assessment makes it negative.
   */
  train?: Score
  assessment?: Score
  /** Training above assessment, in points. */
  gap?: Score
  advice?: string
}

/** The older parts of the profile. */
export interface LegacyProfile {
  radar?: RadarEntry[]
  /** The oldest month first. */
  trend?: TrendMonth[]
  peer?: PeerComparison
  training?: { consultation_count?: number; medical_count?: number; exam_count?: number }
  assessment?: { count?: number }
  closure?: TrainingGap[]
  weaknesses?: Array<{ label: string; score?: Score; suggestion?: string }>
  recent?: Array<{ type: string; title: string; score?: Score; time?: string }>
}

/**
 * No field is required, so even an empty object fits and each section needs its own check before
 * use.
 */
export interface CompetenceProfile {
  overall_score?: Score
  has_training_data?: boolean
  /** No AI diagnosis is to be asked for. */
  member_only?: boolean
  ai_stale?: boolean
  updated_at?: string | null
  clinical_thinking?: ClinicalThinking | null
  training_coverage?: TrainingCoverage | null
  groups?: DimensionGroup[]
  /** The weakest first. */
  weak_knowledge_points?: KnowledgePoint[]
  legacy?: LegacyProfile
}

export const competenceAPI = {
  getProfile: () => get('/competence/profile'),
  // `none` takes the place of the query, so that `noVipPrompt` lands among the options behind it.
  getProfileV2: () => get<ApiResult<CompetenceProfile | null>>('/competence/profile/v2', none, noVipPrompt),
  refreshAiAnalysis: () => post<ApiResult<ClinicalThinking | null>>('/competence/profile/refresh'),
  // Asks for a blob because the reply is a document and not an `ApiResult`.
  exportStudyReport: () => get<FileReply>('/competence/profile/export-word', none, blob, seconds(60)),
  ensureAiAnalysis: () => post<ApiResult<ClinicalThinking | null>>('/competence/profile/ensure-ai'),
  getNextSteps: () => get('/competence/next-steps', none, noVipPrompt),
  getPeerReference: () => get('/competence/peer-reference', none, noVipPrompt),
  getWeeklySummary: () => get('/competence/weekly-summary', none, noVipPrompt),
}

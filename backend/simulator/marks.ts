/*
 * Describes an encounter and the marks given for it, and does the small sums behind them. Helpers
 * turn counts into shares, hold values to whole points and shorten lists; `summed` folds weighted
 * dimensions into one record, where their keys stand beside the total.
 */
import type { CaseFile, KeyExam, Patient } from './case'
import type { Line } from './coverage'
import type { ExamMessage } from './results'
import type { ScenarioKey } from './scenarios'

export interface Dimension {
  score: number
  comment: string
}

export interface EvaluationData {
  total_score: number
  dimensions_meta: Array<{ key: string; name: string }>
  strengths: string[]
  key_issues: string[]
  user_diagnosis?: string
  diagnosis_correct?: boolean
  examination_review?: {
    has_checklist: boolean
    key_hit: number
    key_total: number
    coverage: number
    missed_key: KeyExam[]
    over_ordered: KeyExam[]
  }
  inquiry_review?: {
    has_checklist: boolean
    key_hit: number
    key_total: number
    coverage: number
    missed_key: string[]
    missed_optional: string[]
  }
  [dimension: string]: unknown
}

export interface Encounter {
  file: CaseFile
  patient: Patient
  scenario: ScenarioKey
  lines: readonly Line[]
  exams: readonly ExamMessage[]
  /** Set when the trainee had to name a hidden illness. */
  diagnosis?: { text: string; correct: boolean }
}

export const points = (value: number) => Math.round(Math.min(100, Math.max(0, value)))
/**
 * Where nothing was required, nothing is lacking: 0 of 0 gives 1 instead of a division by zero.
 */
export const share = (part: number, whole: number) => (whole ? part / whole : 1)
/** Nobody shows order or tact in a word or two. */
export const fullness = (turns: number) => Math.min(1, turns / 4)
/**
 * Five texts give the first three and then "等 5 项": the number counts them all, not the rest.
 */
export const listed = (texts: readonly string[], most = 3) =>
  texts.slice(0, most).join('、') + (texts.length > most ? `等 ${texts.length} 项` : '')

/** The dimensions as the record keeps them, with the weighted total. */
export function summed(dimensions: Record<string, Dimension & { name: string; weight: number }>) {
  // No dimension may be called total_score or dimensions_meta, because the dimensions are spread
  // last and would overwrite them.
  const all = Object.entries(dimensions)
  // Weights needn't add up to 1, only to more than 0: 80 at weight 3 and 60 at weight 1 give 300 /
  // 4 = 75.
  const weights = all.reduce((sum, [, { weight }]) => sum + weight, 0)
  return {
    total_score: Math.round(all.reduce((sum, [, { score, weight }]) => sum + score * weight, 0) / weights),
    dimensions_meta: all.map(([key, { name }]) => ({ key, name })),
    ...Object.fromEntries(all.map(([key, { score, comment }]) => [key, { score, comment }])),
  }
}

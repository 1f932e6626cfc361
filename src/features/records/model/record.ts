/*
 * Derives what the pages show about a record's evaluations: a label with its colours, whether an
 * AI or a manual evaluation exists, the teacher's opinion and the summary figures. A record may
 * carry the evaluation itself or just a status code, so the two checks accept either, and the
 * summary counts with these same checks.
 */
import type { ManualEvaluation, MedicalRecord, RecordEvaluations } from '@/api/medical'
import { averageScore } from '@/features/consultation'

const GREY = 'bg-ink/5 text-ink-2'
const state = (label: string, chip = GREY, strip = 'from-slate-300 to-slate-400') => ({ label, chip, strip })

/**
 * An entry without its own colours takes the grey defaults, so in_progress has a blue chip on a
 * grey strip.
 */
const STATES: Record<string, ReturnType<typeof state>> = {
  not_started: state('未评价'),
  ai_completed: state('AI已评价', 'bg-blue-50 text-blue-800', 'from-blue-400 to-cyan-400'),
  manual_completed: state('人工已评价', 'bg-purple-50 text-purple-800', 'from-purple-400 to-fuchsia-400'),
  both_completed: state(
    '全部完成',
    'bg-amber-50 text-amber-800',
    'from-amber-400 via-orange-400 to-rose-400',
  ),
  pending: state('待评价'),
  in_progress: state('评价中', 'bg-blue-50 text-blue-800'),
  completed: state('已评价', 'bg-amber-50 text-amber-800'),
}
const UNKNOWN = state('未知状态')

/** How far the evaluations of a record have come. */
export const evaluationState = ({ evaluation_status = '' }: MedicalRecord) =>
  STATES[evaluation_status] ?? UNKNOWN

/**
 * both_completed contains neither ai_completed nor manual_completed, so it needs its own
 * comparison. A plain completed counts for neither side.
 */
const says = ({ evaluation_status = '' }: MedicalRecord, code: string) =>
  evaluation_status.includes(code) || evaluation_status === 'both_completed'
const filled = (value?: object | null) => Boolean(value && Object.keys(value).length)

export const hasAiEvaluation = (record: MedicalRecord) =>
  filled(record.ai_evaluation) || says(record, 'ai_completed')
export const hasManualEvaluation = (record: MedicalRecord) =>
  filled(record.manual_evaluation) || says(record, 'manual_completed')

/** What a teacher or an expert said, wherever the backend told it; the record itself knows the rest. */
export function manualOpinion(
  record: MedicalRecord | null | undefined,
  reply?: Pick<RecordEvaluations, 'manual_evaluation' | 'expert_evaluation'> | null,
): Required<ManualEvaluation> {
  // One evaluation is taken whole: if the manual one lacks a score, the record's manual_score
  // fills in, not the expert's.
  const said = reply?.manual_evaluation ?? reply?.expert_evaluation
  return {
    score: said?.score ?? record?.manual_score ?? null,
    comment: said?.comment || record?.manual_comment || '',
  }
}

export const recordTitle = ({ preliminary_diagnosis }: MedicalRecord) => preliminary_diagnosis || '未填写诊断'

/** The figures above the list of records. */
export function recordsSummary(records: readonly MedicalRecord[]) {
  const average = averageScore(records)
  // The order matters: an empty list gets its own text, and a null average must be caught before
  // the last branch would print it.
  const tip = !records.length
    ? '还没有病历记录'
    : average === null
      ? '坚持书写，提升临床思维'
      : average >= 90
        ? '表现优秀，再接再厉 👏'
        : `当前 AI 平均分 ${average}，再接再厉`
  // A record with both evaluations counts under ai and under manual, so the two can add up to more
  // than total.
  return {
    total: records.length,
    ai: records.filter(hasAiEvaluation).length,
    manual: records.filter(hasManualEvaluation).length,
    average,
    tip,
  }
}

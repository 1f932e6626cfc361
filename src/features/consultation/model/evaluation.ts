import type {
  ConsultationAiEvaluation,
  ConsultationEvaluation,
  DimensionResult,
  EvaluationData,
} from '@/api/consultationEval'
import type { ConsultationRecord } from '@/api/consultation'
import { scoreBand } from '@/ui/scoreBand'

export type { EvaluationTask } from '@/api/evaluationTask'
export type { ConsultationAiEvaluation, ConsultationEvaluation, EvaluationData }

export interface EvalDimension {
  key: string
  title: string
  score: number
  comment: string
}

export const DEFAULT_EVAL_DIMENSIONS = [
  { key: 'information_completeness', name: '信息完整性' },
  { key: 'information_accuracy', name: '信息准确性' },
  { key: 'logical_flow', name: '问诊逻辑性' },
  { key: 'clinical_relevance', name: '临床关联性' },
  { key: 'diagnosis_accuracy', name: '诊断准确性' },
]

type Score = number | null | undefined

/** Points as they are shown: rounded up, but 0.55 × 100 is 55 and not 55.00000000000001. */
export const wholePoints = (score: Score) => Math.ceil(Number((Number(score) || 0).toPrecision(12)))

/** The dimensions that the data holds, in the order in which they are shown. */
export function toEvalDimensionList(data: EvaluationData | null | undefined): EvalDimension[] {
  if (!data || typeof data !== 'object') return []
  const named = data.dimensions_meta?.length ? data.dimensions_meta : DEFAULT_EVAL_DIMENSIONS
  return named.flatMap(({ key, name }) => {
    const result = data[key] as DimensionResult | null | undefined
    if (!result || typeof result !== 'object') return []
    return { key, title: name || key, score: wholePoints(result.score), comment: result.comment || '' }
  })
}

/** An AI total, which may come as a fraction, in points of 100. */
export function totalPoints(total: Score) {
  const value = Number(total) || 0
  return value > 1 ? value : Number((value * 100).toPrecision(12))
}
export const toPercentScore = (total: Score) => wholePoints(totalPoints(total))

/** The band of an AI total; points of a dimension or a record go to `scoreBand` itself. */
export const totalScoreBand = (total: Score) => scoreBand(totalPoints(total))

/** "86分", or "--" while there is no score. */
export const pointsText = (score: Score) => (score == null ? '--' : `${wholePoints(score)}分`)

/** The AI evaluation of a reply, whichever name the backend gives it. */
export const aiEvaluationOf = (reply: ConsultationEvaluation | null | undefined) =>
  (reply?.success && (reply.ai_evaluation ?? reply.evaluation)) || null

type ExpertFields = Pick<ConsultationRecord, 'manual_score' | 'manual_comment'>

/** What a reply tells of the expert's evaluation, to be laid over the record that is shown. */
export function expertFieldsOf(reply: ConsultationEvaluation | null | undefined): ExpertFields {
  const { score, comment } = (reply?.success && reply.manual_evaluation) || {}
  return { ...(score != null && { manual_score: score }), ...(comment && { manual_comment: comment }) }
}

export const hasExpertEvaluation = (record: ExpertFields | null | undefined) =>
  record?.manual_score != null || Boolean(record?.manual_comment)

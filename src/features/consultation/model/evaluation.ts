import type { ConsultationAiEvaluation, ConsultationEvaluation, EvaluationData } from '@/api/consultationEval'
import type { ConsultationRecord } from '@/api/consultation'
import { toEvalDimensionList } from '@/lib/scores'

export type { ConsultationAiEvaluation, ConsultationEvaluation, EvaluationData }

const DIMENSIONS = [
  { key: 'information_completeness', name: '信息完整性' },
  { key: 'information_accuracy', name: '信息准确性' },
  { key: 'logical_flow', name: '问诊逻辑性' },
  { key: 'clinical_relevance', name: '临床关联性' },
  { key: 'diagnosis_accuracy', name: '诊断准确性' },
]

export const dimensionsOf = (data: EvaluationData | null | undefined) => toEvalDimensionList(data, DIMENSIONS)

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

/** What the dialogs of one consultation's evaluation show. */
export interface EvaluationProps {
  visible?: boolean
  evaluation?: ConsultationAiEvaluation | null
  consultation?: ConsultationRecord | null
}

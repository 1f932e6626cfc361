/*
 * Provides the hub's two evaluation dialogs. The AI one fetches the evaluation by id and adds the
 * matching record, while the expert one makes no request and relies on what the list already
 * holds.
 */
import { consultationEvalAPI } from '@/api/consultationEval'
import { useEvaluationDialog } from '@/features/evaluation'
import { platformAlert } from '@/ui/platformDialog'
import { aiEvaluationOf } from '../model/evaluation'
import type { ConsultationRecord } from '../model/record'

/** The evaluations that the hub's cards open. */
export function useEvaluations(records: () => ConsultationRecord[]) {
  const recordOf = (id: string) => records().find((record) => record.id === id) ?? null

  const aiEvaluation = useEvaluationDialog(
    async (id) => {
      const evaluation = aiEvaluationOf(await consultationEvalAPI.getEvaluation(id))
      // Without an evaluation this gives null. An evaluation whose record is not in the list is
      // still returned, with null as its consultation.
      return evaluation && { evaluation, consultation: recordOf(id) }
    },
    '暂无AI评价数据',
    { failed: '获取AI评价失败，请重试', say: platformAlert },
  )
  const expertOpinion = useEvaluationDialog(async (id) => recordOf(id), '暂无人工评价')

  return { aiEvaluation, expertOpinion }
}

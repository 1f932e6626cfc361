import { ref } from 'vue'
import { consultationEvalAPI } from '@/api/consultationEval'
import { errorText, refusalOf } from '@/lib/reply'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'
import {
  aiEvaluationOf,
  expertFieldsOf,
  hasExpertEvaluation,
  type ConsultationAiEvaluation,
  type ConsultationEvaluation,
} from '../model/evaluation'
import type { ConsultationRecord } from '../model/record'

export type EvaluationView = 'ai' | 'manual'

/** Which consultation's evaluation is open in the history. */
export function useHistoryEvaluation() {
  const run = useRun()
  const dialogOpen = ref(false)
  const aiEvaluation = ref<ConsultationAiEvaluation | null>(null)
  const selected = ref<ConsultationRecord | null>(null)
  const fetching = ref<{ id: string; view: EvaluationView } | null>(null)

  async function openConsultationEval(record: ConsultationRecord, view: EvaluationView) {
    const alive = run.begin()
    fetching.value = { id: record.id, view }
    let reply: ConsultationEvaluation | undefined
    let fault = ''
    try {
      reply = await consultationEvalAPI.getEvaluation(record.id)
    } catch (error) {
      console.error('Load evaluation failed:', refusalOf(error).status ?? '')
      fault = errorText(error, '评价加载失败，请重试')
    }
    if (!alive()) return
    fetching.value = null
    Object.assign(record, expertFieldsOf(reply))
    selected.value = record
    aiEvaluation.value = aiEvaluationOf(reply)
    const found = view === 'ai' ? aiEvaluation.value : hasExpertEvaluation(record)
    if (found) dialogOpen.value = true
    else if (reply) showToast(view === 'ai' ? '暂无AI评价数据' : '暂无人工评价')
    else showToast(fault, 'error')
  }

  return { dialogOpen, aiEvaluation, selected, fetching, openConsultationEval }
}

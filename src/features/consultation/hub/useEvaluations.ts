import { reactive, toRefs } from 'vue'
import { consultationEvalAPI } from '@/api/consultationEval'
import { refusalOf } from '@/lib/reply'
import { platformAlert } from '@/ui/platformDialog'
import { useRun } from '@/ui/useRun'
import { aiEvaluationOf, type ConsultationAiEvaluation } from '../model/evaluation'
import type { ConsultationRecord } from '../model/record'

/** Which consultation's evaluation is open on the hub. */
export function useEvaluations() {
  const run = useRun()
  const state = reactive({
    selectedRecord: null as ConsultationRecord | null,
    aiEvaluation: null as ConsultationAiEvaluation | null,
    aiEvalOpen: false,
    expertEvalOpen: false,
    /** The record whose evaluation is on its way. */
    fetching: '',
  })

  async function openAiEvaluation(record: ConsultationRecord) {
    const alive = run.begin()
    state.fetching = record.id
    let fault = ''
    try {
      const evaluation = aiEvaluationOf(await consultationEvalAPI.getEvaluation(record.id))
      if (!alive()) return
      if (evaluation) Object.assign(state, { selectedRecord: record, aiEvaluation: evaluation })
      else fault = '暂无AI评价数据'
    } catch (error) {
      if (!alive()) return
      console.error('获取AI评价失败:', refusalOf(error).status ?? '')
      fault = '获取AI评价失败，请重试'
    }
    state.fetching = ''
    if (!run.shown()) return
    if (fault) await platformAlert(fault)
    else state.aiEvalOpen = true
  }

  function openExpertEvaluation(record: ConsultationRecord) {
    state.selectedRecord = record
    state.expertEvalOpen = true
  }

  return { ...toRefs(state), openAiEvaluation, openExpertEvaluation }
}

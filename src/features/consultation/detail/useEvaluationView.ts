import { ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { consultationEvalAPI } from '@/api/consultationEval'
import { errorText, refusalOf } from '@/lib/reply'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'
import {
  aiEvaluationOf,
  hasExpertEvaluation,
  type ConsultationAiEvaluation,
  type ConsultationEvaluation,
} from '../model/evaluation'

type View = 'ai' | 'manual'
const ASKED: Record<string, View> = { ai: 'ai', manual: 'manual', expert: 'manual' }
const LOGS = { ai: 'Load AI evaluation failed:', manual: 'Load manual evaluation failed:' }

/** Which evaluation of the consultation is open; the address may ask for one. */
export function useEvaluationView(
  id: string,
  keepExpertEvaluation: (reply: ConsultationEvaluation) => void,
  expert: () => Parameters<typeof hasExpertEvaluation>[0],
) {
  const route = useRoute()
  const run = useRun()
  const open = ref<View | null>(null)
  const fetching = ref<View | null>(null)
  const aiEvaluation = ref<ConsultationAiEvaluation | null>(null)

  async function openConsultationEval(view: View) {
    const alive = run.begin()
    const held = view === 'ai' && aiEvaluation.value
    fetching.value = held ? null : view
    if (held) return void (open.value = view)
    let fault = ''
    try {
      const reply = await consultationEvalAPI.getEvaluation(id)
      if (!alive()) return
      if (view === 'ai') aiEvaluation.value = aiEvaluationOf(reply)
      else keepExpertEvaluation(reply)
    } catch (error) {
      if (!alive()) return
      console.error(LOGS[view], refusalOf(error).status ?? '')
      fault = errorText(error, '评价加载失败，请重试')
    }
    fetching.value = null
    const nothing = view === 'ai' ? !aiEvaluation.value : !hasExpertEvaluation(expert())
    if (nothing && fault) showToast(fault, 'error')
    else if (nothing && view === 'ai') showToast('暂无AI评价数据')
    else open.value = view
  }

  watch(
    () => (route.params.id === id ? ASKED[String(route.query.showEval)] : undefined),
    (view) => view && void openConsultationEval(view),
    { immediate: true },
  )

  return { open, fetching, aiEvaluation, openConsultationEval }
}

import { ref, shallowRef, watch } from 'vue'
import { useRoute } from 'vue-router'
import { consultationEvalAPI, type ConsultationEvaluation } from '@/api/consultationEval'
import { useEvaluationDialog } from '@/features/evaluation'
import { aiEvaluationOf, hasExpertEvaluation, type ConsultationAiEvaluation } from '../model/evaluation'

type View = 'ai' | 'manual'
const ASKED: Record<string, View> = { ai: 'ai', manual: 'manual', expert: 'manual' }

/** Which evaluation of the consultation is open; the address may ask for one. */
export function useEvaluationView(
  id: string,
  keepExpertEvaluation: (reply: ConsultationEvaluation) => void,
  expert: () => Parameters<typeof hasExpertEvaluation>[0],
) {
  const route = useRoute()
  const view = ref<View>('ai')
  const aiEvaluation = shallowRef<ConsultationAiEvaluation | null>(null)

  const dialog = useEvaluationDialog(async () => {
    if (view.value === 'ai') {
      aiEvaluation.value ??= aiEvaluationOf(await consultationEvalAPI.getEvaluation(id))
      return aiEvaluation.value
    }
    try {
      keepExpertEvaluation(await consultationEvalAPI.getEvaluation(id))
    } catch (reason) {
      if (!hasExpertEvaluation(expert())) throw reason
    }
    return view.value
  }, '暂无AI评价数据')

  function openConsultationEval(wanted: View) {
    view.value = wanted
    return dialog.show(id)
  }

  watch(
    () => (route.params.id === id ? ASKED[String(route.query.showEval)] : undefined),
    (wanted) => wanted && void openConsultationEval(wanted),
    { immediate: true },
  )

  return { dialog, view, aiEvaluation, openConsultationEval }
}

import { watch } from 'vue'
import { useRoute } from 'vue-router'

export type EvaluationView = 'ai' | 'manual'
const ASKED: Record<string, EvaluationView> = { ai: 'ai', manual: 'manual', expert: 'manual' }

/** Opens the evaluation that the address asks for (`?showEval=ai`), also when the page is open already. */
export function useAskedEvaluation(id: string, show: (view: EvaluationView) => unknown) {
  const route = useRoute()
  watch(
    () => (route.params.id === id ? ASKED[String(route.query.showEval)] : undefined),
    (wanted) => wanted && void show(wanted),
    { immediate: true },
  )
}

/*
 * Holds which evaluation of one consultation is on view and loads it for a dialog.
 * openConsultationEval must set the view before it shows the dialog, because the loader reads the
 * view to choose its branch. An AI evaluation is kept here, while the expert's part is handed to
 * the caller.
 */
import { ref, shallowRef } from 'vue'
import { consultationEvalAPI, type ConsultationEvaluation } from '@/api/consultationEval'
import { useAskedEvaluation, useEvaluationDialog, type EvaluationView } from '@/features/evaluation'
import { aiEvaluationOf, hasExpertEvaluation, type ConsultationAiEvaluation } from '../model/evaluation'

/** Which evaluation of the consultation is open; the address may ask for one. */
export function useEvaluationView(
  id: string,
  keepExpertEvaluation: (reply: ConsultationEvaluation) => void,
  expert: () => Parameters<typeof hasExpertEvaluation>[0],
) {
  const view = ref<EvaluationView>('ai')
  const aiEvaluation = shallowRef<ConsultationAiEvaluation | null>(null)

  const dialog = useEvaluationDialog(async () => {
    if (view.value === 'ai') {
      // Once found, the evaluation is not fetched again; a null result is asked for anew at the
      // next opening.
      aiEvaluation.value ??= aiEvaluationOf(await consultationEvalAPI.getEvaluation(id))
      return aiEvaluation.value
    }
    try {
      keepExpertEvaluation(await consultationEvalAPI.getEvaluation(id))
    } catch (reason) {
      // The failure only matters when the record in hand holds nothing from an expert either.
      if (!hasExpertEvaluation(expert())) throw reason
    }
    return view.value
  }, '暂无AI评价数据')

  function openConsultationEval(wanted: EvaluationView) {
    view.value = wanted
    return dialog.show(id)
  }

  useAskedEvaluation(id, openConsultationEval)

  return { dialog, view, aiEvaluation, openConsultationEval }
}

/*
 * Opens the AI or the expert evaluation of a history record in one dialog. openConsultationEval
 * sets the view first, then the loader finds the record by id, fetches the reply and merges the
 * expert's fields into that record.
 */
import { ref } from 'vue'
import { consultationEvalAPI } from '@/api/consultationEval'
import { useEvaluationDialog } from '@/features/evaluation'
import { aiEvaluationOf, expertFieldsOf, hasExpertEvaluation } from '../model/evaluation'
import type { ConsultationRecord } from '../model/record'

export type EvaluationView = 'ai' | 'manual'

/** The evaluation that a card of the history opens. What it brings of the expert's stays on the card. */
export function useHistoryEvaluation(records: () => ConsultationRecord[]) {
  const view = ref<EvaluationView>('ai')

  const dialog = useEvaluationDialog(
    async (id) => {
      const consultation = records().find((record) => record.id === id)
      // Read before the wait, since opening another card can change the view while the reply is on
      // its way.
      const wanted = view.value
      const reply = await consultationEvalAPI.getEvaluation(id).catch((reason: unknown) => {
        // the card holds what the expert said
        if (wanted === 'manual' && hasExpertEvaluation(consultation)) return null
        throw reason
      })
      if (consultation) Object.assign(consultation, expertFieldsOf(reply))
      const evaluation = aiEvaluationOf(reply)
      // The expert's side is tested after the merge, so a score or comment counts whether the list
      // or the reply brought it. After a failed fetch the reply is null and the record's own
      // fields decide.
      const found = wanted === 'ai' ? evaluation : hasExpertEvaluation(consultation)
      return found ? { evaluation, consultation } : null
    },
    () => (view.value === 'ai' ? '暂无AI评价数据' : '暂无人工评价'),
  )

  function openConsultationEval({ id }: ConsultationRecord, wanted: EvaluationView) {
    view.value = wanted
    return dialog.show(id)
  }

  return { dialog, view, openConsultationEval }
}

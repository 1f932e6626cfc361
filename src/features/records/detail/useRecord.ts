/*
 * Loads a record and its evaluations separately and joins them in `opinion`. While the record
 * waits for its score, the evaluation task is followed, and the callback given to that task
 * reloads both. `show` chooses the view and opens it, whether called by the page or through
 * useAskedEvaluation.
 */
import { computed, ref, watch } from 'vue'
import { medicalAPI } from '@/api/medical'
import { useAskedEvaluation, useEvaluationTask, type EvaluationView } from '@/features/evaluation'
import { limited } from '@/lib/limited'
import { refuseFailed } from '@/lib/reply'
import { useLoaded } from '@/ui/useLoaded'
import { manualOpinion } from '../model/record'

/** One record with what was said of it; the address may ask for an evaluation. */
export function useRecord(id: string) {
  const stored = useLoaded(async () => {
    const { record, message } = refuseFailed(await medicalAPI.getRecord(id))
    // An answer without a record is turned into an error here, carrying the server's message if
    // there is one.
    if (!record)
      throw Object.assign(new Error('No record'), { friendlyMessage: message || '加载病历详情失败' })
    return record
  })
  const evaluations = useLoaded(async () => refuseFailed(await medicalAPI.getEvaluationByRecordId(id)))

  const opinion = computed(() => manualOpinion(stored.value, evaluations.value))

  const task = useEvaluationTask('medical_record', id, async () => {
    // Both reload at the same time, but only the outcome for the record is handed to the task.
    const [arrived] = await Promise.all([stored.reload(), evaluations.reload()])
    return arrived
  })
  // A score that is there, even 0, ends the waiting whatever evaluation_status says.
  const awaitsScore = computed(() =>
    ['pending', 'in_progress'].includes(
      (stored.value?.ai_score == null && stored.value?.evaluation_status) || '',
    ),
  )
  watch(awaitsScore, (awaits) => awaits && void task.follow())

  const view = ref<EvaluationView>('ai')
  const open = ref(false)
  async function show(wanted: EvaluationView) {
    view.value = wanted
    open.value = true
    // The view is already open while this runs, and a failed fetch doesn't reject. The manual view
    // fetches again even if evaluations are loaded.
    if (!evaluations.value || wanted === 'manual') await limited(evaluations.fetch).catch(() => false)
  }
  useAskedEvaluation(id, show)

  return { stored, evaluations, opinion, task, view, open, show }
}

import { computed, ref, watch } from 'vue'
import { consultationAPI } from '@/api/consultation'
import { useEvaluationTask } from '@/features/evaluation'
import { granted } from '@/lib/reply'
import { useLoaded } from '@/ui/useLoaded'
import { expertFieldsOf, type ConsultationEvaluation } from '../model/evaluation'

/** A stored consultation, followed until its AI evaluation is there. */
export function useConsultationDetail(id: string) {
  const stored = useLoaded(() => consultationAPI.getDetail(id).then(granted))
  const expert = ref<ReturnType<typeof expertFieldsOf>>({})

  /** An expert evaluation that was fetched on its own stays, whichever of the two comes first. */
  const record = computed(() => stored.value && { ...stored.value, ...expert.value })
  const keepExpertEvaluation = (reply: ConsultationEvaluation) =>
    void Object.assign(expert.value, expertFieldsOf(reply))

  const task = useEvaluationTask('consultation', id, stored.reload)
  const awaitsScore = computed(
    () => ['ended', 'completed'].includes(stored.value?.status ?? '') && stored.value?.ai_score == null,
  )
  watch(awaitsScore, (awaits) => awaits && void task.follow())

  return { record, stored, task, keepExpertEvaluation }
}

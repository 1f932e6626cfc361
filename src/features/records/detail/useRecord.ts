import { computed, ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { medicalAPI } from '@/api/medical'
import { useEvaluationTask } from '@/features/evaluation'
import { limited } from '@/lib/limited'
import { refuseFailed } from '@/lib/reply'
import { useLoaded } from '@/ui/useLoaded'
import { manualOpinion } from '../model/record'

type View = 'ai' | 'manual'
const ASKED: Record<string, View> = { ai: 'ai', manual: 'manual', expert: 'manual' }

/** One record with what was said of it; the address may ask for an evaluation. */
export function useRecord(id: string) {
  const route = useRoute()
  const stored = useLoaded(async () => {
    const { record, message } = refuseFailed(await medicalAPI.getRecord(id))
    if (!record)
      throw Object.assign(new Error('No record'), { friendlyMessage: message || '加载病历详情失败' })
    return record
  })
  const evaluations = useLoaded(async () => refuseFailed(await medicalAPI.getEvaluationByRecordId(id)))

  const opinion = computed(() => manualOpinion(stored.value, evaluations.value))

  const task = useEvaluationTask('medical_record', id, async () => {
    const [arrived] = await Promise.all([stored.reload(), evaluations.reload()])
    return arrived
  })
  const awaitsScore = computed(() =>
    ['pending', 'in_progress'].includes(
      (stored.value?.ai_score == null && stored.value?.evaluation_status) || '',
    ),
  )
  watch(awaitsScore, (awaits) => awaits && void task.follow())

  const view = ref<View>('ai')
  const open = ref(false)
  async function show(wanted: View) {
    view.value = wanted
    open.value = true
    if (!evaluations.value || wanted === 'manual') await limited(evaluations.fetch).catch(() => false)
  }
  watch(
    () => (route.params.id === id ? ASKED[String(route.query.showEval)] : undefined),
    (wanted) => wanted && void show(wanted),
    { immediate: true },
  )

  return { stored, evaluations, opinion, task, view, open, show }
}

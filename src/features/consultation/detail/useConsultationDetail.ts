import { computed, ref } from 'vue'
import { consultationAPI, type ConsultationRecord } from '@/api/consultation'
import { useEvaluationTask } from '@/features/evaluation'
import { refusalOf } from '@/lib/reply'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'
import { expertFieldsOf, type ConsultationEvaluation } from '../model/evaluation'

/** A stored consultation, followed until its AI evaluation is there. */
export function useConsultationDetail(id: string) {
  const run = useRun()
  const loaded = ref<ConsultationRecord | null>(null)
  const expert = ref<ReturnType<typeof expertFieldsOf>>({})
  const loading = ref(true)
  const error = ref('')

  /** An expert evaluation that was fetched on its own stays, whichever of the two comes first. */
  const record = computed(() => loaded.value && { ...loaded.value, ...expert.value })
  const keepExpertEvaluation = (reply: ConsultationEvaluation) =>
    void Object.assign(expert.value, expertFieldsOf(reply))

  /** Whether the record is new. What is on screen stays when it isn't. */
  async function fetchRecord() {
    const alive = run.begin()
    let fault: string
    try {
      const { success, data, message } = await consultationAPI.getDetail(id)
      if (!alive()) return false
      if (success && data) {
        loaded.value = data
        return true
      }
      fault = message || '加载对话详情失败'
    } catch (reason) {
      if (!alive()) return false
      const { status = '', message } = refusalOf(reason)
      console.error('Load consultation detail error:', status)
      fault = message || '加载对话详情出错'
      if (!message && !loaded.value) showToast('加载失败，请检查网络连接', 'error')
    }
    if (!loaded.value) error.value = fault
    return false
  }

  const task = useEvaluationTask('consultation', id, fetchRecord)

  async function load() {
    loading.value = true
    error.value = id ? '' : '对话ID不存在'
    const arrived = id && (await fetchRecord())
    loading.value = false
    const { status = '', ai_score } = loaded.value ?? {}
    if (arrived && ['ended', 'completed'].includes(status) && ai_score == null) await task.follow()
  }

  void load()
  return { record, loading, error, task, load, keepExpertEvaluation }
}

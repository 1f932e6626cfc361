import { computed, ref } from 'vue'
import { consultationAPI, type ConsultationRecord } from '@/api/consultation'
import { evaluationTaskAPI, type EvaluationTask } from '@/api/evaluationTask'
import { refusalOf } from '@/lib/reply'
import { showToast } from '@/ui/toast'
import { usePolling } from '@/ui/usePolling'
import { useRun } from '@/ui/useRun'
import { expertFieldsOf, type ConsultationEvaluation } from '../model/evaluation'

/** A stored consultation, followed until its AI evaluation is there. */
export function useConsultationDetail(id: string) {
  const run = useRun()
  const loaded = ref<ConsultationRecord | null>(null)
  const expert = ref<ReturnType<typeof expertFieldsOf>>({})
  const loading = ref(true)
  const error = ref('')
  const taskStatus = ref<EvaluationTask['status']>()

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

  async function fetchTask(fault: string) {
    try {
      const { success, data } = await evaluationTaskAPI.getTaskByTarget('consultation', id)
      return success ? data : null
    } catch (reason) {
      console.error(fault, refusalOf(reason).status ?? '')
      return null
    }
  }

  const polling = usePolling(
    async (alive) => {
      const task = await fetchTask('Polling evaluation status error:')
      // the tile waits on until the score itself is there; a record that didn't arrive has its next turn
      if (!task || !alive() || (task.status === 'completed' && !(await fetchRecord()))) return false
      taskStatus.value = task.status
      if (task.status === 'completed') showToast('AI评价已完成', 'success')
      if (task.status === 'failed') showToast('AI评价失败', 'error')
      return task.status === 'completed' || task.status === 'failed'
    },
    2000,
    60,
  )

  async function load() {
    loading.value = true
    error.value = id ? '' : '对话ID不存在'
    const arrived = id && (await fetchRecord())
    loading.value = false
    const { status = '', ai_score } = loaded.value ?? {}
    if (!arrived || !['ended', 'completed'].includes(status) || ai_score != null) return
    const task = await fetchTask('Check evaluation task status failed:')
    if (!run.shown()) return
    taskStatus.value = task?.status
    if (task?.status === 'pending' || task?.status === 'evaluating') polling.start(0)
    // done between the two calls
    else if (task?.status === 'completed') await fetchRecord()
  }

  void load()
  return { record, loading, error, taskStatus, load, keepExpertEvaluation }
}

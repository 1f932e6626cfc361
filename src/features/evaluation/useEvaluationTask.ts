import { reactive, ref } from 'vue'
import { evaluationTaskAPI, type EvaluationKind, type EvaluationTask } from '@/api/evaluationTask'
import { limited } from '@/lib/limited'
import { showToast } from '@/ui/toast'
import { usePolling } from '@/ui/usePolling'
import { useRun } from '@/ui/useRun'

const running = (status?: EvaluationTask['status']) => status === 'pending' || status === 'evaluating'

/** Follows the AI's work every 2 s, at most 60 times. `arrived` fetches the score; false means: look again. */
export function useEvaluationTask(kind: EvaluationKind, id: string, arrived: () => Promise<boolean>) {
  const run = useRun()
  const status = ref<EvaluationTask['status']>()

  async function look() {
    const { success, data } = await limited(() => evaluationTaskAPI.getTaskByTarget(kind, id))
    return success ? data?.status : undefined
  }

  const polling = usePolling(
    async (alive) => {
      const now = await look()
      // the page waits on until the score itself is there
      if (!now || !alive() || (now === 'completed' && !(await arrived()))) return false
      status.value = now
      if (!running(now) && run.shown())
        if (now === 'completed') showToast('AI评价已完成', 'success')
        else showToast('AI评价失败', 'error')
      return !running(now)
    },
    2000,
    60,
  )

  /** For a page that found no score: looks whether one is being made. */
  async function follow() {
    const alive = run.begin()
    const now = await look().catch(() => undefined)
    if (!alive()) return
    status.value = now
    if (running(now)) polling.start(0)
    // done since the page was loaded
    else if (now === 'completed') await arrived()
  }

  return reactive({ status, follow })
}

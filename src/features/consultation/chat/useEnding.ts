import { ref } from 'vue'
import { type RouteLocationRaw } from 'vue-router'
import { consultationAPI } from '@/api/consultation'
import { limited } from '@/lib/limited'
import { namesDisease } from '@/lib/diagnosis'
import { refusalOf } from '@/lib/reply'
import { store } from '@/store'
import { platformConfirm } from '@/ui/platformDialog'
import { go } from '@/ui/smartBack'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'
import { useSubmitLock } from '@/ui/useSubmitLock'
import { secondsSince } from './elapsed'
import { forgetDraft } from './useDraft'
import { RECORDS } from './useOpenConsultation'

export interface Verdict {
  correct: boolean
  diagnosis: string
  reference: string
}

interface Ending {
  openedAt: number
  look: () => Promise<unknown>
  /** Also a name that only resembles the right one counts. */
  lenient: boolean
}

/** Closes the running consultation; a hidden disease has to be named first. */
export function useEnding({ openedAt, look, lenient }: Ending) {
  const run = useRun()
  const lock = useSubmitLock()

  const asking = ref(false)
  const verdict = ref<Verdict | null>(null)
  /** Whole seconds. */
  const duration = ref(0)

  /** Back must not lead into a conversation that is closed. */
  const leaveFor = (target: RouteLocationRaw) => void go(target, { replace: true })

  /** The reply once the backend has closed the consultation; null after saying why it hasn't. */
  async function close(diagnosis: string | null, action: string) {
    const { consultationId } = store
    if (!consultationId) return null
    const alive = run.begin()
    try {
      const reply = await limited(() => consultationAPI.end(consultationId, diagnosis))
      if (reply.success) forgetDraft(consultationId)
      if (!alive()) return null
      if (reply.success) return reply
      showToast(reply.message || `${action}失败`, 'error')
    } catch (error) {
      if (!alive()) return null
      if (!refusalOf(error).handled) showToast(`${action}失败，请稍后重试`, 'error')
      // it may have ended all the same
      await look()
    }
    return null
  }

  const end = () =>
    lock.run('end', async () => {
      if (!(await platformConfirm('确定要结束当前对话吗？'))) return
      duration.value = secondsSince(openedAt)
      if (store.diseaseMode === 'blind') {
        verdict.value = null
        asking.value = true
      } else if (await close(null, '结束对话')) {
        showToast('对话已结束', 'success')
        returnToRecords()
      }
    })

  const submitDiagnosis = (typed: string) =>
    lock.run('end', async () => {
      const diagnosis = typed.trim()
      if (!diagnosis) return showToast('请输入您的诊断', 'warning')
      const reply = await close(diagnosis, '提交诊断')
      if (!reply) return
      const reference = store.selectedSymptom?.name ?? ''
      const correct = Boolean(reply.diagnosis_correct) || (lenient && namesDisease(diagnosis, reference))
      verdict.value = { correct, diagnosis, reference }
    })

  function returnToRecords() {
    asking.value = false
    store.clearChatHistory()
    leaveFor(RECORDS)
  }

  function writeMedicalCase() {
    asking.value = false
    leaveFor({ name: 'MedicalCase', query: { tab: 'write', cid: store.consultationId } })
  }

  /** Once there is a verdict, the conversation behind the dialog is over. */
  function closeDialog() {
    if (verdict.value) returnToRecords()
    else asking.value = false
  }

  return {
    asking,
    verdict,
    duration,
    ending: () => lock.busy('end'),
    end,
    submitDiagnosis,
    closeDialog,
    returnToRecords,
    writeMedicalCase,
  }
}

import { until } from '@vueuse/core'
import { ref } from 'vue'
import { assessmentAPI, type AssessmentRecord, type JoinReply } from '@/api/assessment'
import { limited } from '@/lib/limited'
import { useRun } from '@/ui/useRun'
import { ensureExamDeviceId, setExamSession } from './examSession'
import { insist } from './insist'
import { isTaken, takenReply } from './taken'

interface AdmissionOptions {
  assessmentId: string
  /** The attempt has ended here: nobody has to be let in any more. */
  over: () => boolean
  /** The device goes on with an attempt that was under way. */
  onRejoined: (record: AssessmentRecord) => unknown
  onTaken: (text: string) => unknown
}

const LONGEST_WAIT = 12_000

/**
 * Lets this device into the attempt. What is sent before the server has answered would count as another device's.
 */
export function useAdmission({ assessmentId, over, onRejoined, onTaken }: AdmissionOptions) {
  const page = useRun()
  const alive = page.begin()
  const admitted = ref(false)
  let rejoining = false

  async function join(): Promise<JoinReply> {
    await ensureExamDeviceId()
    return limited(() => assessmentAPI.join(assessmentId)).catch(takenReply)
  }

  function admit({ id, exam_session_token: token }: AssessmentRecord) {
    if (token) setExamSession({ assessmentId, recordId: id, token, startedAt: Date.now() })
    admitted.value = true
  }

  /** Says that this device goes on, until the server has answered; `taken` is said when another one does. */
  async function rejoin(taken: string) {
    if (rejoining) return
    rejoining = true
    await insist(page, async () => {
      const reply = await join().catch(() => null)
      if (!alive() || over()) return true
      if (!reply) return false
      rejoining = false
      if (isTaken(reply)) await onTaken(taken)
      else if (reply.success && reply.record?.exam_session_token) {
        admit(reply.record)
        await onRejoined(reply.record)
      } else admitted.value = true
      return true
    })
  }

  return {
    join,
    admit,
    rejoin,
    admitted: () => admitted.value,
    /** Waits a while for the server's answer; false without one. */
    ready: () => until(admitted).toBe(true, { timeout: LONGEST_WAIT }),
  }
}

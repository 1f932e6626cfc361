/*
 * Hands in an attempt, either when the person asks or, once the window has closed, by trying again
 * and again. Both ways save the answers first and then call send under the lock key 'submit';
 * submit stops when answers are missing, while collect goes on without them. When the submitting
 * call throws, the server's record decides whether it arrived after all.
 */
import { computed, reactive, ref, watch } from 'vue'
import {
  assessmentAPI,
  type Assessment,
  type AssessmentRecord,
  type AssessmentRemark,
} from '@/api/assessment'
import { limited } from '@/lib/limited'
import { errorText } from '@/lib/reply'
import { platformAlert } from '@/ui/platformDialog'
import { useRun } from '@/ui/useRun'
import { useSubmitLock } from '@/ui/useSubmitLock'
import { confirmReminder, submitBlockReason } from './clock'
import { insist } from './insist'
import { isTaken, takenReply } from './taken'

interface SubmissionOptions {
  assessmentId: string
  assessment: () => Assessment | null
  record: () => AssessmentRecord | null
  now: () => number
  confirming: () => boolean
  /** Whether the server knows that this device has the attempt. */
  ready: () => Promise<boolean>
  /** Brings the answers to the server; true when it has them all. */
  save: () => Promise<boolean>
  onSubmitted: () => unknown
  onTaken: () => unknown
}

const HANDED_IN = ['submitted', 'grading', 'graded']

/** The way from the last answer to the graders. */
export function useSubmission({
  assessmentId,
  assessment,
  record,
  now,
  confirming,
  ready,
  save,
  onSubmitted,
  onTaken,
}: SubmissionOptions) {
  const page = useRun()
  const alive = page.begin()
  const lock = useSubmitLock()
  const remark = reactive<AssessmentRemark>({ text: '', images: [] })

  const blocked = computed(() => submitBlockReason(assessment(), record(), now()))
  const confirmedSince = ref(0)
  // Runs in sync so that confirmedSince holds the new opening time before reminder is read; a
  // later flush could let it be computed with the time of the opening before, or with 0.
  watch(confirming, (shown) => shown && (confirmedSince.value = Date.now()), { flush: 'sync' })
  const reminder = computed(() =>
    confirming() ? confirmReminder(assessment(), now(), confirmedSince.value) : '',
  )

  /** A submission whose answer was lost may have arrived all the same. */
  async function hasArrived() {
    try {
      const { user_record } = await limited(() => assessmentAPI.get(assessmentId))
      return HANDED_IN.includes(user_record?.status ?? '')
    } catch {
      // A check that fails proves nothing, so it counts as not arrived and the caller reports its
      // own failure.
      return false
    }
  }

  /** Empty when the attempt is over, else what went wrong. */
  async function send(given?: AssessmentRemark) {
    if (!(await ready())) return '网络较慢，请求超时，请稍后重试'
    try {
      const reply = await limited(() => assessmentAPI.submit(assessmentId, given)).catch(takenReply)
      // An attempt taken by another device ends here as well: the empty string means no alert, and
      // collect stops trying.
      if (isTaken(reply)) await onTaken()
      else if (reply.success) await onSubmitted()
      else return reply.error || '提交失败'
    } catch (error) {
      if (!(await hasArrived())) return errorText(error, '提交失败')
      await onSubmitted()
    }
    return ''
  }

  const submit = (given?: AssessmentRemark) =>
    lock.run('submit', async () => {
      // An attempt that was handed in already needn't be saved again. If the call in send then
      // throws, hasArrived is asked once more and leads to onSubmitted.
      const saved = (await save()) || (await hasArrived())
      if (!alive()) return
      const failure = saved ? await send(given) : '还有答案没有保存到服务器，请检查网络后再次交卷'
      if (failure && alive()) await platformAlert(failure)
    })

  function remarkGiven() {
    const text = remark.text.trim()
    const images = remark.images.map((image) => ({ ...image }))
    // Blank text without images gives undefined, so no empty remark is sent.
    return text || images.length ? { text, images } : undefined
  }

  let collecting = false
  /** The window has closed: everything is handed in as it stands, until the server has taken it. */
  function collect() {
    // The flag is never set back, so later calls start no second round of tries.
    if (collecting) return
    collecting = true
    // The same failure may come back with each try; every text is shown once.
    const told = new Set<string>()
    void insist(page, () =>
      lock.run('submit', async () => {
        // The result is ignored on purpose: missing answers don't hold up the handing in.
        await save()
        if (!alive()) return true
        const failure = await send(remarkGiven())
        if (failure && alive() && !told.has(failure)) {
          told.add(failure)
          // Not awaited, unlike in submit, so an alert left open doesn't keep the next try
          // waiting.
          void platformAlert(failure)
        }
        return !failure
      }),
    )
  }

  return reactive({
    remark,
    blocked,
    reminder,
    submit,
    submitWithRemark: () => submit(remarkGiven()),
    collect,
    hasArrived,
    busy: () => lock.busy('submit'),
  })
}

export type Submission = ReturnType<typeof useSubmission>

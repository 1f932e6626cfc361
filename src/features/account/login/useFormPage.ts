import { reactive, ref } from 'vue'
import type { FormReply } from '@/api/user'
import { limited } from '@/lib/limited'
import { errorText } from '@/lib/reply'
import { useReloadHold } from '@/ui/useReloadHold'
import { useRun } from '@/ui/useRun'
import type { Captcha } from '../useCaptcha'

export type StatusKind = 'success' | 'pending' | 'rejected' | 'error'

/** A message isn't held back longer by a captcha that doesn't come. */
const LONGEST_WAIT = 5000

interface Submission<Reply extends FormReply> {
  refused: string
  captcha: Captcha
  send: () => Promise<Reply>
  accepted: (reply: Reply) => unknown
  kindOf?: (reply: Reply) => StatusKind
}

/** What the three forms of the login page share: one status message, and one request at a time. */
export function useFormPage() {
  const run = useRun()
  const busy = ref(false)
  const status = reactive({ kind: 'error' as StatusKind, text: '' })
  useReloadHold(busy)

  function say(kind: StatusKind, text: string) {
    Object.assign(status, { kind, text })
  }
  const hush = () => say('error', '')

  async function submit<Reply extends FormReply>(form: Submission<Reply>) {
    if (busy.value) return
    const alive = run.begin()
    /** Each attempt takes a fresh captcha, in place before the message is read. */
    const decline = async (kind: StatusKind, text: string) => {
      await Promise.race([form.captcha.refresh(), run.wait(LONGEST_WAIT)])
      if (alive()) say(kind, text)
    }
    busy.value = true
    hush()
    try {
      const reply = await limited(form.send)
      if (!alive()) return
      if (reply.success) await form.accepted(reply)
      else await decline(form.kindOf?.(reply) ?? 'error', reply.message || form.refused)
    } catch (error) {
      if (alive()) await decline('error', errorText(error, '网络错误，请稍后重试'))
    } finally {
      busy.value = false
    }
  }

  return { run, busy, status, say, hush, submit }
}

export type FormPage = ReturnType<typeof useFormPage>

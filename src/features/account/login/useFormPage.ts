import { reactive, ref } from 'vue'
import type { FormReply } from '@/api/user'
import { limited } from '@/lib/limited'
import { errorText } from '@/lib/reply'
import { useReloadHold } from '@/ui/useReloadHold'
import { useRun } from '@/ui/useRun'
import type { Captcha } from '../useCaptcha'

export type StatusKind = 'success' | 'pending' | 'rejected' | 'error'

/** What the button of each form does. */
export type FormAction = '登录' | '注册' | '重置'

/** A message isn't held back longer by a captcha that doesn't come. */
const LONGEST_WAIT = 5000

interface Submission<Reply extends FormReply> {
  action: FormAction
  refused: string
  captcha: Captcha
  send: () => Promise<Reply>
  accepted: (reply: Reply) => unknown
  kindOf?: (reply: Reply) => StatusKind
}

/** What the three forms of the login page share: one status message, and one request at a time. */
export function useFormPage() {
  const run = useRun()
  /** The form that is being sent. */
  const busy = ref<FormAction | ''>('')
  const status = reactive({ kind: 'error' as StatusKind, text: '', quiet: false })
  useReloadHold(busy)

  /** A quiet message doesn't scroll into view. */
  function say(kind: StatusKind, text: string, { quiet = false } = {}) {
    Object.assign(status, { kind, text, quiet })
  }
  const hush = () => say('error', '')

  async function hold<T>(action: FormAction, work: () => Promise<T>) {
    busy.value = action
    try {
      return await work()
    } finally {
      busy.value = ''
    }
  }

  /** The next attempt takes a fresh captcha, in place before the message is read. */
  const refreshed = (captcha: Captcha) => Promise.race([captcha.refresh(), run.wait(LONGEST_WAIT)])

  async function submit<Reply extends FormReply>(form: Submission<Reply>) {
    if (busy.value) return
    const alive = run.begin()
    const decline = async (kind: StatusKind, text: string) => {
      await refreshed(form.captcha)
      if (alive()) say(kind, text)
    }
    hush()
    await hold(form.action, async () => {
      try {
        const reply = await limited(form.send)
        if (!alive()) return
        if (reply.success) await form.accepted(reply)
        else await decline(form.kindOf?.(reply) ?? 'error', reply.message || form.refused)
      } catch (error) {
        if (alive()) await decline('error', errorText(error, '网络错误，请稍后重试'))
      }
    })
  }

  return { run, busy, status, say, hush, hold, refreshed, submit }
}

export type FormPage = ReturnType<typeof useFormPage>

import { computed, reactive, ref } from 'vue'
import type { FormReply } from '@/api/user'
import { limited } from '@/lib/limited'
import { errorText } from '@/lib/reply'
import { session } from '@/lib/storage'
import { useCountdown } from '@/ui/useCountdown'
import { useRun } from '@/ui/useRun'

const RESEND_SECONDS = 60

interface SmsSender {
  /** Each purpose has a countdown of its own. */
  purpose: string
  /** The number to text, or nothing when it isn't one. */
  phone: () => string | null
  send: (phone: string) => Promise<FormReply>
  onSent: () => void
  onRefused: (reason: string) => void
}

/** Sends verification codes, one a minute. The minute also passes while the page is gone. */
export function useSmsSender({ purpose, phone, send, onSent, onRefused }: SmsSender) {
  const run = useRun()
  const { left, start } = useCountdown()
  const sending = ref(false)
  const label = computed(() => (sending.value ? '发送中...' : left.value ? `${left.value}s` : '获取验证码'))

  const KEY = `smsResendAt:${purpose}`
  start(Math.min((Number(session.get(KEY)) - Date.now()) / 1000, RESEND_SECONDS))

  async function request() {
    if (sending.value || left.value) return
    const number = phone()
    if (!number) return
    const alive = run.begin()
    sending.value = true
    try {
      const { success, message } = await limited(() => send(number))
      if (success) session.set(KEY, String(Date.now() + RESEND_SECONDS * 1000))
      if (!alive()) return
      if (!success) return onRefused(message || '发送失败')
      start(RESEND_SECONDS)
      onSent()
    } catch (error) {
      if (alive()) onRefused(errorText(error, '发送失败，请稍后重试'))
    } finally {
      sending.value = false
    }
  }

  return reactive({ sending, left, label, request })
}

export type SmsSending = ReturnType<typeof useSmsSender>

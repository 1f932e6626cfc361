import { computed, reactive, ref } from 'vue'
import type { FormReply } from '@/api/user'
import { errorText, refusalOf } from '@/lib/reply'
import { useCountdown } from '@/ui/useCountdown'
import { useRun } from '@/ui/useRun'
import { inTime } from './inTime'

const RESEND_SECONDS = 60

interface SmsSender {
  /** The number to text, or nothing when it isn't one. */
  phone: () => string | null
  send: (phone: string) => Promise<FormReply>
  onSent: () => void
  onRefused: (reason: string) => void
  /** Begins the log line of a failed call. */
  failure?: string
}

/** Sends verification codes, one a minute. */
export function useSmsSender({ phone, send, onSent, onRefused, failure = '发送验证码失败:' }: SmsSender) {
  const run = useRun()
  const { left, start } = useCountdown()
  const sending = ref(false)
  const label = computed(() => (sending.value ? '发送中...' : left.value ? `${left.value}s` : '获取验证码'))

  async function request() {
    if (sending.value || left.value) return
    const number = phone()
    if (!number) return
    const alive = run.begin()
    sending.value = true
    try {
      const { success, message } = await inTime(send(number))
      if (!alive()) return
      if (success) {
        start(RESEND_SECONDS)
        onSent()
      } else onRefused(message || '发送失败')
    } catch (error) {
      const { status, message } = refusalOf(error)
      console.warn(failure, status ?? '', message ?? '')
      if (alive()) onRefused(errorText(error, '发送失败，请稍后重试'))
    } finally {
      sending.value = false
    }
  }

  return reactive({ sending, left, label, request })
}

export type SmsSending = ReturnType<typeof useSmsSender>

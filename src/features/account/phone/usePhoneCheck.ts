/*
 * Offers two ways to prove a phone number and keeps one shared error, code and countdown for both.
 * Each action goes through attempt, which clears the error, takes the lock and turns a thrown
 * failure into text. Both ways end in prove, which asks the caller's verify and reports success
 * through onVerified.
 */
import { reactive, ref } from 'vue'
import type { PhoneCodeReply, PhoneProof, PhoneProofReply } from '@/api/user'
import { limited } from '@/lib/limited'
import { errorText } from '@/lib/reply'
import { jverifyService } from '@/native/jverify'
import { useCountdown } from '@/ui/useCountdown'
import { useRun } from '@/ui/useRun'
import { useSubmitLock } from '@/ui/useSubmitLock'

interface PhoneCheck<Reply extends PhoneProofReply> {
  verify: (proof: PhoneProof) => Promise<Reply>
  sendCode: () => Promise<PhoneCodeReply>
  onVerified: (reply: Reply) => void
  /** Whether a texted code may prove the number too. */
  smsAllowed?: boolean
}

const RESEND_SECONDS = 60

/** Proves that the phone in hand carries the bound number: by the operator's one-key check or by a texted code. */
export function usePhoneCheck<Reply extends PhoneProofReply>({
  verify,
  sendCode,
  onVerified,
  smsAllowed = true,
}: PhoneCheck<Reply>) {
  const lock = useSubmitLock()
  // One run is begun for the whole life of the check, so alive tells whether its user is still
  // there after any wait.
  const alive = useRun().begin()
  const countdown = useCountdown()
  /** Null until it is known. */
  const oneKey = ref<boolean | null>(null)
  const way = ref<'native' | 'sms'>('sms')
  const code = ref('')
  const error = ref('')

  // While oneKey is still null the way is "sms" if texts are allowed. Without texts it is "native"
  // even when one-key is unavailable, as no other way is left.
  function restart() {
    error.value = ''
    way.value = oneKey.value || !smsAllowed ? 'native' : 'sms'
  }

  // The answer may come late; restart then picks the way anew and clears any error.
  void jverifyService.isAvailable().then((available) => {
    oneKey.value = available
    restart()
  })

  /** One attempt; whatever goes wrong is told in `error`. */
  const attempt = (key: string, failed: string, step: () => Promise<unknown>) =>
    lock.run(key, async () => {
      error.value = ''
      try {
        await step()
      } catch (reason) {
        if (alive()) error.value = errorText(reason, failed)
      }
    })

  // A refusal is written to error here, while a thrown failure passes on to attempt. The countdown
  // stops only on success.
  async function prove(proof: PhoneProof, failed: string) {
    const reply = await limited(() => verify(proof))
    if (!alive()) return
    if (!reply.success) return void (error.value = reply.error || failed)
    countdown.stop()
    onVerified(reply)
  }

  const byOneKey = () =>
    attempt('oneKey', '本机号码认证失败', async () => {
      try {
        if (await jverifyService.checkEnable()) {
          const { token } = await jverifyService.getToken()
          // Getting the token can take a while, so the run is checked again before the token is
          // spent.
          if (alive()) await prove({ method: 'jverification', token }, '本机号码认证失败')
        } else error.value = '本机号码认证需开启蜂窝数据（请关闭 WiFi 后重试）'
      } finally {
        // Runs after success, refusal and failure alike, so the operator's screen isn't left open.
        void jverifyService.dismissLoginAuth()
      }
    })

  const bySms = () =>
    attempt('sms', '认证失败，请重试', () =>
      prove({ method: 'sms', code: code.value.trim() }, '认证失败，请重试'),
    )

  const requestCode = () =>
    countdown.left.value
      ? undefined
      : attempt('code', '验证码发送失败', async () => {
          const { success, error: refusal, wait_seconds = 0 } = await limited(sendCode)
          if (!alive()) return
          if (!success) error.value = refusal || '验证码发送失败'
          // A refusal may name its own wait: wait_seconds of 25 blocks the next request for 25
          // seconds, and none given means no wait.
          countdown.start(success ? RESEND_SECONDS : wait_seconds)
        })

  return reactive({
    oneKey,
    smsAllowed,
    way,
    code,
    error,
    left: countdown.left,
    busy: lock.busy,
    byOneKey,
    bySms,
    requestCode,
    restart,
  })
}

export type PhoneChecking = ReturnType<typeof usePhoneCheck>

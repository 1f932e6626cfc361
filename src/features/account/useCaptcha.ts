import { reactive } from 'vue'
import { captchaAPI } from '@/api/captcha'
import { refusalOf } from '@/lib/reply'
import { inTime } from './inTime'

/** A picture captcha with what was typed for it; `failure` begins the log line when none arrives. */
export function useCaptcha(failure: string) {
  const captcha = reactive({ id: '', image: '', code: '', loading: false, refresh })
  let fetching: Promise<boolean> | undefined

  async function fetchNext() {
    captcha.loading = true
    let arrived = false
    try {
      const { success, data } = await inTime(captchaAPI.generate(), 15)
      arrived = success
      if (success) Object.assign(captcha, { id: data.captcha_id, image: data.image, code: '' })
    } catch (error) {
      const { status, message } = refusalOf(error)
      console.warn(failure, status ?? '', message ?? '')
    }
    captcha.loading = false
    fetching = undefined
    return arrived
  }

  /** Resolves to whether the next captcha has come. */
  function refresh() {
    return (fetching ??= fetchNext())
  }

  return captcha
}

export type Captcha = ReturnType<typeof useCaptcha>

import { reactive } from 'vue'
import { captchaAPI } from '@/api/captcha'
import { refusalOf } from '@/lib/reply'

/** A picture captcha with what was typed for it; `failure` begins the log line when none arrives. */
export function useCaptcha(failure: string) {
  const captcha = reactive({ id: '', image: '', code: '', loading: false, refresh })
  let fetching: Promise<void> | undefined

  async function fetchNext() {
    captcha.loading = true
    try {
      const { success, data } = await captchaAPI.generate()
      if (success) Object.assign(captcha, { id: data.captcha_id, image: data.image, code: '' })
    } catch (error) {
      const { status, message } = refusalOf(error)
      console.warn(failure, status ?? '', message ?? '')
    }
    captcha.loading = false
    fetching = undefined
  }

  /** Resolves when the next captcha is there, or didn't come. */
  function refresh() {
    return (fetching ??= fetchNext())
  }

  return captcha
}

export type Captcha = ReturnType<typeof useCaptcha>

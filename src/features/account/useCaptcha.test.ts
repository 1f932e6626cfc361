import { expect, it, vi } from 'vitest'
import { captchaAPI } from '@/api/captcha'
import { useCaptcha } from './useCaptcha'

it('asks again after an answer that never came', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockReturnValue()
  const generate = vi.spyOn(captchaAPI, 'generate').mockReturnValue(new Promise(() => {}))
  const captcha = useCaptcha('')
  const first = captcha.refresh()
  void captcha.refresh()
  expect(generate).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(await first).toBe(false)

  generate.mockResolvedValue({ success: true, data: { captcha_id: 'c1', image: 'data:,' } })
  expect(await captcha.refresh()).toBe(true)
  expect(captcha).toMatchObject({ id: 'c1', loading: false })
  vi.useRealTimers()
})

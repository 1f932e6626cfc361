/*
 * Follows one captcha through a request that hangs, a second tap, the time limit and a fresh
 * picture, on fake timers.
 */
import { expect, it, vi } from 'vitest'
import { captchaAPI } from '@/api/captcha'
import { inSetup } from '@/ui/testing'
import { useCaptcha } from './useCaptcha'

it('asks again after an answer that never came, and forgets what was typed for the picture before', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockReturnValue()
  const generate = vi.spyOn(captchaAPI, 'generate').mockReturnValue(new Promise(() => {}))
  const { result: captcha } = inSetup(useCaptcha)
  const first = captcha.refresh()
  // The second call joins the one under way, so the server is asked once.
  void captcha.refresh()
  expect(generate).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await first).toBe(false)
  expect(captcha).toMatchObject({ image: '', error: expect.stringContaining('超时') })

  // Typed before the new picture arrives, so the empty code below shows that its arrival cleared
  // it.
  captcha.code = 'ab3d'
  generate.mockResolvedValue({ success: true, data: { captcha_id: 'c1', image: 'data:,' } })
  expect(await captcha.refresh()).toBe(true)
  expect(captcha).toMatchObject({ id: 'c1', code: '', loading: false })
  vi.useRealTimers()
})

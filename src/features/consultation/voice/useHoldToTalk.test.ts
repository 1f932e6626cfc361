/*
 * Drives the hold-to-talk recorder with a fake microphone and fake timers, through a recording
 * that outlasts its limit and a permission denied late.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { fakeMicrophone } from '@/lib/fakeMicrophone'
import { inSetup } from '@/ui/testing'
import { showToast } from '@/ui/toast'
import { useHoldToTalk } from './useHoldToTalk'

vi.mock('@/ui/toast', () => ({ showToast: vi.fn() }))

let phone: ReturnType<typeof fakeMicrophone>
beforeEach(() => {
  vi.useFakeTimers()
  phone = fakeMicrophone()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.clearAllMocks()
})

it('hands over what was said within a minute, once', async () => {
  const onClip = vi.fn()
  const { result: microphone } = inSetup(() => useHoldToTalk(onClip))
  await microphone.press()
  await vi.advanceTimersByTimeAsync(59_000)
  // A second press while recording must neither restart the clip nor open the microphone again.
  await microphone.press()
  expect([microphone.recording, onClip.mock.calls.length]).toEqual([true, 0])
  // 59 and 11 seconds pass the limit of 60, so the clip has already gone out and the release below
  // must not send another.
  await vi.advanceTimersByTimeAsync(11_000)
  await microphone.release()
  expect(microphone.recording).toBe(false)
  expect(onClip).toHaveBeenCalledOnce()
  expect(phone.getUserMedia).toHaveBeenCalledOnce()
})

it('says why there is no microphone, also when that turns out after the release', async () => {
  let refuse = () => {}
  phone.getUserMedia.mockReturnValueOnce(
    new Promise((_, reject) => (refuse = () => reject(new DOMException('', 'NotAllowedError')))),
  )
  const { result: microphone } = inSetup(() => useHoldToTalk(vi.fn()))
  const pressed = microphone.press()
  await microphone.release()
  // The permission is still pending, so the release finds no recording and says nothing.
  expect(showToast).not.toHaveBeenCalled()
  refuse()
  await pressed
  expect(vi.mocked(showToast).mock.calls).toEqual([['麦克风权限被拒绝，请在浏览器设置中允许', 'error']])
})

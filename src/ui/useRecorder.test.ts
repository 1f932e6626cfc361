/*
 * Runs `useRecorder` against a fake microphone and fake timers, both set up anew for each test.
 * The tests end a recording in different ways, by `stop`, by leaving the page or before the
 * permission has come, and check that the track is stopped exactly once.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { fakeMicrophone } from '@/lib/fakeMicrophone'
import { inSetup } from './testing'
import { useRecorder } from './useRecorder'

let phone: ReturnType<typeof fakeMicrophone>
beforeEach(() => {
  vi.useFakeTimers()
  phone = fakeMicrophone()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const setUp = () => inSetup(() => useRecorder({ types: ['audio/webm', 'audio/mp4'] }))

it('gives the clip and closes the microphone', async () => {
  const { result: recorder } = setUp()
  expect(await recorder.start()).toBe(true)
  // The ticker runs every 200 ms, so its last tick is at 2000 ms and shows 2 seconds, while the
  // clip's length is taken from the clock at `stop` and is 2100.
  vi.advanceTimersByTime(2100)
  expect(recorder).toMatchObject({ state: 'recording', seconds: 2 })
  expect(phone.track.stop).not.toHaveBeenCalled()
  const clip = await recorder.stop()
  expect([clip?.ms, clip?.audio.type, clip?.audio.size]).toEqual([2100, 'audio/mp4', 5])
  expect(phone.track.stop).toHaveBeenCalledOnce()
  expect(await recorder.stop()).toBeNull()
})

it.each(['released', 'left'])('opens nothing when it was %s before the permission came', async (how) => {
  let allow = () => {}
  const stream = { getTracks: () => [phone.track] }
  // Hands the resolver to `allow`, so the permission comes only when the test says so.
  phone.getUserMedia.mockReturnValueOnce(new Promise((resolve) => (allow = () => resolve(stream))))
  const { result: recorder, leave } = setUp()
  const started = recorder.start()
  if (how === 'left') leave()
  else expect(await recorder.stop()).toBeNull()
  allow()
  // The run was aborted while opening, so the stream that arrives late has to be closed instead of
  // recorded.
  expect(await started).toBe(false)
  expect(phone.track.stop).toHaveBeenCalledOnce()
  expect(recorder.state).toBe('idle')
})

it('drops a running clip with its page, and can begin again after a refusal', async () => {
  const { result: recorder, leave } = setUp()
  phone.getUserMedia.mockRejectedValueOnce(new DOMException('', 'NotAllowedError'))
  await expect(recorder.start()).rejects.toMatchObject({ name: 'NotAllowedError' })
  // Works only because the refusal put the state back to `idle`; in any other state `start` gives
  // false.
  expect(await recorder.start()).toBe(true)
  leave()
  expect(phone.track.stop).toHaveBeenCalledOnce()
})

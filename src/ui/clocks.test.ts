/*
 * Checks the helpers that live by timers: the countdown, the polling, the runs that a newer one
 * makes void, and the modal that closes by itself. `inSetup` gives a helper a component to live
 * in, and `leave` ends it, which must silence whatever is still waiting. The fake clock can be
 * moved with its timers or without them.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import SystemModal from './SystemModal.vue'
import { inSetup } from './testing'
import { useCountdown } from './useCountdown'
import { usePolling } from './usePolling'
import { useRun } from './useRun'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('counts down to its deadline, also over a sleep of the phone', async () => {
  const ended = vi.fn()
  const { result, leave } = inSetup(() => useCountdown(ended))
  result.start(60)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(result.left.value).toBe(50)
  // asleep, timers stand still while the clock goes on
  vi.setSystemTime(Date.now() + 45_000)
  // 60 seconds less 10, 45 asleep and 1 more leave 4. Counting ticks would give 49, so the time
  // left must come from the clock.
  await vi.advanceTimersByTimeAsync(1000)
  expect(result.left.value).toBe(4)
  await vi.advanceTimersByTimeAsync(4000)
  expect([result.left.value, ended.mock.calls.length]).toEqual([0, 1])
  // A countdown that was left must not report its end, so the count of calls stays at the 1 from
  // before.
  result.start(5)
  leave()
  await vi.advanceTimersByTimeAsync(9000)
  expect(ended).toHaveBeenCalledOnce()
})

it('polls until the task answers true, over failures, at most so many times', async () => {
  const task = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(false)
  const { result } = inSetup(() => usePolling(task, 1000, 4))
  result.start()
  // The task fails, then answers false, then true: three calls, and the polling stops by itself.
  task.mockResolvedValueOnce(true)
  await vi.advanceTimersByTimeAsync(9000)
  expect([task.mock.calls.length, result.active.value]).toEqual([3, false])
  // After the reset the task answers undefined, which is not true, so now the limit of 4 ends the
  // polling although 9 seconds would allow more.
  task.mockReset()
  result.start()
  await vi.advanceTimersByTimeAsync(9000)
  expect(task).toHaveBeenCalledTimes(4)
})

it('tells a poll that was stopped to drop its result', async () => {
  let alive = () => true
  // `void` makes the task answer undefined, so the polling goes on while the test keeps the
  // function it was given.
  const { result, leave } = inSetup(() => usePolling((still) => void (alive = still), 1000))
  result.start()
  await vi.advanceTimersByTimeAsync(1000)
  expect(alive()).toBe(true)
  leave()
  expect(alive()).toBe(false)
})

it('voids a run when a newer one begins or the page ends', async () => {
  const { result: run, leave } = inSetup(useRun)
  const first = run.begin()
  const second = run.begin()
  // Beginning the second run is enough to make the first one void, while the page itself still
  // counts as shown.
  expect([first(), second(), run.shown()]).toEqual([false, true, true])
  const after = vi.fn()
  void run.wait(500).then(after)
  leave()
  // The 500 ms pass after the page has ended, yet what was to follow the wait must not happen.
  await vi.advanceTimersByTimeAsync(500)
  expect([second(), run.shown(), after.mock.calls.length]).toEqual([false, false, 0])
})

it('closes a system modal by itself unless its card was touched', async () => {
  const open = () =>
    mount(SystemModal, { props: { modelValue: true, autoCloseSeconds: 2.5 }, slots: { default: '概览' } })
  const card = () => document.querySelector('[role="dialog"] > div')!
  const closed = open()
  // 2.5 seconds are rounded up to 3, both in the text and in the time until it closes, 3000 ms.
  expect(document.body.textContent).toContain('3s')
  await vi.advanceTimersByTimeAsync(2999)
  expect(closed.emitted('close')).toBeUndefined()
  await vi.advanceTimersByTimeAsync(1)
  expect(closed.emitted()).toMatchObject({ 'update:modelValue': [[false]], close: [[]] })
  closed.unmount()

  const touched = open()
  // A touch on the card ends the countdown for good: no closing after 9 seconds and no seconds
  // left in the text.
  card().dispatchEvent(new Event('pointerdown', { bubbles: true }))
  await vi.advanceTimersByTimeAsync(9000)
  expect(touched.emitted('close')).toBeUndefined()
  expect(document.body.textContent).not.toMatch(/\ds/)
  touched.unmount()
})

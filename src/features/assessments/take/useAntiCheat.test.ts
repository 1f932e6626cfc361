/*
 * Tests the proctoring guard against a mocked API and fake timers, and the debounce helper it
 * sends with. Each guard lives in an effect scope of its own, so stopping that scope stands for
 * leaving the page. Browser events are dispatched by hand, and the batches handed to `sendEvents`
 * are compared by event type.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'
import type { ProctorEvent } from '@/api/assessment'
import { debounceWithFlush } from './debounceWithFlush'
import { useAntiCheat } from './useAntiCheat'

/**
 * `vi.mock` is moved above the imports, so the mocks its factory uses must be hoisted as well.
 */
const api = vi.hoisted(() => ({ sendEvents: vi.fn(), heartbeat: vi.fn() }))
vi.mock('@/api/assessment', () => ({ assessmentAPI: api }))

let scope: EffectScope
const watch = (options: Parameters<typeof useAntiCheat>[0] = {}) =>
  scope.run(() => useAntiCheat({ assessmentId: 'a1', ...options }))!
const sent = () =>
  api.sendEvents.mock.calls.map(([, events]) => (events as ProctorEvent[]).map(({ type }) => type))

beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
  api.sendEvents.mockReset().mockResolvedValue({ success: true, risk_level: '' })
  api.heartbeat.mockReset().mockResolvedValue({})
})
afterEach(() => {
  // Takes the guard's listeners off the shared document and window, which would otherwise still
  // react in the next test.
  scope.stop()
  vi.useRealTimers()
})

it('sends a burst at once, and what failed first of all the next time', async () => {
  const guard = watch()
  guard.start()
  api.sendEvents.mockRejectedValueOnce(new Error('offline'))
  for (let copy = 0; copy < 3; copy++) document.dispatchEvent(new Event('copy'))
  // One millisecond short of the 1200 ms burst, so nothing may have gone out yet.
  await vi.advanceTimersByTimeAsync(1199)
  expect(sent()).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  // The failed batch went back into the queue, so the blur has to follow the three copies in the
  // second call.
  window.dispatchEvent(new Event('blur'))
  await vi.advanceTimersByTimeAsync(1200)
  expect(sent()).toEqual([
    ['copy', 'copy', 'copy'],
    ['copy', 'copy', 'copy', 'blur'],
  ])
  // The mocked reply has an empty `risk_level`, which must leave the earlier level in place.
  expect(guard.riskLevel).toBe('normal')
})

it('blocks pasting only while it watches and is told to', async () => {
  // `dispatchEvent` returns false when a listener has prevented a cancelable event, so false here
  // means that pasting was blocked.
  const paste = () => document.dispatchEvent(new Event('paste', { cancelable: true }))
  let forbidden = true
  const guard = watch({ forbidCopyPaste: () => forbidden })
  expect(paste()).toBe(true)
  guard.start()
  expect(paste()).toBe(false)
  forbidden = false
  expect(paste()).toBe(true)
  forbidden = true
  await guard.stop()
  expect(paste()).toBe(true)
})

it('never starts after the page was left', () => {
  const guard = watch()
  scope.stop()
  guard.start()
  expect(guard.isStarted).toBe(false)
  expect(api.heartbeat).not.toHaveBeenCalled()
})

it('warns of a long absence, and says who has taken the attempt', async () => {
  const onEnded = vi.fn()
  const guard = watch({ onEnded })
  guard.start()
  const hide = (hidden: boolean) => {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  hide(true)
  // 5500 ms is over the 5000 ms limit for a warning and rounds to the 6 seconds in the text below.
  await vi.advanceTimersByTimeAsync(5500)
  // The report of the page going away has already been accepted by now; this refusal meets the one
  // about its return.
  api.sendEvents.mockResolvedValue({ success: false, code: 'SESSION_TAKEN' })
  hide(false)
  expect(guard.lastWarning?.text).toBe('已切屏 6 秒，请勿再切换')
  await vi.advanceTimersByTimeAsync(1200)
  expect(onEnded).toHaveBeenCalledOnce()
})

it('answers all who called since the last run', async () => {
  const work = vi.fn((text: string) => text.toUpperCase())
  const debounced = debounceWithFlush(work, 100)
  const answers = Promise.all([debounced('a'), debounced('b')])
  expect(await debounced.flush('now')).toBe('NOW')
  const later = debounced('c')
  await vi.advanceTimersByTimeAsync(100)
  expect([await answers, await later, work.mock.calls.length]).toEqual([['C', 'C'], 'C', 2])
})

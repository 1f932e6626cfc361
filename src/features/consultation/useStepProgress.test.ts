/*
 * Runs the progress bar on fake timers from its start to its end, and checks that disposing the
 * scope stops it.
 */
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useStepProgress } from './useStepProgress'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('the bar waits below its end for the answer and its steps follow it', () => {
  const scope = effectScope()
  const bar = scope.run(() => useStepProgress(12_000, 95))!
  bar.start()
  vi.advanceTimersByTime(6000)
  // 6000 of 12000 ms is half of 95, so 47.5 rounds to 48, and half of 4 steps is 2.
  expect([Math.round(bar.percent.value), bar.stepOf(4)]).toEqual([48, 2])
  vi.advanceTimersByTime(60_000)
  expect([bar.percent.value, bar.stepOf(4)]).toEqual([95, 3])
  bar.finish()
  vi.advanceTimersByTime(1000)
  expect([bar.percent.value, bar.stepOf(4)]).toEqual([100, 4])
  bar.start()
  scope.stop()
  vi.advanceTimersByTime(1000)
  expect(bar.percent.value).toBe(0)
})

/*
 * Tests the texts that hold back or hurry a submission, and the countdown format, against a fixed
 * moment instead of the real clock.
 */
import { expect, it } from 'vitest'
import type { Assessment, AssessmentRecord } from '@/api/assessment'
import { confirmReminder, formatClock, submitBlockReason } from './clock'

const NOW = Date.parse('2026-01-01T10:00:00Z')
const at = (minutes: number) => new Date(NOW + minutes * 60_000).toISOString()
/**
 * Minutes count backwards here: joined(5) is an attempt that began five minutes before NOW.
 */
const joined = (minutes: number) => ({ joined_at: at(-minutes) }) as AssessmentRecord

// At 29.5 minutes 1770 of the 1800 required seconds have passed, which leaves 30.
it.each([
  [{ allow_early_submit: false, end_time: at(30.5) }, 5, '还剩约 30 分钟'],
  [{ allow_early_submit: false, min_duration_minutes: 30 }, 5, ''],
  [{ min_duration_minutes: 30 }, 29.5, '还需 30 秒'],
  [{ min_duration_minutes: 30 }, 28, '还需 2 分 0 秒'],
  [{ min_duration_minutes: 30 }, 30, ''],
])('holds %j back after %d minutes with "%s"', (rules, minutes, reason) => {
  const text = submitBlockReason(rules as Assessment, joined(minutes), NOW)
  expect(text).toContain(reason)
  // Every text contains the empty string, so the check above proves nothing for an expected '';
  // this one demands that no reason is given.
  expect(Boolean(text)).toBe(Boolean(reason))
})

// Minutes left are rounded up, so 9 1/6 reads as 10 and a third of a minute as 1.
it.each([
  [9 + 1 / 6, 0, '10 分钟'],
  [1 / 3, 0, '1 分钟'],
  [15, 15, '答卷已完成'],
  [15, 14, ''],
])('reminds %d minutes before the end after %d seconds with "%s"', (left, idle, text) => {
  const reminder = confirmReminder({ end_time: at(left) } as Assessment, NOW, NOW - idle * 1000)
  expect(reminder).toContain(text)
  expect(Boolean(reminder)).toBe(Boolean(text))
})

it('counts hours beyond two digits', () => {
  expect([formatClock(-1), formatClock(3_725_999), formatClock(360_000_000)]).toEqual([
    '00:00:00',
    '01:02:05',
    '100:00:00',
  ])
})

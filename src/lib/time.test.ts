/*
 * Checks the wording of relative times at their limits, and the forms for dates and posts.
 * Relative cases freeze the clock, since the functions read the current time themselves.
 */
import { expect, it, vi } from 'vitest'
import { formatDateTime, formatMonthDay, formatPostTime, formatRelativeTime, formatTimeAgo } from './time'

// The limits belong to the later form: 59 seconds are still "刚刚", exactly 60 are a minute, and
// exactly seven days already give the date.
it.each([
  ['2025-12-21T14:06:00', '刚刚'],
  ['2025-12-21T14:04:01', '刚刚'],
  ['2025-12-21T14:04:00', '1分钟前'],
  ['2025-12-21 13:05:01', '59分钟前'],
  ['2025-12-20T14:05:01', '23小时前'],
  ['2025-12-14T14:05:01', '6天前'],
  ['2025-12-14T14:05:00', '12月14日'],
  ['明天', ''],
  [null, ''],
])('tells how long ago %s was', (time, text) => {
  vi.useFakeTimers({ now: new Date('2025-12-21T14:05:00') })
  expect(formatTimeAgo(time)).toBe(text)
  vi.useRealTimers()
})

// The expected texts hold only where the tests run at UTC+8: 16:05Z is 00:05 on the next day.
it("writes dates in the phone's own time", () => {
  expect(formatDateTime('2025-12-21T16:05:00Z')).toBe('2025-12-22 00:05')
  expect(formatMonthDay('2025-01-02T01:05:00Z')).toBe('1月2日 09:05')
})

it('leaves out the year of older posts only while it lasts', () => {
  vi.useFakeTimers({ now: new Date('2026-01-05T14:05:00') })
  // Four days are within the week; eight reach back into another year, so that year is written
  // out.
  const times = ['2026-01-01T09:05:00', '2025-12-28T09:05:00']
  expect(times.map(formatRelativeTime)).toEqual(['4天前', '2025-12-28'])
  vi.setSystemTime(new Date('2026-03-20T14:05:00'))
  expect(times.map(formatPostTime)).toEqual(['01-01 09:05', '2025-12-28 09:05'])
  vi.useRealTimers()
})

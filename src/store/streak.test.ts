/*
 * Plays days of use through `bumpStreak` under a fake clock and checks the count, the week strip
 * and the stored record. The streak lives in a variable of its module, so each test begins with
 * fresh modules and an empty storage; two calls of `openAt` within one test share both.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'

const KEY = 'yqz_home_streak'

beforeEach(() => {
  vi.resetModules()
  localStorage.clear()
  vi.useFakeTimers()
})
afterEach(() => vi.useRealTimers())

/** Opens the app at these local times, one after another. */
async function openAt(...times: string[]) {
  const { useHomeStreak } = await import('./streak')
  const { streakDays, weekStrip, bumpStreak } = useHomeStreak()
  for (const time of times) {
    // A time without a zone is read as local time, which is also the calendar that the streak
    // counts by.
    vi.setSystemTime(new Date(time))
    bumpStreak()
  }
  return { days: streakDays.value, week: weekStrip.value }
}

// With the clock set back, the stored day is the 24th while today is the 22nd: neither today nor
// yesterday, so the count begins again at 1.
it.each([
  ['early and late mornings', ['2025-12-22T09:00', '2025-12-23T07:00', '2025-12-24T09:00'], 3],
  ['twice on one day', ['2025-12-22T07:59', '2025-12-22T08:01'], 1],
  ['around midnight', ['2025-12-31T23:59', '2026-01-01T00:01'], 2],
  ['a day left out', ['2025-12-22T09:00', '2025-12-24T09:00'], 1],
  ['a clock that was set back', ['2025-12-24T09:00', '2025-12-22T09:00'], 1],
])('%s', async (_, times, days) => {
  expect((await openAt(...times)).days).toBe(days)
})

describe('what is stored', () => {
  // The second record bears today's date but no count, so `days || 1` makes it 1. The last text is
  // valid JSON but a bare string, which has no `date`, so it starts anew.
  it.each([
    ['yesterday’s record', '{"date":"2025-12-23","days":4}', 5],
    ['a record without its count', '{"date":"2025-12-24"}', 1],
    ['unreadable text', 'gone', 1],
    ['something else', '"2025-12-23"', 1],
  ])('%s', async (_, text, days) => {
    localStorage.setItem(KEY, text)
    expect((await openAt('2025-12-24T09:00')).days).toBe(days)
    // A record that already bears today's date is not written again, so the row without a count
    // keeps its old text and is left out here.
    if (days > 1 || text === 'gone')
      expect(JSON.parse(localStorage.getItem(KEY) ?? '')).toEqual({ date: '2025-12-24', days })
  })
})

it('lights the last days of the week, also when the app stays open overnight', async () => {
  expect((await openAt('2025-12-15T09:00')).week.at(-1)?.label).toBe('一')
  // A week has passed, so the 22nd starts again at 1 and the 23rd makes 2: just the last two
  // places are lit. The strip was already computed for the 15th and has to follow the new day.
  const { week } = await openAt('2025-12-22T09:00', '2025-12-23T09:00')
  expect(week.map(({ label }) => label).join('')).toBe('三四五六日一二')
  expect(week.map(({ on }) => Number(on)).join('')).toBe('0000011')
  expect(week.findIndex(({ today }) => today)).toBe(6)
})

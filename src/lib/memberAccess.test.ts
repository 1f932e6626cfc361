/*
 * Checks the sentences for the day's quota and for the time left, with the inputs that yield no
 * text.
 */
import { expect, test } from 'vitest'
import { formatQuotaText, freeTimeLeftText } from './memberAccess'

// A null remainder counts as the full limit, hence 20/20.
test.each([
  [{ source: 'free_trial', daily_limit: 3, remaining: 2 }, '今日还可免费用 2/3 次'],
  [{ source: 'free_exhausted', daily_limit: 3, remaining: 0 }, '今日 3 次免费额度已用完'],
  [{ source: 'vip', daily_limit: 20, remaining: null }, '今日还可用 20/20 次'],
  [{ source: 'member_exhausted', daily_limit: 20, remaining: 0 }, '今日 20 次已用完'],
  [{ source: 'free_exhausted', daily_limit: 0 }, ''],
  [{ source: 'none', daily_limit: 3 }, ''],
  [undefined, ''],
])('the quota of %o', (access, text) => expect(formatQuotaText(access)).toBe(text))

// Units are rounded down: 9000 seconds are 2.5 hours and read as 2.
test.each([
  [90_000, '还剩 1 天'],
  [9000, '还剩 2 小时'],
  [1800, '不足 1 小时结束'],
  [0, ''],
  [undefined, ''],
])('%s seconds left', (seconds, text) => expect(freeTimeLeftText(seconds)).toBe(text))

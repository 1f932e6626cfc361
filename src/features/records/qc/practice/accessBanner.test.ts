/*
 * Runs accessBanner through its outcomes, from a free period to no right at all, and compares the
 * whole banner, so an unexpected offers flag fails too.
 */
import { expect, test } from 'vitest'
import { accessBanner } from './accessBanner'

// 9000 seconds are two and a half hours and read as 2 小时. A daily limit of 0 yields no quota text,
// and the sentence then starts without a stray comma.
test.each([
  [
    { allowed: true, free_now: true, free_note: '教学周免费', free_remaining_seconds: 9000 },
    { badge: '限免', text: '教学周免费，还剩 2 小时' },
  ],
  [
    { allowed: false, source: 'free_exhausted', daily_limit: 1, remaining: 0 },
    {
      badge: '限免',
      text: '今日 1 次免费额度已用完，明天零点重置；开通会员即可无限次练',
      offers: true,
    },
  ],
  [
    { allowed: false, source: 'free_exhausted', daily_limit: 0 },
    { badge: '限免', text: '明天零点重置；开通会员即可无限次练', offers: true },
  ],
  [
    { allowed: false, source: 'member_exhausted', daily_limit: 9, remaining: 0 },
    { badge: '会员', text: '今日 9 次已用完，明天零点重置后可继续练' },
  ],
  [
    { allowed: true, source: 'free_trial', daily_limit: 1, remaining: 1 },
    { badge: '会员', text: '今日还可免费用 1/1 次，明天零点重置' },
  ],
  [{ allowed: true, source: 'vip' }, null],
  [
    { allowed: false },
    { badge: 'VIP', text: '病历质控为会员专享，开通后全部病案无限次练 + AI 讲评', offers: true },
  ],
])('%o', (access, banner) => expect(accessBanner(access)).toEqual(banner))

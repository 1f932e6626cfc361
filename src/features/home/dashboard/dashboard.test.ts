/*
 * Checks the greeting and the date line, the slides offered to each kind of visitor, and what
 * happens when two refreshes overlap. For the last, spies stand in for the clients' calls, and
 * only the membership call can be answered, at the moment the test picks.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { store } from '@/store'
import { membership } from '@/store/membership'
import { inSetup } from '@/ui/testing'
import { communityAPI, competenceAPI, consultationAPI, examAPI, membershipAPI } from './clients'
import { dateLine, greetingAt } from './greeting'
import { slidesFor } from './slides'
import { useDashboard } from './useDashboard'

/**
 * Without a zone suffix the text is parsed as local time, which is what the greeting reads, so the
 * rows hold in any zone.
 */
const at = (clock: string) => new Date(`2026-12-20T${clock}:00`)

it.each([
  ['00:00', '夜深了'],
  ['05:59', '夜深了'],
  ['06:00', '早上好'],
  ['09:00', '上午好'],
  ['12:00', '中午好'],
  ['14:00', '下午好'],
  ['18:00', '晚上好'],
  ['23:59', '晚上好'],
])('greets at %s with %s', (clock, greeting) => expect(greetingAt(at(clock))).toBe(greeting))

it('names the day', () => expect(dateLine(at('08:00'))).toBe('12月20日 周日'))

// The last row leaves `member` out: while membership is unknown, the `vip` slide stays away.
it.each([
  ['a guest', { guest: true, member: false, paper: false }, 'train daily'],
  ['a member with a paper', { guest: false, member: true, paper: true }, 'train member daily'],
  ['a non-member with a paper', { guest: false, member: false, paper: true }, 'train member vip daily'],
  ['a non-member without one', { guest: false, member: false, paper: false }, 'train vip daily'],
  ['somebody who may be a member', { guest: false, paper: false }, 'train daily'],
])('offers %s what fits', (_, visitor, keys) =>
  expect(slidesFor(visitor).map(({ key }) => key)).toEqual(keys.split(' ')),
)

describe('replies', () => {
  // Each status call adds its own resolver, so index 0 answers the first refresh and index 1 the
  // second.
  const answers: Array<(isMember: boolean) => void> = []
  beforeEach(() => {
    const never = () => new Promise<never>(() => {})
    vi.spyOn(communityAPI, 'listNews').mockImplementation(never)
    vi.spyOn(competenceAPI, 'getProfileV2').mockImplementation(never)
    vi.spyOn(consultationAPI, 'getTodayOverview').mockImplementation(never)
    vi.spyOn(examAPI, 'getQuestionBankTodayStats').mockImplementation(never)
    vi.spyOn(examAPI, 'getMemberDailyExams').mockImplementation(never)
    answers.length = 0
    vi.spyOn(membershipAPI, 'status').mockImplementation(
      () => new Promise((resolve) => answers.push((is_vip) => resolve({ success: true, data: { is_vip } }))),
    )
    store.setUser({ id: 'u1', name: '魏然', type: 'user' })
  })
  const settle = () => new Promise((done) => setTimeout(done))

  it('of an earlier refresh never replace those of a later one', async () => {
    const { refresh } = inSetup(useDashboard).result
    // Both are forced, since the second would otherwise return early within the minute of rest.
    void refresh(true)
    void refresh(true)
    // The clients are imported only after a paint, so the calls come later than `refresh` itself.
    await vi.waitFor(() => expect(answers).toHaveLength(2))
    // The later refresh is answered first, and the stale reply of the earlier one must not
    // overwrite it.
    answers[1]?.(true)
    answers[0]?.(false)
    await settle()
    expect(membership.value?.is_vip).toBe(true)
  })
})

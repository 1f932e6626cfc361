/*
 * Checks how long useMemberAccess keeps an answer, who gets to see it and when it asks again, with
 * the API mocked and the clock faked. Answers outlive a test, so beforeEach signs in a new user id
 * each time to start with nothing known.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/store'
import { useMemberAccess } from './useMemberAccess'

/**
 * vi.mock is lifted above the imports, so the mock its factory uses has to be created by
 * vi.hoisted.
 */
const access = vi.hoisted(() => vi.fn())
vi.mock('@/api/membership', () => ({ membershipAPI: { access } }))

const KEY = 'medical_qc_practice'
const { load, accessOf, badgeOf, quotaTextOf, loaded } = useMemberAccess()
const answer = (record: object) => ({ success: true, data: { is_vip: false, privileges: { [KEY]: record } } })
const signIn = (id: string) => store.$patch({ user: { id, name: '魏然', type: 'user' } })

let person = 0
beforeEach(() => {
  vi.useFakeTimers()
  access.mockReset().mockResolvedValue(answer({ allowed: true, source: 'free_trial', daily_limit: 3 }))
  signIn(`u${++person}`)
})
afterEach(() => void vi.useRealTimers())

it('asks once for all, again after a minute, on demand and for somebody else', async () => {
  expect([loaded.value, badgeOf(KEY)]).toEqual([false, { badge: 'VIP', badgeType: 'vip' }])
  // The forced call joins the one already running, so the two cost one request; the load after
  // them finds a fresh answer.
  await Promise.all([load(), load(true)])
  await load()
  expect(access).toHaveBeenCalledTimes(1)
  expect(quotaTextOf(KEY)).toBe('今日还可免费用 3/3 次')
  await load(true)
  // At exactly 60,000 ms the age is no longer below the limit, so the next load asks: first,
  // forced and expired make three.
  vi.advanceTimersByTime(60_000)
  await load()
  expect(access).toHaveBeenCalledTimes(3)

  signIn('somebody-else')
  expect(accessOf(KEY).allowed).toBe(false)
  await load()
  expect(access).toHaveBeenCalledTimes(4)
})

it('gives a late answer to nobody but its user, and keeps what it knows when a call fails', async () => {
  let reply!: (answer: object) => void
  access.mockReturnValueOnce(new Promise((resolve) => (reply = resolve)))
  const late = load()
  // The user changes while the call is pending. Its answer goes to the place that load took at its
  // start, not to the new user.
  signIn('next')
  reply(answer({ allowed: true, is_vip: true }))
  await late
  expect(badgeOf(KEY)).toMatchObject({ badge: 'VIP' })

  access.mockResolvedValueOnce(answer({ free_now: true, free_label: '' }))
  await load()
  // A failed call leaves the stored answer untouched, so the badge of the previous one remains.
  access.mockRejectedValueOnce(new Error('offline'))
  await load(true)
  expect(badgeOf(KEY)).toEqual({ badge: '限免', badgeType: 'free' })
})

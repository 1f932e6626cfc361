/*
 * Tests when a console session is requested anew and when the app's start leads to the console.
 * The API is spied on and location is a stub, so navigations are only recorded. Storage is emptied
 * before each test, because the session, the preference and the once-only mark live there.
 */
import { beforeEach, expect, it, vi, type MockInstance } from 'vitest'
import { adminIdentityAPI } from '@/api/adminIdentity'
import { store } from '@/store'
import { adminIdentity, enterAdmin, loadAdminIdentity, maybeBootIntoAdmin } from './adminIdentity'

const minute = 60_000
const inAMinute = (sign: number) => new Date(Date.now() + sign * minute).toISOString()
let enter: MockInstance<typeof adminIdentityAPI.enter>
const assign = vi.fn()
const replace = vi.fn()

function signIn(id: string) {
  store.setUser({ id, name: id, phone: null, expireTime: Date.now() + minute })
}

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  vi.stubGlobal('location', { pathname: '/home', assign, replace })
  assign.mockReset()
  replace.mockReset()
  enter = vi.spyOn(adminIdentityAPI, 'enter')
  vi.spyOn(adminIdentityAPI, 'get').mockResolvedValue({ has_admin: true, identity: { department: '内科' } })
  signIn('u1')
})

const answer = (session_expires_at: string) =>
  enter.mockResolvedValue({
    admin: { id: 1, username: 'lin', role: '', session_id: 's1', session_expires_at },
  })

it('asks for a console session only when the stored one has run out or is somebody else’s', async () => {
  answer(inAMinute(-1))
  await enterAdmin('/notices/4')
  answer(inAMinute(1))
  await enterAdmin()
  await enterAdmin()
  // The first call finds nothing stored and the second finds a session that ended a minute ago, so
  // both ask. The third reuses the one that runs for another minute.
  expect(enter).toHaveBeenCalledTimes(2)
  signIn('u2')
  await enterAdmin()
  expect(enter).toHaveBeenCalledTimes(3)
  expect(assign.mock.calls.flat()).toEqual(['/admin/notices/4', '/admin/', '/admin/', '/admin/'])
})

it('goes on to the console at the start once, and never for the next person on the phone', async () => {
  // An empty expiry counts as a session without an end.
  answer('')
  await loadAdminIdentity()
  await enterAdmin()
  expect(maybeBootIntoAdmin()).toBe(true)
  expect(maybeBootIntoAdmin()).toBe(false)

  // With the once-only mark gone, the last false must come from the stored session belonging to
  // u1.
  sessionStorage.clear()
  store.logout()
  signIn('u2')
  expect(adminIdentity.hasAdmin).toBe(false)
  await loadAdminIdentity()
  expect(maybeBootIntoAdmin()).toBe(false)
  expect(replace).toHaveBeenCalledOnce()
})

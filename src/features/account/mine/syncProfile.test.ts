/*
 * Checks how a server profile is merged into the stored user, and that a late reply can't touch
 * another session. Each test holds the reply back, starts the sync, may change the session
 * meanwhile, and only then lets the reply through.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { userAPI, type UserProfile } from '@/api/user'
import { store } from '@/store'
import { syncProfile } from './syncProfile'

const STORED = {
  id: 'u1',
  name: 'weiran',
  phone: '13800000009',
  type: 'user' as const,
  expireTime: 9,
  departments: ['儿科'],
  secretary_name: '小雨',
  adEnabled: true,
}

/**
 * The promise's executor runs at once, so the resolver is in place before syncProfile asks for the
 * profile.
 */
function answer(profile: UserProfile) {
  let send = () => {}
  vi.spyOn(userAPI, 'getProfile').mockReturnValue(
    new Promise((resolve) => (send = () => resolve({ success: true, data: profile }))),
  )
  return () => send()
}

beforeEach(() => store.setUser({ ...STORED }))

// Null counts as left out, while '', false and [] are real values and replace what was stored. The
// secretary's name is the exception: when missing, it becomes ''.
it.each<[string, UserProfile, object]>([
  ['null keeps the phone', { phone: null }, { phone: '13800000009' }],
  ['an empty phone replaces it', { phone: '' }, { phone: '' }],
  ['false replaces true', { ad_enabled: false }, { adEnabled: false }],
  ['a missing secretary is gone', {}, { secretary_name: '', departments: ['儿科'], expireTime: 9 }],
  ['an empty list replaces the departments', { departments: [] }, { departments: [], secretary_ids: [] }],
])('%s', async (_, profile, expected) => {
  const send = answer(profile)
  const synced = syncProfile()
  send()
  await synced
  expect(JSON.parse(localStorage.getItem('user') ?? '')).toMatchObject(expected)
})

it.each([
  ['nobody', null],
  ['the next user', { id: 'u2', name: 'next', phone: '1' }],
])('a late reply leaves %s alone', async (_, next) => {
  const send = answer({ name: 'late', phone: '2' })
  const synced = syncProfile()
  store.logout()
  if (next) store.setUser({ ...next })
  send()
  await synced
  expect(store.user).toEqual(next && { ...next, type: 'user' })
})

it('leaves the channel in peace when there is nothing new', async () => {
  const send = answer({ name: 'weiran', secretary_name: '小雨', secretary_ids: [], secretary_names: [] })
  // Lists missing from a user are filled with [], which would differ from undefined and count as
  // news, so they are put there beforehand.
  Object.assign(store.user ?? {}, { secretary_ids: [], secretary_names: [] })
  const set = vi.spyOn(store, 'setUser')
  const synced = syncProfile()
  send()
  await synced
  expect(set).not.toHaveBeenCalled()
})

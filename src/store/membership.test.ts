/*
 * Checks that membership stays null until the server's answer for the current user arrives, and
 * that it survives a restart until it expires.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '.'
import { keepMembership, membership } from './membership'

const user = (id: string) => store.setUser({ id, name: id })

beforeEach(() => {
  localStorage.clear()
  store.logout()
})

it('is unknown until the server has spoken, and nobody else’s', () => {
  user('u1')
  expect(membership.value).toBeNull()
  keepMembership('u1', { is_vip: true })
  // Neither call may change anything: one brings no status, the other speaks of a user who isn't
  // signed in.
  keepMembership('u1', undefined)
  keepMembership('u2', { is_vip: false })
  expect(membership.value?.is_vip).toBe(true)
  user('u2')
  expect(membership.value).toBeNull()
  store.loginAsGuest()
  expect(membership.value?.is_vip).toBe(false)
})

it('is known at the next start until it has run out', async () => {
  user('u1')
  const end = new Date(Date.now() + 60_000)
  keepMembership('u1', { is_vip: true, expire_at: end.toISOString() })
  const next = async () => {
    // Plays a restart: the fresh modules know only what localStorage holds, user included.
    vi.resetModules()
    return (await import('./membership')).membership.value
  }
  expect(await next()).toMatchObject({ is_vip: true })
  vi.useFakeTimers({ now: end.getTime() + 1 })
  expect(await next()).toBeNull()
  vi.useRealTimers()
})

import { local } from '@/lib/storage'
import type { AppUser, GuestUser } from './types'

/** An id for this device's guest; the backend knows guests by how it begins. */
export function generatePersistentUUID() {
  const random =
    globalThis.crypto?.randomUUID?.() ?? `${Date.now()}-${Math.random().toString(36).slice(2, 12)}`
  return `guest_${random}`
}

export const guestUser = (id: string): GuestUser => ({ id, name: '体验用户', phone: '', type: 'guest' })

/** A full disk must not cost the login: the picture can go, the rest must stay. */
export function persistUser(user: AppUser | null) {
  if (local.write('user', user) || !user) return
  // whoever was here before must not come back
  local.remove('user')
  local.write('user', { ...user, avatar: undefined })
}

export function persistGuest(guest: GuestUser) {
  persistUser(guest)
  local.set('guestUserId', guest.id)
  local.remove('isGuest')
}

/** Who uses the app at start-up, with older forms of storage brought up to date. */
export function restoreUser(guestsRefused: boolean): AppUser | null {
  const stored = local.read<AppUser>('user')
  let user = typeof stored === 'object' ? stored : null
  const knownGuest = local.get('guestUserId')
  if (local.get('isGuest') === 'true') {
    if (!user || String(user.id).startsWith('guest_'))
      user = guestUser(knownGuest || generatePersistentUUID())
    else user.type ??= 'guest'
    persistUser(user)
    local.remove('isGuest')
  }
  if (user && !user.type) {
    user.type = 'user'
    persistUser(user)
  }
  if (!user && knownGuest && !guestsRefused) {
    user = guestUser(knownGuest)
    persistUser(user)
  }
  if (user?.type !== 'guest') return user
  if (guestsRefused) {
    local.remove('user')
    return null
  }
  if (!knownGuest) local.set('guestUserId', user.id)
  return user
}

export const restoreCount = (key: string) => Number.parseInt(local.get(key) ?? '', 10) || 0

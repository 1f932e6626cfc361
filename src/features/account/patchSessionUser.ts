import { store } from '@/store'
import type { SessionUser } from '@/store/types'

const same = (one: unknown, other: unknown) => one === other || JSON.stringify(one) === JSON.stringify(other)

/**
 * Changes the stored user while it is still the one that was asked about. Setting a user opens the notification
 * channel anew, so fields that bring nothing new are left alone.
 */
export function patchSessionUser(userId: string, fields: Partial<SessionUser>) {
  const { user } = store
  if (!user || user.type === 'guest' || user.id !== userId) return
  const news = Object.entries(fields).some(([name, value]) => !same(value, user[name as keyof SessionUser]))
  if (news) store.setUser({ ...user, ...fields })
}

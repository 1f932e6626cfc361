import { randomUUID } from 'node:crypto'
import type { Context } from 'hono'
import { people, type Person } from './people'
import { refuse } from './refuse'
import { table } from './table'

export interface Caller {
  /** The signed-in user, or null for a guest or nobody. */
  user: Person | null
  guest: boolean
}

interface Session {
  /** The login token. */
  id: string
  user_id: string
  /** The kind of client; each has one session at a time. */
  channel: string
  /** A later sign-in has taken its place. */
  replaced: boolean
}

const sessions = table<Session>('sessions', () => [])
const REMEMBERED = 20

/** Who sends this token: a replaced one ends the session, an unknown one needs a new sign-in. */
export function personByToken(userId: string | undefined, token: string | undefined) {
  const person = people.get(userId)
  if (!person || !token) return refuse(401, '用户不存在或已被删除，请重新登录')
  const session = sessions.get(token)
  if (session?.user_id !== person.id) return refuse(401, '登录已过期，请重新登录')
  return session.replaced ? refuse.forceLogout() : person
}

export function whoIsCalling(c: Context): Caller {
  const userId = c.req.header('x-user-id')
  const token = c.req.header('x-login-token')
  if (!userId && !token) return { user: null, guest: true }
  return { user: personByToken(userId, token), guest: false }
}

export const signedIn = (c: Context): Person => whoIsCalling(c).user ?? refuse(401, '请先登录')

/** Refuses records of other people. A guest owns the ids that begin with "guest_". */
export function mine(c: Context, ownerId: string | undefined): Caller {
  const caller = whoIsCalling(c)
  const own = caller.user ? caller.user.id === ownerId : Boolean(ownerId?.startsWith('guest_'))
  return own ? caller : refuse(403, '无权查看他人的数据')
}

export type SessionEnd = 'replaced' | 'signed out' | 'new password'
/** Hears of each token that is no longer valid. */
export const onSessionEnd: Array<(token: string, why: SessionEnd) => void> = []
const tell = (token: string, why: SessionEnd) => {
  for (const hear of onSessionEnd) hear(token, why)
}

/** Signs a person in on one channel and returns the token; the channel's former token is replaced. */
export function openSession(person: Person, channel: string) {
  const own = sessions.all().filter((session) => session.user_id === person.id)
  for (const former of own.filter((session) => session.channel === channel && !session.replaced)) {
    sessions.change(former.id, (session) => (session.replaced = true))
    tell(former.id, 'replaced')
  }
  for (const { id } of own.filter((session) => session.replaced).slice(0, -REMEMBERED)) sessions.remove(id)
  return sessions.add({ id: randomUUID(), user_id: person.id, channel, replaced: false }).id
}

function close(token: string, why: SessionEnd) {
  sessions.remove(token)
  tell(token, why)
}

/** Signs out whoever sends this token. */
export function closeSession(token: string | undefined) {
  const session = sessions.get(token)
  if (session && !session.replaced) close(session.id, 'signed out')
}

/** Signs a person out everywhere, after a new password. */
export function endSessions(person: Person) {
  for (const { id, user_id } of sessions.all()) if (user_id === person.id) close(id, 'new password')
}

/** The `user` object of a login reply. */
export const loginUser = (person: Person) => ({
  name: person.username,
  display_name: person.display_name,
  phone: person.phone,
  organization_id: person.organization_id,
  ad_enabled: person.ad_enabled,
  apk_force: person.apk_force,
  ios_force: person.ios_force,
})

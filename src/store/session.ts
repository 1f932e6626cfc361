import { later } from '@/lib/later'
import { limited } from '@/lib/limited'
import { isOfflinePage } from '@/lib/page'
import { local } from '@/lib/storage'
import { isNative, reason } from '@/native/shell'
import { store } from '.'
import type { SessionUser } from './types'
import { userTicket } from './userTicket'

const MARK = 'loginGraceStart'
const RUNNING = 15_000
const FRESH = 5000
const MONTH = 30 * 24 * 60 * 60 * 1000
const LONGEST_STEP = 5

/** What the server says of somebody whom it has let in. */
export interface AcceptedLogin {
  loginToken?: string
  userId: string
  user: {
    name: string
    display_name?: string
    phone: string | null
    organization_id: string | null
    ad_enabled?: boolean | null
    apk_force?: boolean | null
    ios_force?: boolean | null
  }
}

let attempts = 0
let unmark: ReturnType<typeof setTimeout> | undefined

/** Marks in storage, for all tabs, that a login is on its way; the result is to be called when it has an answer. */
export function loginStarts() {
  const attempt = ++attempts
  clearTimeout(unmark)
  local.set(MARK, String(Date.now()))
  return () => {
    if (attempt === attempts) unmark = setTimeout(() => local.remove(MARK), FRESH)
  }
}

/**
 * How long ago the login began. An order to end it that comes while it is running or fresh means the one before it.
 */
export function loginAge(): 'running' | 'fresh' | 'settled' {
  const within = (time: unknown, span: number) => {
    const age = Date.now() - Number(time ?? NaN)
    return age >= 0 && age < span
  }
  if (within(local.get(MARK) ?? NaN, RUNNING)) return 'running'
  const user = local.read<Partial<SessionUser>>('user')
  return within(user?.loginTime, FRESH) ? 'fresh' : 'settled'
}

/** Turns an accepted login into the session that all pages rely on. The token first: `setUser` sets off calls. */
export function beginSession({ loginToken, userId, user }: AcceptedLogin) {
  const loginTime = Date.now()
  if (loginToken) store.setLoginToken(loginToken)
  store.setUser({
    id: userId,
    name: user.name,
    display_name: user.display_name || '',
    phone: user.phone,
    organizationId: user.organization_id,
    adEnabled: user.ad_enabled,
    apkForce: user.apk_force,
    iosForce: user.ios_force,
    loginTime,
    expireTime: loginTime + MONTH,
  })
  if (isNative())
    later(() =>
      import('@/native/push')
        .then(({ pushService }) => pushService.onUserLogin(userId))
        .catch((error) => console.warn('[Login] JPush 登录处理失败（不影响登录）:', reason(error))),
    )
}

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

async function openPage(path: string, replace = false) {
  try {
    const { router } = await import('@/app/router')
    await router.push({ path, replace }).catch(() => undefined)
  } catch {
    window.location.assign(path)
  }
}

/** A step on the way out. It may fail, and nobody waits long for it. */
const tryStep = (name: string, step: () => Promise<unknown>) =>
  limited(step, LONGEST_STEP).catch((error) => console.warn(`[Session] ${name} failed`, reason(error)))

/** The person leaves: the server hears of it while it still knows who is calling. */
export async function signOut() {
  const same = userTicket()
  if (isNative())
    await tryStep('push logout', async () => (await import('@/native/push')).pushService.onUserLogout())
  const api = await import('@/api/user').catch(() => null)
  if (api && same()) await tryStep('logout', api.userAPI.logoutThisDevice)
  if (!same()) return
  store.logout()
  await openPage('/')
}

let closing = false

/**
 * Deletes the account and leaves with it at once. What the server says meanwhile to other calls of a person who is
 * gone explains nothing.
 */
export async function closeAccount(remove: () => Promise<unknown>) {
  closing = true
  try {
    await remove()
    store.logout()
  } finally {
    closing = false
  }
}

let explaining = false

/**
 * The server has ended the login: whoever it was is signed out and told why, once however many calls notice it.
 * The offline page keeps its user and stays where it is.
 */
export async function sessionEnded(message: string) {
  if (closing) return
  if (!isOfflinePage) store.logout()
  if (explaining) return
  explaining = true
  try {
    const { alertDialog } = await import('@/ui/dialog')
    await alertDialog({
      title: '登录已失效',
      body: message,
      confirmText: '重新登录',
      maskClosable: false,
    })
  } catch {
    // whoever is signed out finds the way in also without the explanation
  } finally {
    explaining = false
  }
  if (!isOfflinePage) await openPage('/login', true)
}

/** Signs out whoever's login has run out by itself. */
export function endExpired() {
  const { expireTime = 0 } = (store.user ?? {}) as Partial<SessionUser>
  if (store.isRealUser && expireTime && expireTime < Date.now()) store.logout()
}

/** A guest wants an account. */
export async function goToLogin() {
  store.logout()
  await openPage('/login')
}

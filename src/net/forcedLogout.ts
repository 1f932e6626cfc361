import { local } from '@/lib/storage'
import type { CallError, Resend } from './errors'
import { isGuestUser, storedUser } from './identity'

const NEXT_TRY_MS = 1500

/** A late reply to an earlier login says nothing about the one that is stored now. */
export function sentByCurrentLogin({ config }: CallError) {
  const id = storedUser()?.id
  if (!id || isGuestUser()) return false
  const token = local.get('loginToken') ?? ''
  return (
    config.headers.get('X-User-ID') === String(id) && (config.headers.get('X-Login-Token') ?? '') === token
  )
}

/**
 * The backend says that the login token was replaced. A call that was only overtaken by a login is sent again
 * under the new token, at most twice; otherwise the login has ended.
 */
export async function handleForcedLogout(error: CallError, resend: Resend): Promise<unknown> {
  const { config } = error
  if (config._skipAuthErrorHandling) throw error

  const sameUser = () => config.headers.get('X-User-ID') === String(storedUser()?.id) && !isGuestUser()
  const sendAgain = () => (sameUser() ? resend(config) : Promise.reject(error))

  const sent = config.headers.get('X-Login-Token')
  const current = local.get('loginToken')
  if (sent && current && sent !== current && !config._forceLogoutRetried) {
    console.info('[403] Stale token detected → retrying with current token')
    config._forceLogoutRetried = true
    return sendAgain()
  }

  const { loginAge, sessionEnded } = await import('@/store/session')
  const age = loginAge()
  if (age !== 'settled') {
    if (config._graceRetried) {
      console.info('[403] Force logout ignored (login in progress, retry exhausted)')
      throw error
    }
    console.info('[403] Force logout during login → retrying with latest token')
    config._graceRetried = true
    if (age === 'running') await new Promise((done) => setTimeout(done, NEXT_TRY_MS))
    return sendAgain()
  }

  error._loginEnded = true
  if (!sentByCurrentLogin(error)) throw error
  console.info('[403] Force logout confirmed: account logged in on another device')
  const { message, hint } = (error.response?.data?.detail ?? {}) as { message?: string; hint?: string }
  void sessionEnded([message || '您的账号已在其他设备登录', hint].filter(Boolean).join('\n\n'))
  throw error
}

import type { LoginResult } from '@/api/user'
import { later } from '@/lib/later'
import { local } from '@/lib/storage'
import { isNative, reason } from '@/native/shell'
import { notificationSocket } from '@/notifications/socket'
import { store } from '@/store'

const GRACE_KEY = 'loginGraceStart'
const GRACE_AFTER = 5000
const MONTH = 30 * 24 * 60 * 60 * 1000

let graceEnd: ReturnType<typeof setTimeout> | undefined
let attempts = 0

/**
 * Sends a login. While it runs and shortly after, orders to end the login mean the one before it, and the
 * mark in storage says so.
 */
export async function requestLogin(send: () => Promise<LoginResult>) {
  if (notificationSocket.isConnected()) notificationSocket.disconnect()
  const attempt = ++attempts
  clearTimeout(graceEnd)
  local.set(GRACE_KEY, String(Date.now()))
  try {
    return await send()
  } finally {
    if (attempt === attempts) graceEnd = setTimeout(() => local.remove(GRACE_KEY), GRACE_AFTER)
  }
}

function tellPushService(userId: string) {
  if (!isNative()) return
  later(async () => {
    try {
      await (await import('@/native/push')).pushService.onUserLogin(userId)
    } catch (error) {
      console.warn('[Login] JPush 登录处理失败（不影响登录）:', reason(error))
    }
  })
}

/** Turns an accepted login into the session that all pages rely on. The token first: `setUser` sets off calls. */
export function enterSession({ loginToken, userId, user }: LoginResult) {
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
  tellPushService(userId)
}

import { ADMIN_CACHE_KEY } from '@/lib/adminCache'
import { later } from '@/lib/later'
import { local } from '@/lib/storage'
import { isAndroid, isNative } from '@/native/shell'

interface Leaving {
  userId: string
  loginToken: string | null
}

/**
 * What a change of the user sets off in modules that load on demand. Whoever builds such a module adds its line;
 * nothing here is awaited and no failure comes back.
 */
const calls = {
  adSwitch: [
    async (enabled) => isNative() && (await import('@/native/ads')).pangleAd.setAdEnabled(enabled),
  ] as Array<(enabled: boolean) => unknown>,
  apkForce: [
    async (forced) => isAndroid() && (await import('@/native/apkUpdate')).setForceUpgrade(forced),
  ] as Array<(forced: boolean) => unknown>,
  /** A signed-in user leaves. */
  leave: [
    () => local.remove(ADMIN_CACHE_KEY),
    async (leaving) => isNative() && (await import('@/native/push')).pushService.onUserLogout(leaving),
  ] as Array<(leaving: Leaving) => unknown>,
}

type Calls = typeof calls

export function setOff<K extends keyof Calls>(name: K, ...values: Parameters<Calls[K][number]>) {
  for (const call of calls[name]) later(() => (call as (...given: typeof values) => unknown)(...values))
}

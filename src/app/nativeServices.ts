/*
 * Starts what exists only inside the native shell, after the shell itself is up. startInShell
 * awaits initNativeShell and passes its result on; a false result ends everything there. Push, ads
 * and ad events are each queued through later with their own dynamic import, while two switches
 * from the stored user go straight to setOff.
 */
import { later } from '@/lib/later'
import { local } from '@/lib/storage'
import { CONSENT_KEY } from '@/native/deviceKeys'
import { initNativeShell } from '@/native/init'
import { plugin, type AppPlugin } from '@/native/shell'
import { store } from '@/store'
import { setOff } from '@/store/consequences'
import type { SessionUser } from '@/store/types'

async function startAdEvents() {
  const { drainNativeAdEvents } = await import('@/native/adReporter')
  setTimeout(drainNativeAdEvents, 6000)
  await plugin<AppPlugin>('App')?.addListener('appStateChange', ({ isActive }: { isActive: boolean }) => {
    if (isActive) setTimeout(drainNativeAdEvents, 1500)
  })
}

/** What runs once the shell is ready. Each service starts on its own; one that fails is simply missing. */
export function startNativeServices(ready: boolean) {
  if (!ready) return
  console.info('[App] 原生功能已启用')
  later(async () => {
    const { jpushService } = await import('@/native/push')
    if (await jpushService.initialize()) console.info('[App] 极光推送已初始化')
  })
  if (local.get(CONSENT_KEY)) later(async () => (await import('@/native/ads')).pangleAd.initialize())
  const { adEnabled, ad_enabled, apkForce, apk_force } = (store.user ?? {}) as Partial<SessionUser>
  // Either spelling may be present. Since ?? passes over only null and undefined, an explicit
  // false still counts, and with both missing the switch stays untouched.
  const ads = adEnabled ?? ad_enabled
  if (ads !== undefined) setOff('adSwitch', Boolean(ads))
  later(startAdEvents)
  const forced = apkForce ?? apk_force
  if (forced !== undefined) setOff('apkForce', Boolean(forced))
}

export const startInShell = async () => startNativeServices(await initNativeShell())

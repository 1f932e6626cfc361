import { get, none, quietNetwork, seconds } from '@/api/call'
import { userAPI } from '@/api/user'
import { compareVersions, getAppVersion } from '@/native/appVersion'
import { reason, shellPlatform } from '@/native/shell'
import { store } from '@/store'
import type { SessionUser } from '@/store/types'
import { userTicket } from '@/store/userTicket'

/** The gate must not wait for a call that never ends. */
const aside = { ...quietNetwork, ...seconds(20) }

interface UpgradeConfig {
  ios?: { min_version?: string; store_url?: string }
  android?: { force_version?: string; latest_version?: string; apk_url?: string }
}

interface UpgradeCheckResult {
  platform: string
  required: boolean
  /** The installed version reaches the required one. */
  upToDate?: true
  /** Nothing could be found out; the gate stands as it stood. */
  inconclusive?: true
}

async function refreshForceFlags() {
  if (!store.userId || store.isGuest) return
  const same = userTicket()
  try {
    const { success, data } = await userAPI.getProfile(store.userId, aside)
    if (!success || !data || !same()) return
    const { apk_force: apkForce, ios_force: iosForce, ad_enabled: adEnabled } = data
    store.updateForceFlags({ apkForce, iosForce, adEnabled })
  } catch (error) {
    console.warn('[forceUpgrade] 刷新用户强制升级标记失败，沿用缓存:', reason(error))
  }
}

/** What the configuration and the user's flag ask of this platform; no version when they ask nothing. */
function requirement(platform: 'ios' | 'android', { ios, android }: UpgradeConfig) {
  const user = (store.user ?? {}) as Partial<SessionUser>
  if (platform === 'ios') {
    const forced = user.iosForce ?? user.ios_force
    return { minVersion: (forced && ios?.min_version) || '', storeUrl: ios?.store_url }
  }
  const forced = user.apkForce ?? user.apk_force
  const version = android?.force_version || android?.latest_version
  return { minVersion: (forced && version) || '', apkUrl: android?.apk_url }
}

/** Raises or lifts the gate before an app that is too old for its user. */
export async function checkForceUpgrade(): Promise<UpgradeCheckResult> {
  const platform = shellPlatform()
  if (platform !== 'ios' && platform !== 'android') {
    store.setForceUpgradeGate(false)
    return { platform, required: false }
  }
  // whoever signs in meanwhile gets a check of their own
  const same = userTicket()
  const unknown = () => ({ platform, required: store.forceUpgradeRequired, inconclusive: true }) as const

  await refreshForceFlags()
  let config: UpgradeConfig
  try {
    config = (await get<UpgradeConfig | null>('/app/upgrade-config', none, aside)) ?? {}
  } catch (error) {
    console.warn('[forceUpgrade] 拉取配置失败:', reason(error))
    return unknown()
  }
  const { minVersion, ...source } = requirement(platform, config)
  const installed = minVersion && (await getAppVersion())
  if (!same()) return unknown()

  const upToDate = Boolean(installed) && compareVersions(installed, minVersion) >= 0
  // a version that can't be read blocks Android only
  const required = Boolean(minVersion) && !upToDate && (Boolean(installed) || platform === 'android')
  store.setForceUpgradeGate(required && { required, platform, minVersion, ...source })
  return { platform, required, ...(upToDate && { upToDate }) }
}

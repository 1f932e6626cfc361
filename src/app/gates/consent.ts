import { later } from '@/lib/later'
import { local } from '@/lib/storage'
import { CONSENT_KEY } from '@/native/deviceKeys'
import { bridge, isIOS, isNative, plugin, reason, type AppPlugin } from '@/native/shell'

const PERMISSION_DELAY = 500

/** The Android shell starts its push SDK only now. */
function notifyNativePrivacyAgreed() {
  const privacy = bridge<{ agree?: () => void }>('AndroidPrivacy')
  if (!privacy?.agree) return
  try {
    privacy.agree()
    console.info('已通知原生：隐私同意，初始化推送 SDK')
  } catch (error) {
    console.warn('通知原生隐私同意失败:', reason(error))
  }
}

function startWhatWaited() {
  notifyNativePrivacyAgreed()
  if (!isNative()) return
  later(async () => (await import('@/native/ads')).pangleAd.initialize())
  const askToNotify = async () =>
    (await import('@/native/localNotifications')).requestNotificationPermission()
  setTimeout(() => later(askToNotify), PERMISSION_DELAY)
}

/** Records the consent and starts what waited for it. False when it can't be recorded: then nothing starts. */
export function acceptPrivacyConsent() {
  const recorded = local.set(CONSENT_KEY, String(Date.now()))
  if (recorded) startWhatWaited()
  return recorded
}

/** Closes the app; false when only the user can. iOS apps never close themselves. */
export async function closeApp() {
  if (isIOS()) return false
  const app = plugin<AppPlugin>('App')
  try {
    await app?.exitApp()
  } catch {
    return false
  }
  return Boolean(app)
}

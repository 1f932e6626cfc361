import { later } from '@/lib/later'
import { openExternal } from '@/lib/links'
import { LANDING_URL } from '@/lib/settings'
import { bridge, isAndroid, reason } from './shell'

/** The Android shell's own updater; which operations it has depends on its age. */
interface AndroidUpdater {
  setForceUpgrade?: (forced: boolean) => void
  forceUpdateUrl?: (url: string) => void
  forceUpdate?: () => void
  checkUpdate?: () => void
  checkForUpdate?: () => void
}

const DEFAULT_APK_URL = `${LANDING_URL}/downloads/android/yunqizhou-latest.apk`
/** Web addresses, and the App Store's own scheme, which leads straight into it. */
const OUTSIDE = /^(https?|itms-apps):\/\//i

const updater = () => bridge<AndroidUpdater>('AndroidUpdater')

/** Tells the updater whether the signed-in user may go on without the new version. */
export function setForceUpgrade(forced: boolean) {
  try {
    if (isAndroid()) updater()?.setForceUpgrade?.(forced)
  } catch (error) {
    console.warn('[ApkUpdate] setForceUpgrade 失败:', reason(error))
  }
}

/** Opens a store or download page in a new window, or in this one where the web view has no others. */
export function openExternalUrl(url: string) {
  try {
    openExternal(url, OUTSIDE)
  } catch {
    later(() => window.location.assign(url))
  }
}

/** True when the shell has taken the update over. */
function handToUpdater(force: boolean, apkUrl: string) {
  const android = updater()
  if (android?.forceUpdateUrl && apkUrl) android.forceUpdateUrl(apkUrl)
  else if (android?.forceUpdate && force) android.forceUpdate()
  else if (android?.checkUpdate) android.checkUpdate()
  else if (android?.checkForUpdate) android.checkForUpdate()
  else return false
  return true
}

/** Updates through the shell, or through a download in the browser. */
export function triggerAndroidUpdate(force = false, apkUrl = '') {
  try {
    if (handToUpdater(force, apkUrl)) return
  } catch (error) {
    console.warn('[forceUpgrade] 触发 Android 更新失败，回退到浏览器下载:', reason(error))
  }
  openExternalUrl(apkUrl || DEFAULT_APK_URL)
}

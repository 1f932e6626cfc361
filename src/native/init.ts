/*
 * Brings up the page's side of the native shell, one step after another. It marks the document
 * with platform classes, requires the App plugin, stores version and model, starts status bar,
 * keyboard and notifications, and registers the listeners. The plugin steps run through wrappers
 * that turn a failure into a warning, so that later steps still run. Once registered, the state
 * listener does the work due at each return to the foreground.
 */
import { later } from '@/lib/later'
import { local } from '@/lib/storage'
import { onBackButton } from './backKey'
import { handleDeepLink } from './deepLink'
import { collectDeviceModel } from './device'
import { APP_VERSION_KEY } from './deviceKeys'
import { makeNativeFeatures } from './features'
import { pinWindowScroll, startKeyboard, type KeyboardPlugin } from './keyboard'
import { initLocalNotifications, type LocalNotificationsPlugin } from './localNotifications'
import { followAndroidSafeArea, followIOSSafeArea, relockAndroidSafeArea } from './safeArea'
import {
  hasShellRuntime,
  isAndroid,
  isIOS,
  isNative,
  plugin,
  reason,
  shellPlatform,
  type AppPlugin,
} from './shell'
import { showStatusBar, type StatusBarPlugin } from './statusBar'

/**
 * Stays null until initNativeShell has got to its end, so users have to allow for that.
 */
export let nativeFeatures: ReturnType<typeof makeNativeFeatures> | null = null

/** One part of the start: when it fails it stays off, and the next one begins all the same. */
async function part(failure: string, action: () => unknown) {
  try {
    await action()
  } catch (error) {
    console.warn(`[Shell] ${failure}:`, reason(error))
  }
}

async function withPlugin<Plugin>(name: string, failure: string, action: (plugin: Plugin) => unknown) {
  // A missing plugin is only warned about; an error from the action itself is caught by `part`.
  const present = plugin<Plugin>(name)
  if (present) await part(failure, () => action(present))
  else console.warn(`[Shell] ${name} 插件不可用`)
}

async function startStatusBar(statusBar: StatusBarPlugin) {
  await showStatusBar(statusBar)
  // Returning here keeps the scroll pinning below away from Android.
  if (isAndroid()) return followAndroidSafeArea()
  followIOSSafeArea()
  window.addEventListener('scroll', pinWindowScroll, { passive: true })
}

export function onAppStateChange({ isActive }: { isActive: boolean }) {
  console.info('[Shell] App 状态变化:', isActive)
  // Going to the background is only logged; what follows belongs to the return.
  if (!isActive || !isNative()) return
  later(async () => (await import('./push')).pushService.setBadgeNumber(0))
  later(async () => (await import('@/app/tracking')).trackAppForeground())
  if (isAndroid()) relockAndroidSafeArea()
}

/** Starts the page's side of the shell. True when the native layer is ready. */
export async function initNativeShell() {
  if (!hasShellRuntime()) return false
  const platform = shellPlatform()
  console.info('[Shell] 平台:', platform, '原生:', isNative())
  // The classes are set before the App plugin is looked up, so the page has its shell styles even
  // when the start ends early.
  if (isIOS() || isAndroid()) document.documentElement.classList.add(`native-shell-${platform}`)
  document.documentElement.classList.add('native-shell')

  const app = plugin<AppPlugin>('App')
  if (!app) {
    console.error('[Shell] 初始化失败: App 插件不可用')
    return false
  }
  await part('获取 App 版本失败', async () => {
    const { version } = await app.getInfo()
    // An empty answer must not overwrite the version stored last time.
    if (version) local.set(APP_VERSION_KEY, version)
  })
  await part('获取机型失败', collectDeviceModel)
  if (isNative()) {
    await withPlugin<StatusBarPlugin>('StatusBar', '状态栏初始化失败', startStatusBar)
    await withPlugin<KeyboardPlugin>('Keyboard', '键盘监听初始化失败', startKeyboard)
    await withPlugin<LocalNotificationsPlugin>(
      'LocalNotifications',
      '本地通知初始化失败',
      initLocalNotifications,
    )
  }
  if (isAndroid())
    await part('返回键注册失败', () => app.addListener('backButton', () => later(onBackButton)))
  await part('状态监听注册失败', () => app.addListener('appStateChange', onAppStateChange))
  await part('深度链接注册失败', () =>
    app.addListener('appUrlOpen', ({ url }: { url: string }) => {
      console.info('[Shell] 深度链接:', url.replace(/[?#].*/s, ''))
      handleDeepLink(url)
    }),
  )
  nativeFeatures = makeNativeFeatures()
  console.info('[Shell] 原生功能初始化完成')
  return true
}

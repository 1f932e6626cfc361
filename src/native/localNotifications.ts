import { local } from '@/lib/storage'
import { CONSENT_KEY } from './deviceKeys'
import { bridge, hasShellRuntime, isAndroid, isNative, plugin, reason } from './shell'

export interface LocalNotificationsPlugin {
  checkPermissions: () => Promise<{ display: string }>
  requestPermissions: () => Promise<unknown>
  schedule: (options: { notifications: object[] }) => Promise<unknown>
}

interface LocalNotifier {
  showLocalNotification: (title: string, body: string, extra?: object) => Promise<unknown>
}

export let localNotifier: LocalNotifier | null = null

let lastId = 0
/** Notification ids are 32-bit numbers on the native side. */
const freshId = () => (lastId = Math.max(lastId + 1, Math.floor(Date.now() / 1000) % 2 ** 31))

async function askOnce(plugin: LocalNotificationsPlugin, message: string) {
  if ((await plugin.checkPermissions()).display !== 'prompt') return
  console.info(message)
  await plugin.requestPermissions()
}

export async function initLocalNotifications(notifications: LocalNotificationsPlugin) {
  if (local.get(CONSENT_KEY)) await askOnce(notifications, '[Shell] 隐私已同意，立即请求通知权限')
  else console.info('[Shell] 隐私未同意，通知权限将在同意后请求')
  localNotifier = {
    showLocalNotification: (title, body, extra = {}) => {
      const at = new Date(Date.now() + 100)
      return notifications.schedule({
        notifications: [{ id: freshId(), title, body, extra, sound: 'default', schedule: { at } }],
      })
    },
  }
}

/** Asks for the permission to notify, once the user has agreed to the privacy policy. */
export async function requestNotificationPermission() {
  if (!hasShellRuntime() || !isNative()) return
  try {
    if (isAndroid()) {
      const notification = bridge<{ requestPermission?: () => void }>('AndroidNotification')
      if (!notification?.requestPermission) return console.warn('[Shell] AndroidNotification JS 接口不可用')
      console.info('[Shell] 隐私同意后请求 Android 通知权限（原生）')
      return notification.requestPermission()
    }
    const notifications = plugin<LocalNotificationsPlugin>('LocalNotifications')
    if (notifications) await askOnce(notifications, '[Shell] 隐私同意后请求 iOS 通知权限')
  } catch (error) {
    console.warn('[Shell] 请求通知权限失败:', reason(error))
  }
}

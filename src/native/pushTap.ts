/*
 * Turns a tapped push notice into navigation. Live events, the shell's pending notice and a
 * handoff in local storage all lead to `onNotificationTapped`, which brings the payload into one
 * shape, drops what is no deep link or was just handled, and opens either the admin console or the
 * notice's page. `lastTap` is shared by all these sources, so a tap that arrives by two of them
 * opens once.
 */
import { later } from '@/lib/later'
import { isAppPath } from '@/lib/links'
import { local } from '@/lib/storage'
import type { PushBridge, PushInterface, PushPlugin } from './pushInterfaces'
import { reason } from './shell'

/** What the native side hands over for a tap: the notice's own fields, and its extras beside or inside them. */
export type PushPayload = Record<string, unknown>

export interface PushedNotification {
  notification_type: string
  extras: Record<string, unknown>
}

/**
 * Left out when a payload's own fields are merged into the extras; `extras` itself is unpacked
 * separately.
 */
const SHOWN_FIELDS = new Set(['title', 'body', 'aps', 'sound', 'badge', 'hasPending', 'extras'])
const REPEAT_MS = 5000
const PUSH_HANDOFF_KEY = 'yunqizhouPushHandoff'

const text = (value: unknown) => (value ? String(value) : '')

/** One shape, whichever way the payload came. */
export function normalizePayload(payload: PushPayload): PushedNotification {
  const fields = Object.entries(payload).filter(([name]) => !SHOWN_FIELDS.has(name))
  const inner = payload.extras && typeof payload.extras === 'object' ? payload.extras : {}
  // Inner extras come last and win: `{ title: 'Hi', url: '/a', extras: { url: '/b' } }` gives `{
  // url: '/b' }`.
  const extras: PushPayload = { ...Object.fromEntries(fields), ...inner }
  // The payload's own fields go before the extras, and an empty value falls through to the next.
  const kind = payload.notification_type || payload.type || extras.notification_type || extras.type
  return { notification_type: text(kind), extras }
}

/**
 * The empty key matches no real one, since a built key has at least its two '|' separators.
 */
let lastTap = { key: '', at: 0 }

/** The same tap arrives as an event and again as a pending notice. */
function isRepeated({ notification_type, extras }: PushedNotification) {
  const key = [
    notification_type,
    text(extras.url) || text(extras.action_url),
    text(extras.notification_id) || text(extras.msg_id),
  ].join('|')
  // A repeat doesn't renew the time, so the window runs from the tap that was let through: the
  // same key is dropped after 4 s and opens again after 5 s. Only the latest key is remembered.
  if (key === lastTap.key && Date.now() - lastTap.at < REPEAT_MS) return true
  lastTap = { key, at: Date.now() }
  return false
}

/** A notice for administrators opens in their console. */
async function openConsole({ action_url, url }: PushPayload) {
  const path = action_url || url
  try {
    const { enterAdmin } = await import('@/features/account/adminIdentity')
    // A target that `isAppPath` refuses is replaced by an empty string, so it never reaches
    // `enterAdmin`.
    await enterAdmin(isAppPath(path) ? path : '')
  } catch (error) {
    console.warn('[Push] 管理后台会话获取失败:', reason(error))
    window.location.assign('/admin/')
  }
}

/** Opens the page that a tapped push is about. */
export async function onNotificationTapped(payload: PushPayload) {
  console.info('[Push] 📲 通知被点击:', JSON.stringify(payload))
  const notification = normalizePayload(payload)
  try {
    // Loaded only once a tap arrives; a failed import is logged below and the tap opens nothing.
    const [{ isPushDeepLinkPayload }, { navigateToNotification }] = await Promise.all([
      import('@/notifications/routes'),
      import('@/notifications/open'),
    ])
    // Passes if either the raw or the normalized form counts as a deep link. It has to come before
    // `isRepeated`, or an ignored payload would overwrite the last real tap.
    if (!isPushDeepLinkPayload(payload) && !isPushDeepLinkPayload(notification))
      return console.info('[Push] 忽略非深链 pending，避免冷启动误进消息页:', JSON.stringify(payload))
    // Nothing is awaited between testing and storing the key, so of two taps handled at the same
    // time the second is caught.
    if (isRepeated(notification))
      return console.warn('[Push] 重复的通知点击事件，已忽略:', notification.notification_type)
    if (notification.extras.audience === 'admin') return await openConsole(notification.extras)
    await new Promise((done) => setTimeout(done, 300))
    if (navigateToNotification(notification)) console.info('[Push] ✅ 已跳转到通知目标页')
    else console.warn('[Push] 该通知类型没有配置路由:', notification.notification_type)
  } catch (error) {
    console.warn('[Push] 打开通知失败:', reason(error))
  }
}

/** The shell may ask for the pending notice too, so each way to it hangs on the window. */
function offer(name: string, consume: () => unknown) {
  Object.assign(window, { [name]: consume })
  later(consume)
}

function listenOnIOS(push: PushPlugin) {
  // The shell can call the consumer while an earlier call still waits for the plugin; the flag
  // stops both from fetching the same notice.
  let running = false
  offer('__consumeIOSPush', async () => {
    if (running) return
    running = true
    try {
      const pending = await push.getPendingNotification()
      if (!pending.hasPending) return
      console.info('[Push] 📦 消费 iOS 暂存通知')
      void onNotificationTapped(pending)
    } catch (error) {
      console.warn('[Push] consumeIOSPending 失败:', reason(error))
    } finally {
      running = false
    }
  })
  // Returned so that `listenForTaps` can await it and log a failed registration.
  return push.addListener('notificationOpened', onNotificationTapped)
}

function parsed(text: string) {
  try {
    return JSON.parse(text) as PushPayload
  } catch {
    // Unreadable text becomes an empty payload, which then goes through the usual deep link test.
    return {}
  }
}

function listenOnAndroid(push: PushBridge, openedEvent: string) {
  window.addEventListener(openedEvent, (event) => {
    void onNotificationTapped((event as CustomEvent<PushPayload | null>).detail ?? {})
  })
  offer('__consumeAndroidPush', () => {
    try {
      const pending = push.getPendingNotification?.()
      // A missing method, an empty string and '{}' all mean that nothing is pending.
      if (!pending || pending === '{}') return
      console.info('[Push] 📦 消费 Android 暂存通知')
      void onNotificationTapped(parsed(pending))
    } catch (error) {
      console.warn('[Push] consumeAndroidPending 失败:', reason(error))
    }
  })
}

/** Taps come as events while the page runs, as a pending notice after a cold start, or handed over in storage. */
export function listenForTaps({ plugin, bridge, openedEvent }: PushInterface) {
  later(async () => {
    try {
      if (plugin) await listenOnIOS(plugin)
      else if (bridge) listenOnAndroid(bridge, openedEvent)
      console.info('[Push] ✅ 通知点击监听已注册')
    } catch (error) {
      console.warn('[Push] 通知监听注册失败:', reason(error))
    }
  })
  const handed = local.read<{ at: number; data?: PushPayload }>(PUSH_HANDOFF_KEY)
  // Removed before its age is checked, so a handoff is used at most once, even if it is too old.
  local.remove(PUSH_HANDOFF_KEY)
  // One written 20 s ago still opens; from 60 s on it is dropped.
  if (handed && Date.now() - handed.at < 60_000)
    setTimeout(() => void onNotificationTapped(handed.data ?? {}), 600)
}

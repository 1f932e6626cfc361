/*
 * Ties the notification socket to the user in the store and turns what the server sends into store
 * changes. A new user, a page that becomes visible and a returning network all end in
 * ensureSocketConnected, which does nothing for guests or while a connection stands, so it may be
 * called at any time. Incoming events set the unread count and the latest notification, and raise
 * refresh signals for the stale lists; an order to log out goes to the session instead.
 */
import { onUnmounted, watch } from 'vue'
import { useEventListener } from '@vueuse/core'
import { store } from '@/store'
import { loginAge, sessionEnded } from '@/store/session'
import type { AppUser, RefreshArea } from '@/store/types'
import { notificationSocket, type ChannelEvents } from './socket'

/** The lists that a notification of this kind makes out of date. */
export function refreshedAreas(kind: string): RefreshArea[] {
  // These kinds name no list, so all three count as stale. The anchors matter:
  // 'exam_ai_evaluation_completed' doesn't match here and yields only 'exams' below.
  if (/^(ai|expert|manual)_evaluation_completed$/.test(kind))
    return ['consultations', 'medicalCases', 'exams']
  // Without this condition 'daily_wrong_exam_published' would refresh the exams merely because its
  // name contains 'exam'.
  const evaluated = kind.includes('evaluation')
  const areas: Array<[RefreshArea, boolean]> = [
    ['consultations', evaluated && kind.includes('consultation')],
    ['medicalCases', evaluated && kind.includes('medical_record')],
    ['exams', evaluated && kind.includes('exam')],
    ['assessments', kind.startsWith('assessment_')],
  ]
  return areas.filter(([, stale]) => stale).map(([area]) => area)
}

const listeners: { [Name in keyof ChannelEvents]?: (payload: ChannelEvents[Name]) => void } = {
  init(data) {
    store.setUnreadNotificationCount(data?.unread_count ?? 0)
    console.log('[App] Global unread count synced:', store.unreadNotificationCount)
  },
  // A record without a type refreshes nothing. The action can be handed over bare because Pinia
  // binds actions to their store.
  notification(record) {
    console.log('[App] Global notification received:', record.title, record.notification_type)
    store.incrementUnreadNotificationCount()
    store.setLatestNotification(record)
    refreshedAreas(record.notification_type ?? '').forEach(store.triggerRefresh)
  },
  read_confirmed: () => store.decrementUnreadNotificationCount(),
  all_read_confirmed: () => store.clearUnreadNotificationCount(),
  force_logout({ message }) {
    const age = loginAge()
    // Obeying during a login that is running or has just succeeded would throw out the user who is
    // signing in.
    if (age !== 'settled') return console.warn(`[App] Force logout ignored (login ${age})`)
    console.warn('[App] Force logout received')
    void sessionEnded(message || '您的账号已在其他设备登录')
  },
}

/** Guests have no channel. */
const channelUser = (user: AppUser | null | undefined) => (user?.type === 'guest' ? null : user?.id) || null

export function ensureSocketConnected() {
  const id = channelUser(store.user)
  if (!id || notificationSocket.isConnected()) return
  console.log('[App] Initializing global WebSocket connection for user:', id)
  notificationSocket.connect(id, 'web')
}

/** Keeps the channel open for whoever is signed in, and the store in step with it. For the app's root. */
export function useNotificationChannel(options: { connected?: () => void } = {}) {
  const heard = { ...listeners, connected: options.connected }
  const stops = Object.entries(heard).map(
    ([name, handler]) => handler && notificationSocket.on(name, handler as (payload: unknown) => void),
  )
  let reconnecting: ReturnType<typeof setTimeout> | undefined

  // Only a replaced user object gets here; keepOnUser changes fields in place and leaves the
  // channel alone.
  watch(
    () => store.user,
    (user, former) => {
      const [id, formerId] = [channelUser(user), channelUser(former)]
      // With two changes 300 ms apart, just the second timer fires, 500 ms after the second
      // change.
      clearTimeout(reconnecting)
      // Closing comes before connecting, since ensureSocketConnected returns early while a
      // connection stands.
      if (formerId) notificationSocket.disconnect()
      if (formerId && id !== formerId) store.setUnreadNotificationCount(0)
      // the same user anew, perhaps with another login token, which may be stored a moment later
      if (id && id === formerId) reconnecting = setTimeout(ensureSocketConnected, 500)
      else ensureSocketConnected()
    },
  )
  useEventListener(document, 'visibilitychange', () => document.hidden || ensureSocketConnected())
  useEventListener(window, 'online', ensureSocketConnected)

  // The watcher reports changes only, so a user who is already signed in at mounting is connected
  // here.
  ensureSocketConnected()
  onUnmounted(() => {
    clearTimeout(reconnecting)
    for (const stop of stops) stop?.()
  })
}

import { at, get, none, put, quietNetwork, seconds } from '@/api/call'
import { dataOf } from '@/lib/reply'
import { store } from '@/store'
import { userTicket } from '@/store/userTicket'
import { notificationSocket, type NotificationPage } from './socket'

/**
 * The user's notifications on the server: over the channel while it answers, else over HTTP. Whatever brings a
 * page also brings the unread count.
 */

const PATIENCE = 3000
/** Whoever asks says themselves what went wrong, and soon enough. */
const calmly = [quietNetwork, seconds(20)]

/** The channel hasn't answered yet. Its frames name no page, so nothing else may be asked until it has. */
let owed = false
notificationSocket.on('notifications_list', (page) => {
  owed = false
  keepCount(page)
})
notificationSocket.on('disconnected', () => (owed = false))

const keepCount = (page: NotificationPage | undefined) =>
  page?.unread_count !== undefined && store.setUnreadNotificationCount(page.unread_count)

/** What the channel says next under one of these names; null when it closes or stays silent. */
function answer(name: 'notifications_list' | 'read_confirmed' | 'all_read_confirmed') {
  return new Promise<{ said: unknown } | null>((resolve) => {
    const settle = (result: { said: unknown } | null) => {
      clearTimeout(timer)
      stops.forEach((stop) => stop())
      resolve(result)
    }
    const timer = setTimeout(settle, PATIENCE, null)
    const stops = [
      notificationSocket.on(name, (said) => settle({ said })),
      notificationSocket.on('disconnected', () => settle(null)),
    ]
  })
}

export async function fetchPageOverHttp(page: number, size: number) {
  const same = userTicket()
  const reply = dataOf<NotificationPage>(
    await get('/notification/my/list', { page, page_size: size }, ...calmly),
  )
  if (same()) keepCount(reply)
  return reply
}

export async function fetchPage(page: number, size: number) {
  if (!owed && notificationSocket.getNotifications(page, size)) {
    owed = true
    const answered = await answer('notifications_list')
    if (answered?.said) return answered.said as NotificationPage
    console.log('[NotificationCenter] WS 响应超时，切换到 HTTP 加载')
  }
  return fetchPageOverHttp(page, size)
}

/** Resolves once the server has it marked as read. */
export async function markRead(id: string) {
  const sent = notificationSocket.markRead(id)
  if (sent && (await answer('read_confirmed'))) return
  const same = userTicket()
  await put(at`/notification/my/${id}/read`, none, ...calmly)
  // an open channel that still owes its confirmation will be counted by it
  const counted = sent && notificationSocket.isConnected()
  if (same() && !counted) store.decrementUnreadNotificationCount()
}

/** Resolves once the server has said that all are read. */
export async function markAllRead() {
  if (notificationSocket.markAllRead() && (await answer('all_read_confirmed'))) return
  const same = userTicket()
  await put('/notification/my/read-all', none, ...calmly)
  if (same()) store.clearUnreadNotificationCount()
}

import type { IncomingMessage, Server } from 'node:http'
import { WebSocketServer, type WebSocket } from 'ws'
import { onSessionEnd, personByToken, type SessionEnd } from './callers'
import { isForeign } from './guard'
import { nextId, table, type Seed } from './table'
import { now } from './time'
import { saved } from './world'

export interface Notification {
  id: string
  user_id: string
  title: string
  content: string
  notification_type: string
  is_read: boolean
  created_at: string
  extras: Record<string, unknown>
}

export type NewNotification = Pick<Notification, 'title' | 'content' | 'notification_type'> & {
  extras?: Record<string, unknown>
}

const history: Array<(seed: Seed) => Notification[]> = []
/** Names notifications that a new world begins with. */
export const seedNotifications = (make: (typeof history)[number]) => history.push(make)

/** Every notification, the oldest first. */
export const notifications = table<Notification>('notifications', (seed) =>
  history
    .flatMap((make) => make(seed))
    .toSorted((one, other) => (one.created_at < other.created_at ? 1 : -1))
    .toReversed(),
)
/** Somebody's notifications, the latest first. */
export const notificationsOf = (userId: string) =>
  notifications
    .all()
    .filter((one) => one.user_id === userId)
    .toReversed()
export const unreadOf = (userId: string) => notificationsOf(userId).filter((one) => !one.is_read).length

interface Connection {
  socket: WebSocket
  userId: string
  channel: string
  token: string
}
const connections = new Set<Connection>()

/** Tells something once the world remembers it. */
function frame(socket: WebSocket, message: Record<string, unknown>) {
  const text = JSON.stringify(message)
  saved().then(
    () => socket.send(text),
    () => socket.terminate(),
  )
}
const connectionsOf = (userId: string) => [...connections].filter((one) => one.userId === userId)

/** Says whether a user wants this kind of notification; the settings area replaces it. */
export const wishes = { wants: (_userId: string, _type: string) => true }

/** Stores a notification and delivers it to the user's open pages. */
export function notify(userId: string, fields: NewNotification) {
  if (!wishes.wants(userId, fields.notification_type)) return null
  const notification = notifications.add({
    id: nextId('n'),
    user_id: userId,
    is_read: false,
    created_at: now(),
    ...fields,
    extras: fields.extras ?? {},
  })
  for (const { socket } of connectionsOf(userId)) frame(socket, { type: 'notification', data: notification })
  return notification
}

/** What a page is told whose session has ended; whoever signed out knows. */
const FAREWELLS = {
  replaced: { reason: 'logged_in_elsewhere', message: '您的账号已在其他设备登录' },
  'new password': { reason: 'password_changed', message: '密码已修改，请重新登录' },
  'signed out': null,
} satisfies Record<SessionEnd, object | null>

function end({ socket }: Connection, why: SessionEnd) {
  const farewell = FAREWELLS[why]
  if (farewell) frame(socket, { type: 'force_logout', ...farewell })
  void saved().finally(() => (farewell ? socket.close(4003, farewell.reason) : socket.close()))
}

/** Ends a user's open pages, all or those of one channel. */
export function kick(userId: string, channel?: string) {
  for (const one of connectionsOf(userId)) if (!channel || one.channel === channel) end(one, 'replaced')
}

onSessionEnd.push((token, why) => {
  for (const one of connections) if (one.token === token) end(one, why)
})

export function markRead(userId: string, id: string) {
  const found = notifications.get(id)
  if (found?.user_id !== userId) return false
  if (!found.is_read) notifications.change(id, (one) => (one.is_read = true))
  return true
}

export function markAllRead(userId: string) {
  for (const { id, is_read } of notificationsOf(userId))
    if (!is_read) notifications.change(id, (one) => (one.is_read = true))
}

function answer({ socket, userId }: Connection, message: Record<string, unknown>) {
  switch (message.type) {
    case 'ping':
      return frame(socket, { type: 'pong' })
    case 'get_notifications': {
      const all = notificationsOf(userId)
      const size = Number(message.page_size) || 20
      const start = ((Number(message.page) || 1) - 1) * size
      const data = {
        items: all.slice(start, start + size),
        total: all.length,
        unread_count: unreadOf(userId),
      }
      return frame(socket, { type: 'notifications_list', data })
    }
    case 'mark_read': {
      const id = String(message.notification_id)
      if (!markRead(userId, id)) return
      return frame(socket, { type: 'read_confirmed', data: { notification_id: id } })
    }
    case 'mark_all_read':
      markAllRead(userId)
      return frame(socket, { type: 'all_read_confirmed', data: {} })
  }
}

const PATH = '/api/ws/connect'

/** What is wrong with a request for the channel, as an HTTP status, or nothing. */
function upgradeFault({ headers }: IncomingMessage, url: URL) {
  if (isForeign(headers.host, headers.origin)) return '403 Forbidden'
  if (url.pathname !== PATH) return '404 Not Found'
  try {
    personByToken(url.searchParams.get('user_id') ?? '', url.searchParams.get('token') ?? '')
    return null
  } catch {
    return '401 Unauthorized'
  }
}

/**
 * The notification channel; what isn't in order is refused before the socket opens. `shared` leaves other paths to
 * somebody else on the same server.
 */
export function openChannel(server: Server, { shared = false } = {}) {
  const sockets = new WebSocketServer({ noServer: true })
  server.on('upgrade', (request: IncomingMessage, stream, head) => {
    // until a socket has taken over, nobody else hears that the line was lost
    stream.on('error', () => stream.destroy())
    const url = new URL(`http://localhost${request.url}`)
    if (shared && url.pathname !== PATH) return
    const fault = upgradeFault(request, url)
    if (fault) return void stream.end(`HTTP/1.1 ${fault}\r\nConnection: close\r\n\r\n`)
    const userId = url.searchParams.get('user_id') ?? ''
    const token = url.searchParams.get('token') ?? ''
    sockets.handleUpgrade(request, stream, head, (socket) => {
      const connection = { socket, userId, token, channel: url.searchParams.get('channel') ?? 'pc' }
      connections.add(connection)
      socket.on('close', () => connections.delete(connection))
      socket.on('error', () => socket.terminate())
      socket.on('message', (text) => {
        try {
          answer(connection, JSON.parse(String(text)) as Record<string, unknown>)
        } catch (error) {
          console.error('[backend] channel:', error)
        }
      })
      frame(socket, { type: 'connection', status: 'connected', data: { user_id: userId } })
      frame(socket, { type: 'init', data: { unread_count: unreadOf(userId) } })
    })
  })
}

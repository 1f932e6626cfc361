/*
 * Holds a WebSocket to the backend and turns its JSON frames into events for subscribers.
 * connect() builds the address and hands the socket to listen(), whose handlers pass opening,
 * frames and closing on to the private methods. A lost connection is retried after growing waits
 * until the attempts run out, while a deliberate close or an order to log out ends the retries.
 * The field ws marks the current socket, and events from others are dropped. The token used to
 * connect is remembered, so that an order meant for an earlier login can be told apart.
 */
import { local } from '@/lib/storage'
import { getClientChannel } from '@/native/channel'
import { API_BASE } from '@/net/base'
import type { NotificationRecord } from '@/store/types'

export interface NotificationPage {
  items?: NotificationRecord[]
  total?: number
  unread_count?: number
}

/** What subscribers hear. A frame of any other type is passed on under its own name. */
export interface ChannelEvents {
  /** The server has accepted the user; an open socket alone says nothing. */
  connected: { userId: string }
  /**
   * Comes from a close event, or straight from disconnect() with code 1000.
   */
  disconnected: { code: number; reason: string }
  init: { unread_count?: number } | undefined
  notification: NotificationRecord
  notifications_list: NotificationPage | undefined
  read_confirmed: unknown
  all_read_confirmed: unknown
  force_logout: { reason?: string; message?: string }
  /**
   * Retrying has ended; a new connection then needs a call to connect().
   */
  max_reconnect_reached: undefined
  error: Event
}

/**
 * Listed events get their own payload type; other names are allowed but give unknown, so the
 * handler must check what it receives.
 */
type Payload<Name> = Name extends keyof ChannelEvents ? ChannelEvents[Name] : unknown
/**
 * A parameter of type never lets handlers for different payloads share one set; emit casts in
 * return.
 */
type Handler = (payload: never) => void

interface Frame {
  type: string
  data?: unknown
  status?: string
  reason?: string
  message?: string
}

/**
 * Close code with which the server ends a connection because of a login elsewhere; it isn't
 * retried.
 */
const KICKED = 4003
const KICKED_MESSAGE = '您的账号已在其他设备登录'

/** Scheme and host of the channel: the backend's own, or the page's where the API is a path on it. */
export function channelHost(apiBase: string, page: Pick<Location, 'protocol' | 'host'>) {
  const absolute = /^http(s?):\/\/(.*)$/.exec(apiBase)
  if (absolute) return `ws${absolute[1]}://${absolute[2]?.replace(/\/api\/?$/, '')}`
  return `${page.protocol === 'https:' ? 'wss' : 'ws'}://${page.host}`
}

function parsed(text: string) {
  try {
    const frame = JSON.parse(text) as Frame | null
    // The optional chaining covers the text 'null', which parses without an error. Numbers and
    // objects without a string type give null as well.
    return typeof frame?.type === 'string' ? frame : null
  } catch {
    return null
  }
}

const storedToken = () => local.get('loginToken') ?? ''

/** The app's one connection for notifications. It knows no page: frames become events for whoever subscribed. */
export class NotificationSocket {
  ws: WebSocket | null = null
  /**
   * The full address, token included, so it must stay out of the console.
   */
  url = ''
  userId = ''
  platform = 'web'
  /**
   * Tries since a socket last opened. opened() sets it to 0; connect() and disconnect() leave it
   * as it is.
   */
  reconnectAttempts = 0
  maxReconnectAttempts = 10
  reconnectInterval = 3000
  heartbeatInterval = 30_000
  heartbeatTimer: ReturnType<typeof setInterval> | undefined
  reconnectTimer: ReturnType<typeof setTimeout> | undefined
  listeners = new Map<string, Set<Handler>>()
  /**
   * Covers the time before the socket opens, when isConnected() is still false, so that a second
   * connect() doesn't make a second socket.
   */
  isConnecting = false
  /**
   * True after disconnect() or an accepted force_logout; it stops closed() from reconnecting, and
   * connect() clears it.
   */
  isManualClose = false
  connectedWithToken = ''

  connect(userId: string, platform = 'web') {
    if (this.isConnecting || this.isConnected()) return console.log('[WS] Already connected or connecting')
    // A retry may be waiting; this call takes its place.
    clearTimeout(this.reconnectTimer)
    Object.assign(this, { userId, platform, isManualClose: false, isConnecting: true })
    // Read anew for each connection, so a retry after a new login uses the new token.
    this.connectedWithToken = storedToken()

    const query = new URLSearchParams({ user_id: userId, platform, channel: getClientChannel() })
    const address = `${channelHost(API_BASE, window.location)}/api/ws/connect?${query}`
    console.log('[WS] Connecting to:', address)
    this.url = address
    // Added after the address was logged, which keeps the token out of the log. Encoding matters
    // because a raw "+" in a query is read as a space.
    if (this.connectedWithToken) this.url += `&token=${encodeURIComponent(this.connectedWithToken)}`
    try {
      this.listen(new WebSocket(this.url))
    } catch (error) {
      // the message would quote the address, token included
      console.error('[WS] Connection error:', (error as Error).name)
      this.isConnecting = false
      // The constructor has thrown, so there is no socket and no close event to start the retry.
      this.scheduleReconnect()
    }
  }

  disconnect() {
    const left = this.ws
    this.isManualClose = true
    this.isConnecting = false
    // Cleared before close(), so the old socket's own close event is no longer heard and
    // 'disconnected' goes out once, from here.
    this.ws = null
    clearInterval(this.heartbeatTimer)
    clearTimeout(this.reconnectTimer)
    left?.close()
    // Nothing is announced when there was no socket, for instance while waiting for a retry.
    if (left) this.emit('disconnected', { code: 1000, reason: '' })
  }

  /** False when the channel is closed: nothing is kept for later, the caller goes another way. */
  send(message: { type: string; [field: string]: unknown }) {
    if (this.ws?.readyState !== WebSocket.OPEN) {
      console.warn('[WS] Cannot send, not connected')
      return false
    }
    this.ws.send(JSON.stringify(message))
    return true
  }

  getNotifications = (page = 1, pageSize = 20) =>
    this.send({ type: 'get_notifications', page, page_size: pageSize })
  markRead = (id: string) => this.send({ type: 'mark_read', notification_id: id })
  markAllRead = () => this.send({ type: 'mark_all_read' })
  isConnected = () => this.ws?.readyState === WebSocket.OPEN

  /** Returns the way to stop listening. */
  on<Name extends string>(event: Name, handler: (payload: Payload<Name>) => void) {
    const handlers = this.listeners.get(event) ?? new Set()
    // A Set, so the same function added twice to one event is called once, and one removal ends
    // it.
    this.listeners.set(event, handlers.add(handler))
    return () => this.off(event, handler)
  }

  off<Name extends string>(event: Name, handler: (payload: Payload<Name>) => void) {
    this.listeners.get(event)?.delete(handler)
  }

  private emit<Name extends string>(event: Name, payload: Payload<Name>) {
    // Handlers run in the order they were added. An error is caught per handler, so one that
    // throws keeps neither the rest nor the socket code from going on.
    for (const handler of this.listeners.get(event) ?? []) {
      try {
        handler(payload as never)
      } catch (error) {
        console.error('[WS] Listener error:', error)
      }
    }
  }

  /** A socket that was dropped or replaced may still speak; only the current one is heard. */
  private listen(socket: WebSocket) {
    this.ws = socket
    // Compares at the time of the event, not when the handler is attached, so replacing or
    // clearing ws silences the old socket at once.
    const whileCurrent =
      <E>(handle: (event: E) => void) =>
      (event: E) =>
        this.ws === socket && handle(event)
    socket.onopen = whileCurrent(() => this.opened())
    socket.onmessage = whileCurrent((event: MessageEvent) => this.received(String(event.data)))
    socket.onclose = whileCurrent((event: CloseEvent) => this.closed(event.code, event.reason))
    socket.onerror = whileCurrent((event: Event) => {
      console.error('[WS] Error:', event.type)
      // No retry is scheduled here: the close event that follows a failed connection does that,
      // and doing both would count twice.
      this.isConnecting = false
      this.emit('error', event)
    })
  }

  private opened() {
    console.log('[WS] WebSocket opened, waiting for server confirmation...')
    this.isConnecting = false
    // An opened socket is enough to start the waits again at 3 s, even before the server has
    // confirmed the user.
    this.reconnectAttempts = 0
    clearInterval(this.heartbeatTimer)
    this.heartbeatTimer = setInterval(
      () => this.send({ type: 'ping', timestamp: Date.now() }),
      this.heartbeatInterval,
    )
  }

  private received(text: string) {
    const frame = parsed(text)
    // Logs the length instead of the text, so the content of a notification doesn't reach the
    // console.
    if (!frame) return console.error('[WS] Message parse error:', text.length, 'characters')
    const { type, data, status, reason, message } = frame
    if (type === 'pong') return
    if (type === 'connection') {
      console.log('[WS] Connection:', status ?? data)
      if (status === 'connected') this.emit('connected', { userId: this.userId })
    } else if (type === 'force_logout') {
      // The flag is already set when an earlier order was accepted, so a repeated one isn't
      // announced again.
      if (this.isManualClose) console.warn('[WS] Force logout ignored - manual disconnect in progress')
      else if (this.tokenChanged()) console.warn('[WS] Force logout ignored - a new login has happened since')
      else {
        // Set before the event goes out, so the close that follows neither reconnects nor
        // announces the logout a second time.
        this.isManualClose = true
        this.emit('force_logout', { reason, message })
      }
    } else {
      if (type === 'notification') console.log('[WS] Notification received')
      this.emit(type, data)
    }
  }

  private closed(code: number, reason: string) {
    console.log('[WS] Closed:', code, reason)
    // Cleared before the event, so a handler that asks isConnected() gets false.
    this.ws = null
    this.isConnecting = false
    clearInterval(this.heartbeatTimer)
    this.emit('disconnected', { code, reason })
    // Checked after the event, so a 'disconnected' handler that calls disconnect() also prevents
    // the retry.
    if (this.isManualClose) return console.log('[WS] Manual close detected')
    if (code !== KICKED) return this.scheduleReconnect()
    if (this.tokenChanged()) return console.warn('[WS] Kick ignored - a new login has happened since')
    console.log('[WS] Kicked off - not reconnecting')
    this.emit('force_logout', { reason: reason || 'logged_in_elsewhere', message: KICKED_MESSAGE })
  }

  /** Orders to end the login belong to the login that opened this socket. */
  private tokenChanged() {
    const token = storedToken()
    // Both tokens must exist to differ. With none stored any more, the order still counts and is
    // passed on.
    return Boolean(this.connectedWithToken && token && token !== this.connectedWithToken)
  }

  private scheduleReconnect() {
    clearTimeout(this.reconnectTimer)
    if (this.reconnectAttempts >= this.maxReconnectAttempts) {
      console.warn('[WS] Max reconnect attempts reached')
      return this.emit('max_reconnect_reached', undefined)
    }
    // The count goes up before it is multiplied: the first try waits 3000 × 1 = 3 s, the tenth
    // 3000 × 10 = 30 s, which is also the cap.
    const wait = Math.min(this.reconnectInterval * ++this.reconnectAttempts, 30_000)
    console.log(`[WS] Reconnecting in ${wait} ms, attempt ${this.reconnectAttempts}`)
    // Goes through connect() again, so the token and address are built afresh, and the call does
    // nothing if a connection exists by then.
    this.reconnectTimer = setTimeout(() => this.connect(this.userId, this.platform), wait)
  }
}

/**
 * Shared by its importers; creating it opens nothing until connect() is called.
 */
export const notificationSocket = new NotificationSocket()

/*
 * Drives NotificationSocket through a fake WebSocket and fake timers, so that opening, frames,
 * drops and waits happen exactly when a test says. Each test gets a fresh channel, a stored token
 * and a silenced console. The fake records its instances, and the tests act on the newest one to
 * play the server's part. After each test the collected console output is searched for the token,
 * so a log line that leaks it fails whichever test caused it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { channelHost, NotificationSocket } from './socket'

/** A socket that does what the test says. */
class FakeSocket {
  /**
   * The channel compares readyState with WebSocket.OPEN, which is read from this class once it
   * stands in for the global.
   */
  static OPEN = 1
  /**
   * Instances in the order they were made; the length tells whether a new connection was tried.
   */
  static made: FakeSocket[] = []
  /**
   * Starts as connecting; open() moves it to 1, close() to 2 and drop() to 3, as in a real socket.
   */
  readyState = 0
  sent: string[] = []
  onopen: (() => void) | undefined
  onmessage: ((event: { data: string }) => void) | undefined
  onclose: ((event: { code: number; reason: string }) => void) | undefined
  onerror: ((event: { type: string }) => void) | undefined

  constructor(readonly url: string) {
    FakeSocket.made.push(this)
  }
  send = (text: string) => this.sent.push(text)
  /**
   * Goes to "closing" without calling onclose, since a real close event arrives later. A test that
   * wants the event calls drop().
   */
  close = vi.fn<() => void>(() => (this.readyState = 2))

  open() {
    this.readyState = 1
    this.onopen?.()
  }
  /**
   * A string goes through untouched, which lets a test send broken JSON; other values are
   * serialised first.
   */
  receive(frame: unknown) {
    this.onmessage?.({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) })
  }
  /**
   * 1006 is the standard code for a connection lost without a closing handshake.
   */
  drop(code = 1006, reason = '') {
    this.readyState = 3
    this.onclose?.({ code, reason })
  }
}

const newest = () => FakeSocket.made.at(-1) as FakeSocket
/**
 * The slash and the plus must be percent-encoded in a query, so a token pasted in raw wouldn't
 * come back equal.
 */
const TOKEN = 'secret/token+1'
const said = vi.fn<(...words: unknown[]) => void>()
let channel: NotificationSocket

beforeEach(() => {
  // Comes before the channel is used, so its heartbeat and reconnect timers are fake and can be
  // advanced.
  vi.useFakeTimers()
  FakeSocket.made = []
  vi.stubGlobal('WebSocket', FakeSocket)
  localStorage.clear()
  localStorage.setItem('loginToken', TOKEN)
  said.mockClear()
  // The three levels share one mock, so the token check after the test has a single list of calls
  // to search.
  for (const level of ['log', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(said)
  channel = new NotificationSocket()
})
afterEach(() => {
  // whatever happened, the token stays out of the console
  expect(JSON.stringify(said.mock.calls)).not.toMatch(/secret/)
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * Returns the live array, which goes on filling after the call; event names are kept so the order
 * across events can be checked too.
 */
function hear(...events: string[]) {
  const heard: Array<[string, unknown]> = []
  for (const event of events) channel.on(event, (payload) => heard.push([event, payload]))
  return heard
}

/** Seconds from now until the next socket is made; null when none comes within ten minutes. */
function secondsToNextSocket() {
  const before = FakeSocket.made.length
  // Looks before it advances, so the result is whole seconds passed: a timer of 3000 ms fires in
  // the third step and gives 3. The limit lies far above the longest wait of 30 s.
  for (let seconds = 0; seconds <= 600; seconds++) {
    if (FakeSocket.made.length > before) return seconds
    vi.advanceTimersByTime(1000)
  }
  return null
}

describe('an unreachable server', () => {
  it('is tried again after 3, 6 … 30 s, then no more', () => {
    const heard = hear('max_reconnect_reached')
    channel.connect('u1')
    const waits = Array.from({ length: 11 }, () => {
      // Browsers report an error before the close of a failed connection. Firing both shows that
      // the pair counts as one failed try.
      newest().onerror?.({ type: 'error' })
      newest().drop()
      return secondsToNextSocket()
    })
    // Ten retries, then the eleventh failure makes no new socket and announces the end, once.
    expect(waits).toEqual([3, 6, 9, 12, 15, 18, 21, 24, 27, 30, null])
    expect(heard).toHaveLength(1)
  })

  it('starts again at 3 s once a socket has opened in between', () => {
    channel.connect('u1')
    newest().drop()
    secondsToNextSocket()
    newest().drop()
    secondsToNextSocket()
    // Two failures have brought the count to 2, so without the reset the next wait would be 9 s.
    newest().open()
    newest().drop()
    expect(secondsToNextSocket()).toBe(3)
  })

  it('counts an address that the platform refuses as a failed try', () => {
    vi.stubGlobal(
      'WebSocket',
      class {
        static OPEN = 1
        constructor(url: string) {
          // The message quotes the whole address, token included, so the check after the test
          // would catch it being logged.
          throw new SyntaxError(`The URL '${url}' is invalid.`)
        }
      },
    )
    channel.connect('u1')
    // Put back before the timer fires, so that the retry makes a socket which can be counted.
    vi.stubGlobal('WebSocket', FakeSocket)
    expect(secondsToNextSocket()).toBe(3)
  })
})

it('names user, platform, channel and the encoded token in its address', () => {
  channel.connect('u1')
  // The first call is still connecting, so the second must not make another socket.
  channel.connect('u1')
  expect(FakeSocket.made).toHaveLength(1)
  const { pathname, searchParams } = new URL(newest().url)
  expect(pathname).toBe('/api/ws/connect')
  // URL parsing decodes the values, so the token matches only if it was encoded properly.
  expect(Object.fromEntries(searchParams)).toEqual({
    user_id: 'u1',
    platform: 'web',
    channel: 'pc',
    token: TOKEN,
  })
  localStorage.removeItem('loginToken')
  // A new instance is needed because the first is still connecting and would ignore another call.
  const without = new NotificationSocket()
  without.connect('u1')
  expect(newest().url).not.toContain('token')
})

it.each([
  ['/api', 'https:', 'wss://app.test:8443'],
  ['/api', 'http:', 'ws://app.test:8443'],
  ['https://backend.test/api', 'http:', 'wss://backend.test'],
  ['http://backend.test:81/api/', 'https:', 'ws://backend.test:81'],
])('finds the channel of %s from a page on %s', (base, protocol, host) => {
  // The page's port is kept for a relative base. An absolute base decides both scheme and host,
  // whatever the page uses.
  expect(channelHost(base, { protocol, host: 'app.test:8443' })).toBe(host)
})

describe('frames', () => {
  it('become events; what is no frame is dropped', () => {
    // 'pong' and 'notification' are subscribed to as well, so their absence from the result shows
    // that nothing was emitted for them.
    const heard = hear('connected', 'init', 'notification', 'weather', 'pong')
    channel.connect('u1')
    newest().open()
    // The first status isn't yet an acceptance, the fourth item is cut-off JSON, and 'null' is
    // valid JSON without a type. None of them may stop the frames that follow.
    for (const frame of [
      { type: 'connection', status: 'waiting' },
      { type: 'connection', status: 'connected' },
      { type: 'init', data: { unread_count: 3 } },
      '{"type":',
      'null',
      { type: 'pong' },
      { type: 'weather', data: 'rain' },
    ])
      newest().receive(frame)
    expect(heard).toEqual([
      ['connected', { userId: 'u1' }],
      ['init', { unread_count: 3 }],
      ['weather', 'rain'],
    ])
  })

  it('reach every handler, also after one that throws', () => {
    const later = vi.fn<(payload: unknown) => void>()
    // Registered first, and handlers run in the order they were added, so the second is reached
    // just because the error is caught.
    channel.on('init', () => {
      throw new Error('broken')
    })
    const stop = channel.on('init', later)
    channel.connect('u1')
    newest().receive({ type: 'init' })
    stop()
    // Stopping twice has to be harmless.
    stop()
    newest().receive({ type: 'init' })
    expect(later).toHaveBeenCalledOnce()
  })
})

it('says when a message went nowhere, and keeps none for later', () => {
  expect(channel.markRead('n1')).toBe(false)
  channel.connect('u1')
  // A socket exists by now but hasn't opened, which counts as closed too.
  expect(channel.getNotifications()).toBe(false)
  newest().open()
  expect(channel.markRead('n2')).toBe(true)
  // The two earlier requests are missing: they were refused, not queued until the socket opened.
  expect(newest().sent).toEqual(['{"type":"mark_read","notification_id":"n2"}'])
})

describe('the end of a login', () => {
  const order = { type: 'force_logout', reason: 'r', message: 'm' }
  // The actions read the channel when they run, not when this list is built, so they get the one
  // made for their own test. The second login is played by storing a different token while the old
  // socket lives on.
  const cases: Array<[string, () => void, unknown[]]> = [
    [
      'an order and the close after it',
      () => (newest().receive(order), newest().drop(4003)),
      [{ reason: 'r', message: 'm' }],
    ],
    [
      'a close alone',
      () => newest().drop(4003),
      [{ reason: 'logged_in_elsewhere', message: '您的账号已在其他设备登录' }],
    ],
    [
      'an order for the login before',
      () => (localStorage.setItem('loginToken', 'new'), newest().receive(order)),
      [],
    ],
    [
      'a close for the login before',
      () => (localStorage.setItem('loginToken', 'new'), newest().drop(4003)),
      [],
    ],
    ['an order after leaving', () => (channel.disconnect(), newest().receive(order)), []],
  ]
  it.each(cases)('%s', (_, act, expected) => {
    const heard = hear('force_logout')
    channel.connect('u1')
    newest().open()
    act()
    // An order and its close give a single event, and neither counts once the stored token has
    // changed or the channel was left.
    expect(heard.map(([, payload]) => payload)).toEqual(expected)
    // None of these endings may lead to a reconnection, whether or not the event was passed on.
    expect(secondsToNextSocket()).toBeNull()
  })
})

it('hears nothing more from a socket that was left while it was connecting', () => {
  const heard = hear('disconnected', 'connected')
  channel.connect('u1')
  const left = newest()
  // Leaving must also clear the connecting state, or the next connect would be ignored as a
  // duplicate.
  channel.disconnect()
  channel.connect('u2')
  expect(FakeSocket.made).toHaveLength(2)
  newest().open()
  // The old socket opens, speaks and closes late. Each of these would disturb the new connection
  // if it were still heard.
  left.open()
  left.receive({ type: 'connection', status: 'connected' })
  left.drop()
  expect(channel.isConnected()).toBe(true)
  // The one event comes from disconnect() itself; the later drop of the old socket adds none.
  expect(heard).toEqual([['disconnected', { code: 1000, reason: '' }]])
  vi.advanceTimersByTime(30_000)
  // Thirty seconds is one heartbeat: the new socket has sent its ping, and the old one never got a
  // timer.
  expect([left.sent.length, newest().sent.length]).toEqual([0, 1])
  expect(FakeSocket.made).toHaveLength(2)
})

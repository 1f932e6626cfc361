/*
 * Tests the diagnostic log through its public logger: what it stores, what it uploads and when.
 * The HTTP module is mocked, so uploads are read back from the arguments of `request.post`, and
 * stored entries from localStorage. Modules, storage and mocks are reset before each test, and the
 * logger is imported afresh inside it, because state at module level would otherwise leak from one
 * test into the next. Time passes only when a test advances the fake clock.
 */
import { beforeEach, expect, it, vi } from 'vitest'

type Call = (path: string, ...rest: unknown[]) => Promise<unknown>
/**
 * Vitest lifts `vi.mock` above the imports, so whatever its factory uses has to be hoisted as
 * well.
 */
const request = vi.hoisted(() => ({ get: vi.fn<Call>(), post: vi.fn<Call>() }))
/**
 * Collects the handlers that the logger registers, so that a test can play a finished call to
 * them.
 */
const listeners = vi.hoisted(() => [] as Array<(call: object) => void>)
vi.mock('@/net/http', () => ({ request, onCallFinished: (heard: () => void) => listeners.push(heard) }))

interface Entry {
  l: string
  m: string
  o?: string
}

const KEY = 'yunqizhou_app_log'
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? '[]') as Entry[]
const sent = () =>
  request.post.mock.calls.map(([, body]) => body as { trigger: string; request_id: string; entries: Entry[] })

async function start() {
  const { appLogger } = await import('./appLog')
  return appLogger
}

beforeEach(() => {
  vi.resetModules()
  vi.unstubAllGlobals()
  vi.useFakeTimers({ now: Date.UTC(2026, 4, 1) })
  localStorage.clear()
  // `mockReset` also drops the answers a test has set, so the usual ones have to be given again.
  request.post.mockReset().mockResolvedValue({ success: true, data: { id: 'log1' } })
  request.get.mockReset().mockResolvedValue({ data: { auto_upload_enabled: true } })
})

it('sends the last entries five seconds after an error, and not again for half an hour', async () => {
  const log = await start()
  log.logError('app', 'before the server has been asked')
  // A full minute passes without an upload, since automatic sending waits until the server's
  // setting has been fetched.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(request.post).not.toHaveBeenCalled()

  await log.checkRemoteRequest()
  // With the error these make over 150 entries, of which the upload may carry just the last 100.
  for (let count = 0; count < 150; count++) log.logInfo('app', count)
  log.logError('app', 'broken')
  // 4900 ms and then 200 ms more straddle the delay of 5000 ms, which pins it from both sides.
  await vi.advanceTimersByTimeAsync(4900)
  expect(request.post).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(200)
  expect(sent()[0]).toMatchObject({ trigger: 'auto' })
  expect(sent()[0]?.entries).toHaveLength(100)

  log.logError('app', 'broken again')
  // The pause runs from the first upload: 20 minutes later the new error is still held back, and
  // after 10 more a further error is sent again.
  await vi.advanceTimersByTimeAsync(20 * 60_000)
  expect(request.post).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  log.logError('app', 'and again')
  await vi.advanceTimersByTimeAsync(5000)
  expect(request.post).toHaveBeenCalledTimes(2)
})

it('answers a request of the server with its own and the shell’s entries in order, one upload at a time', async () => {
  // Only the first of the three may come through, with its phone number masked; a time of 0 and an
  // entry that isn't an object are dropped.
  const native = [
    { t: Date.now() - 1000, m: 'native, phone=13800000001' },
    { t: 0, m: 'without a time' },
    'odd',
  ]
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
  vi.stubGlobal('AndroidNativeLog', { getLogs: () => JSON.stringify(native) })
  request.get.mockResolvedValue({ data: { pending_request_id: 'r7' } })
  const log = await start()
  log.logWarn('app', 'own')
  const answered = log.checkRemoteRequest(true)
  // Lets work that is due at once run before the await, which could otherwise hang on the frozen
  // clock.
  await vi.advanceTimersByTimeAsync(0)
  await answered
  expect(sent()[0]).toMatchObject({ trigger: 'remote', request_id: 'r7' })
  // Entries without an origin are shown as the page's own. The native one is a second older and
  // therefore has to come first.
  expect(sent()[0]?.entries.map(({ m, o = 'own' }) => `${o}: ${m}`)).toEqual([
    'native: native, phone=***',
    'own: own',
    'own: 上传诊断日志（remote）',
  ])
  // Both start in the same tick, so the second meets the first one still running. `allSettled`
  // keeps both outcomes, where `Promise.all` would reject as a whole.
  const [first, second] = await Promise.allSettled([log.uploadAppLogs(), log.uploadAppLogs()])
  expect(first).toEqual({ status: 'fulfilled', value: { id: 'log1' } })
  expect(second).toMatchObject({ reason: { message: '正在上传，请稍候' } })
})

it('rates finished calls and leaves out its own', async () => {
  const log = await start()
  const call = { method: 'GET', path: '/rank', requestId: 'q', ms: 120, at: Date.now() }
  log.logApiResponse({ ...call, status: 200 })
  log.logApiResponse({ ...call, status: 200, ms: 3000 })
  log.logApiResponse({ ...call, status: 404 })
  log.logApiResponse({ ...call, status: 502 })
  log.logApiResponse({ ...call, code: 'ERR_NETWORK', message: 'Network Error' })
  // A call to the log's own endpoint must leave no trace: six calls go in and five lines are
  // expected.
  log.logApiResponse({ ...call, status: 200, path: '/app-logs/config' })
  // Storage is written with a delay, so the clock has to move before the entries can be read
  // there.
  await vi.advanceTimersByTimeAsync(4000)
  expect(stored().map(({ l, m }) => `${l} ${m}`)).toEqual([
    'info GET /rank 200 120ms',
    'warn GET /rank 200 3000ms',
    'warn GET /rank 404 120ms',
    'error GET /rank 502 120ms',
    'error GET /rank ERR 120ms ERR_NETWORK Network Error',
  ])
})

it('stays within its room and gives way on a full disk', async () => {
  const log = await start()
  // Aims at two limits at once: 800 entries in memory, and 300,000 characters in storage. The last
  // stored entry being number 899 shows that the newest ones survive.
  for (let count = 0; count < 900; count++) log.logInfo('app', `${count} ${'长'.repeat(600)}`)
  expect(log.getLogCount()).toBe(800)
  await vi.advanceTimersByTimeAsync(4000)
  expect(localStorage.getItem(KEY)?.length).toBeLessThanOrEqual(300_000)
  expect(stored().at(-1)?.m).toMatch(/^899 /)

  const kept = log.getLogCount()
  // From here on each write fails as on a full disk. The log is then expected to drop half of its
  // entries, rounded up in what it keeps: 10 kept and 1 new would leave 6.
  vi.stubGlobal('localStorage', {
    setItem() {
      throw new DOMException('full', 'QuotaExceededError')
    },
  })
  log.logInfo('app', 'newest')
  await vi.advanceTimersByTimeAsync(4000)
  expect(log.getLogCount()).toBe(Math.ceil((kept + 1) / 2))

  // what an automatic upload sends is never given away, and it is sent once
  await log.checkRemoteRequest()
  // Ten errors a minute apart fall within one pause, so a single upload is expected, still with
  // its full 100 entries although storage keeps failing.
  for (let count = 0; count < 10; count++) {
    log.logError('app', 'broken')
    await vi.advanceTimersByTimeAsync(60_000)
  }
  expect(sent().map(({ entries }) => entries.length)).toEqual([100])
})

it('tells of calls that ended before it was there', async () => {
  const log = await start()
  log.installAppLogger()
  const at = Date.now() - 3000
  // Plays a call that ended three seconds ago; its entry must bear the time of the call, not that
  // of the logging.
  for (const heard of listeners)
    heard({ method: 'GET', path: '/rank', requestId: 'q', ms: 5, status: 502, at })
  await vi.advanceTimersByTimeAsync(4000)
  expect(stored()).toContainEqual(expect.objectContaining({ t: at, m: 'GET /rank 502 5ms' }))
})

/*
 * Tests the queue of Bluetooth log lines against a mocked `request.post`: how many lines it keeps,
 * how it splits them and when it sends them. The module is imported anew in each test, since its
 * queue and switches live at module level.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const post = vi.hoisted(() =>
  vi.fn<(path: string, body: { entries: Array<{ m: string }> }) => Promise<object>>(),
)
vi.mock('@/net/http', () => ({ request: { post } }))

beforeEach(() => {
  vi.resetModules()
  vi.useFakeTimers()
  post.mockReset().mockResolvedValue({})
})

const lines = (count: number) => Array.from({ length: count }, (_, line) => String(line))
const sent = () => post.mock.calls.flatMap(([, { entries }]) => entries.map(({ m }) => m))

it('keeps the last 200 lines before a link, sends them in batches, and tries again what got lost', async () => {
  const { queueBleLog, setBleLinkActive, flushBleLogs } = await import('./bleLog')
  lines(250).forEach((line) => queueBleLog(line))
  setBleLinkActive(true, '键盘')
  lines(600).forEach((line) => queueBleLog(line))
  // The first batch fails and stays queued; the timer armed for it sends everything 300 seconds
  // later. 200 lines from before the link and 600 after it make batches of 500 and 300.
  post.mockRejectedValueOnce(new Error('offline'))
  await flushBleLogs()
  post.mockClear()
  await vi.advanceTimersByTimeAsync(300_000)
  expect(post.mock.calls.map(([, { entries }]) => entries.length)).toEqual([500, 300])
  expect(sent()).toEqual([...lines(250).slice(50), ...lines(600)])
})

it('flushes when the link ends, and forgets everything when it is switched off', async () => {
  const { queueBleLog, setBleLinkActive, setBleLogEnabled } = await import('./bleLog')
  setBleLinkActive(true)
  queueBleLog('x'.repeat(600))
  setBleLinkActive(false)
  expect(sent()).toEqual(['x'.repeat(500)])
  await vi.advanceTimersByTimeAsync(0)
  setBleLinkActive(true)
  queueBleLog('lost')
  setBleLogEnabled(false)
  queueBleLog('lost too')
  setBleLogEnabled(true)
  await vi.advanceTimersByTimeAsync(600_000)
  // The one call is the flush at the link's end.
  expect(post).toHaveBeenCalledOnce()
})

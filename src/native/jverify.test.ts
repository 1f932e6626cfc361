/*
 * Tests the token request against a fake Android bridge that answers through a global callback on
 * the window. During a request the service must put its own callback in place, hand answers with
 * other ids on to the earlier one, and restore that one afterwards. The fake clock makes the
 * timeout testable without waiting.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { jverifyService } from './jverify'

type Callback = (id: string, payload?: unknown) => void
const page = window as unknown as Record<string, unknown> & { __jverifyCallback?: Callback }
const earlier = vi.fn()
let requestId = ''
const getToken = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  // Keeps the id the service made up, so that the test can answer under it.
  getToken.mockImplementation((id: string) => (requestId = id))
  page.Capacitor = { getPlatform: () => 'android' }
  page.AndroidJVerification = { getToken }
  page.__jverifyCallback = earlier
  earlier.mockReset()
})
afterEach(() => {
  // Checked after each test, so success, error and timeout alike must restore the callback and
  // leave no timer.
  expect(page.__jverifyCallback).toBe(earlier)
  expect(vi.getTimerCount()).toBe(0)
  vi.useRealTimers()
  delete page.Capacitor
})

it.each([
  [{ token: 'a', loginToken: 'b' }, { token: 'a' }],
  ['{"loginToken":"b"}', { token: 'b' }],
  ['not json', { code: 'no_token', message: '未获取到取号凭证' }],
  [
    { error: '网络异常', code: '2003' },
    { code: '2003', friendlyMessage: '网络异常' },
  ],
])('reads the answer %j, and hands those to others on', async (payload, outcome) => {
  // Catching at once turns a rejection into a plain value, which lets one matcher serve both
  // outcomes.
  const token = jverifyService.getToken().catch((error: unknown) => error)
  page.__jverifyCallback!('somebody else', 'x')
  expect(earlier).toHaveBeenCalledWith('somebody else', 'x')
  page.__jverifyCallback!(requestId, payload)
  expect(await token).toMatchObject(outcome)
})

it('gives up after ten seconds of silence', async () => {
  const token = jverifyService.getToken().catch((error: unknown) => error)
  await vi.advanceTimersByTimeAsync(9999)
  expect(page.__jverifyCallback).not.toBe(earlier)
  await vi.advanceTimersByTimeAsync(1)
  expect(await token).toMatchObject({ code: 'timeout', friendlyMessage: '本机号码认证超时' })
})

it('leaves nothing behind when the bridge throws', async () => {
  getToken.mockImplementation(() => {
    throw new Error('SDK 未初始化')
  })
  await expect(jverifyService.getToken()).rejects.toMatchObject({ friendlyMessage: 'SDK 未初始化' })
})

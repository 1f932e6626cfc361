/*
 * Sends calls through the real `request` client and its interceptors, with a scripted adapter in
 * place of the network, and checks what was sent, how each call settles and which dialogs or
 * notices appear. `backend()` sets the replies and empties `sent` and `meanwhile`, so a test has
 * to fill `meanwhile` after calling it. The store is the real one, so `signIn()` changes the
 * headers of the next call just as a login in the app does. Dialogs, toasts and the router are
 * mocks whose calls are counted.
 */
import { AxiosError, AxiosHeaders, type InternalAxiosRequestConfig } from 'axios'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { alertDialog, confirmDialog } from '@/ui/dialog'
import { showToast } from '@/ui/toast'
import { errorText } from '@/lib/reply'
import { store } from '@/store'
import '@/store/session'
import { onCallFinished, request, type CallError, type CallOptions, type FinishedCall } from './http'

vi.mock('@/ui/dialog', () => ({ alertDialog: vi.fn(), confirmDialog: vi.fn() }))
vi.mock('@/ui/toast', () => ({ showToast: vi.fn() }))
/**
 * Mock factories are moved above the imports, so the router they share has to be created in the
 * hoisted block; a plain constant wouldn't exist yet.
 */
const { router } = vi.hoisted(() => ({ router: { push: vi.fn(async () => undefined) } }))
vi.mock('@/app/router', () => ({ router }))
vi.stubGlobal('fetch', async () => Response.json({ enabled: false }))

/**
 * A tuple is an answer with its status and body; the two words are failures without any response.
 */
type Reply = [status: number, body?: unknown] | 'lost' | 'slow'
let sent: InternalAxiosRequestConfig[] = []
/** What happens while the first call, the second … is on its way. */
let meanwhile: Array<() => void> = []
/**
 * Starts each test's fake time a minute after the previous start, since modules keep their state,
 * including times, from one test to the next.
 */
let clock = Date.now()

/** Answers the calls in turn; the last reply stands for all that follow. */
function backend(...replies: Reply[]) {
  sent = []
  meanwhile = []
  request.defaults.adapter = async (config) => {
    // `sent` doesn't hold this call yet, so its length is the call's index: with two replies,
    // calls 0, 1 and 2 get replies 0, 1 and 1.
    const reply = replies[Math.min(sent.length, replies.length - 1)] ?? 'lost'
    // The headers are copied, so later changes to the live call don't alter what counts as sent.
    sent.push({ ...config, headers: new AxiosHeaders(config.headers) })
    // Runs once the headers are fixed but before the reply: a sign-in placed here overtakes the
    // call.
    meanwhile.shift()?.()
    await new Promise((done) => setTimeout(done, 1))
    if (config.signal?.aborted) throw new AxiosError('canceled', AxiosError.ERR_CANCELED, config)
    if (reply === 'slow') throw new AxiosError('timeout of 5 ms exceeded', AxiosError.ECONNABORTED, config)
    if (reply === 'lost') throw new AxiosError('Network Error', AxiosError.ERR_NETWORK, config)
    const [status, data] = reply
    // A blob's type becomes the content type, which is what the client goes by to spot a web page
    // among binary replies.
    const headers = new AxiosHeaders(data instanceof Blob ? { 'content-type': data.type } : {})
    const response = { status, data, statusText: '', headers, config }
    // The adapter settles the call itself, so the split between success and failure has to be made
    // here.
    if (status < 400) return response
    throw new AxiosError(`Request failed with status code ${status}`, undefined, config, null, response)
  }
}

/**
 * Resolves with the error so that tests can inspect it. Both handlers go into one `then`: a
 * `catch` behind it would also swallow the `expect.fail` of a call that succeeded.
 */
const failure = (options: CallOptions = {}) =>
  request.get('/x', options).then(
    () => expect.fail('the call should have failed'),
    (error: CallError) => error,
  )
const tokens = () => sent.map((call) => call.headers.get('X-Login-Token'))
/**
 * The default time of 0 puts the login far in the past, so a forced logout isn't taken for one
 * that arrives during a fresh login.
 */
const signIn = (id: string, token: string, loginTime = 0) => {
  store.setLoginToken(token)
  store.setUser({ id, name: '魏然', loginTime })
}
const forceLogout: Reply = [
  403,
  { detail: { code: 'FORCE_LOGOUT', message: '已在别处登录', hint: '请改密码' } },
]

// The store has to be reset as well as the storage, and first, so that nothing the logout may
// write survives the clearing.
beforeEach(() => {
  store.logout()
  localStorage.clear()
  sessionStorage.clear()
  // Fake time also moves along with real time, in steps of 5 ms. The adapter's short waits
  // therefore end by themselves, while tests can still jump ahead by seconds.
  vi.useFakeTimers({ now: (clock += 60_000), shouldAdvanceTime: true, advanceTimeDelta: 5 })
  vi.mocked(alertDialog).mockReset().mockResolvedValue(true)
  vi.mocked(confirmDialog).mockReset().mockResolvedValue(false)
  vi.mocked(showToast).mockReset()
  // Keeps the output quiet and records the calls, which the test about secrets in the log reads.
  for (const level of ['error', 'warn', 'info'] as const)
    vi.spyOn(console, level).mockImplementation(() => {})
  // Vitest runs a function returned from `beforeEach` after the test.
  return () => vi.useRealTimers()
})

describe('who is calling', () => {
  it('says everything that is known', async () => {
    backend([200, {}])
    signIn('u1', 'token')
    localStorage.setItem('yunqizhouDeviceModel', '小米 14')
    sessionStorage.setItem('examSession', '{"token":"exam"}')
    await request.get('/x', { headers: { 'X-Request-ID': 'mine' } })
    // Without an ID of its own this call gets a generated one, while the first keeps the caller's.
    await request.get('/x')
    const [first, second] = sent.map((call) => call.headers.toJSON())
    expect(first).toMatchObject({
      'X-Request-ID': 'mine',
      'X-User-ID': 'u1',
      'X-Login-Token': 'token',
      'X-Platform': 'web',
      'X-Client-Channel': 'pc',
      'X-Frontend-Version': '2.0.111',
      'X-Device-Model': '%E5%B0%8F%E7%B1%B3%2014',
      'X-Exam-Session': 'exam',
    })
    expect(first).not.toHaveProperty('X-App-Version')
    // The first call creates and stores the device ID; the second must find it there.
    expect(second?.['X-Device-ID']).toBe(first?.['X-Device-ID'])
    expect(second?.['X-Request-ID']).toMatch(/^\d{13}-[a-z0-9]{1,9}$/)
  })

  // Either mark makes a guest, the user's type or the separate flag, and a guest's stored token
  // stays at home. An unreadable user isn't a guest: only the ID is missing, the token still goes
  // out.
  it.each([
    ['a guest', { user: '{"id":"guest_1","type":"guest"}', loginToken: 't' }, [undefined, undefined]],
    ['an older guest', { user: '{"id":"g"}', isGuest: 'true', loginToken: 't' }, [undefined, undefined]],
    ['an unreadable user', { user: '{"id":', loginToken: 't' }, [undefined, 't']],
  ])('%s', async (_, stored, expected) => {
    backend([200, {}])
    for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value)
    await request.get('/x')
    const headers = sent[0]?.headers
    expect([headers?.get('X-User-ID'), headers?.get('X-Login-Token')]).toEqual(expected)
    expect(headers?.get('X-Device-ID')).toBeTruthy()
  })

  it('parses a large stored user once, and again when it has changed', async () => {
    backend([200, {}])
    signIn('u1', 't')
    const parse = vi.spyOn(JSON, 'parse')
    for (let call = 0; call < 5; call++) await request.get('/x')
    // Other JSON is parsed along the way, so only texts with the user's name count.
    expect(parse.mock.calls.filter(([text]) => text.includes('魏然'))).toHaveLength(1)
    signIn('u2', 't')
    await request.get('/x')
    expect(sent.at(-1)?.headers.get('X-User-ID')).toBe('u2')
  })
})

describe('what a failed call says', () => {
  // `input` repeats what the user typed, which must never reach the log.
  const loc = (field: string) => ({ loc: ['body', field], input: 'geheim' })
  // The last column is the body callers find afterwards. It defaults to the friendly text as
  // `detail`, because the client writes it there; an empty body or a missing response has no place
  // for it and stays as it was.
  it.each<[string, Reply, string | undefined, unknown?]>([
    ['named fields', [422, { detail: [loc('phone')] }], '提交的内容不完整或格式不对，请检查后重试'],
    ['unnamed fields, any status', [400, { detail: [{ msg: 'x' }] }], '请求参数有误，请稍后重试'],
    ['too often, as an object', [429, { detail: { message: '一分钟后再试' } }], '一分钟后再试'],
    ['too often, as a text', [429, { detail: '慢一点' }], '慢一点'],
    ['too often, without a word', [429, ''], '访问过于频繁，请稍后再试', ''],
    ['a time-out', 'slow', '网络较慢，请求超时，请稍后重试', null],
    ['no network', 'lost', '网络连接失败，请检查网络后重试', null],
    ['a guest network', [200, '<!DOCTYPE html><p>连接 Wi-Fi'], '网络连接失败，请检查网络后重试', null],
    ['an ordinary refusal', [404, { detail: '没有这份病历' }], undefined, { detail: '没有这份病历' }],
  ])('%s', async (_, reply, text, body = { detail: text }) => {
    backend(reply)
    const error = await failure()
    expect(error.friendlyMessage).toBe(text)
    // A missing response becomes null, since undefined in the table would bring in the default
    // body.
    expect(error.response?.data ?? null).toEqual(body)
  })

  // The call three seconds after the first notice stays silent, the last one after six seconds
  // gets through. The quiet calls in between must neither show a notice nor hold back the next
  // one.
  it('shows one network notice for a burst, and none for quiet, cancelled or offline calls', async () => {
    backend('lost')
    await Promise.all([failure(), failure()])
    vi.advanceTimersByTime(3000)
    await failure()
    expect(showToast).toHaveBeenCalledTimes(1)
    vi.advanceTimersByTime(3000)
    await failure({ _silentNetworkError: true })
    await failure({ _skipAuthErrorHandling: true })
    await failure({ signal: AbortSignal.abort() })
    // Holds for a single read, so the call after this one counts as online again.
    vi.spyOn(navigator, 'onLine', 'get').mockReturnValueOnce(false)
    await failure()
    expect(showToast).toHaveBeenCalledTimes(1)
    await failure()
    expect(showToast).toHaveBeenCalledTimes(2)
  })

  it('reads the reason of a refused download and resolves downloads as promised', async () => {
    const reason = JSON.stringify({ detail: '文件已过期' })
    // Both kinds of bytes must be turned into the JSON they contain before `detail` can be read.
    backend([410, new Blob([reason])], [410, new TextEncoder().encode(reason).buffer])
    for (const responseType of ['blob', 'arraybuffer'] as const)
      expect((await failure({ responseType })).response?.data?.detail).toBe('文件已过期')
    backend([200, new ArrayBuffer(3)])
    expect(await request.get('/x', { responseType: 'arraybuffer' })).toHaveProperty('byteLength', 3)
    // The requested `responseType` decides whether the whole reply is returned, not the kind of
    // data that came.
    expect(await request.get('/x', { responseType: 'blob' })).toHaveProperty('status', 200)
    backend([200, new Blob(['<html>连接 Wi-Fi'], { type: 'text/html; charset=utf-8' })])
    expect((await failure({ responseType: 'blob' })).friendlyMessage).toBe('网络连接失败，请检查网络后重试')
  })

  it('sends a query that ends in half an emoji', async () => {
    backend([200, {}])
    // The emoji takes two UTF-16 units, so a cut after three units keeps only its first half.
    // `encodeURIComponent` throws on such a half; the client must send the replacement character
    // instead.
    await request.get('/x', { params: { q: '胸痛😀'.slice(0, 3) } })
    expect(request.getUri(sent[0])).toContain(`q=${encodeURIComponent('胸痛\uFFFD')}`)
  })

  it('writes no secret into the log and tells listeners what happened', async () => {
    // The same secret sits in the reply's `input`, the token, the query and the request body, so
    // one search covers all four ways into the log.
    backend([422, { detail: [loc('password')] }], [200, {}])
    signIn('u1', 'geheim')
    const calls: FinishedCall[] = []
    await request.post('/user/login?key=geheim', { password: 'geheim' }).catch(() => undefined)
    // whoever comes first also hears what was before
    const stop = onCallFinished((call) => calls.push(call))
    await request.get('/y')
    await vi.waitFor(() => expect(calls.at(-1)?.path).toBe('/y'))
    stop()
    const logged = [console.error, console.warn, console.info].flatMap((log) => vi.mocked(log).mock.calls)
    // Guards against passing merely because nothing was logged.
    expect(logged.length).toBeGreaterThan(0)
    expect(JSON.stringify([logged, calls])).not.toContain('geheim')
    expect(calls.at(-2)).toMatchObject({ method: 'POST', path: '/user/login', status: 422 })
  })
})

describe('membership', () => {
  const quota: Reply = [403, { detail: { code: 'QUOTA_EXCEEDED', message: '今天练了三次', feature: 'chat' } }]
  const vip: Reply = [403, { detail: { code: 'VIP_REQUIRED', privilege_name: '深度复盘' } }]

  it('is offered once to five refused calls, none of which waits for the answer', async () => {
    backend(quota)
    let decline = () => {}
    // The dialog stays open until `decline()`. If a refused call waited for the answer, the
    // `Promise.all` below would never finish.
    vi.mocked(confirmDialog).mockReturnValueOnce(new Promise((resolve) => (decline = () => resolve(false))))
    const errors = await Promise.all(Array.from({ length: 5 }, () => failure()))
    expect(errors.map((error) => error._quotaHandled)).toEqual([true, true, true, true, true])
    await vi.waitFor(() => expect(confirmDialog).toHaveBeenCalledTimes(1))
    expect(vi.mocked(confirmDialog).mock.calls[0]?.[0]).toMatchObject({
      title: '今日次数已用完',
      body: '今天练了三次\n\n是否前往开通会员？',
    })
    decline()
    // Gives the closed prompt time to clear its mark; until then a further refusal opens nothing.
    await vi.advanceTimersByTimeAsync(10)
    await failure()
    await vi.waitFor(() => expect(confirmDialog).toHaveBeenCalledTimes(2))
  })

  it('is left to callers that ask for it', async () => {
    backend(vip)
    expect(await failure({ _skipVipGate: true })).not.toHaveProperty('_vipHandled')
    // Leaves time for a dialog that opens late, so that its absence means something.
    await vi.advanceTimersByTimeAsync(10)
    expect(confirmDialog).not.toHaveBeenCalled()
    expect(await failure()).toHaveProperty('_vipHandled', true)
    await vi.waitFor(() => expect(confirmDialog).toHaveBeenCalledTimes(1))
    // The refusal has no message, so the text is built from the privilege's name; the button
    // labels are the gate's defaults.
    expect(confirmDialog).toHaveBeenCalledWith({
      title: '深度复盘',
      body: '「深度复盘」为会员专享功能，开通会员即可使用\n\n是否前往开通会员？',
      confirmText: '去开通',
      cancelText: '先不开通',
    })
  })
})

describe('the end of a login', () => {
  const ended: Reply = [401, { detail: '登录已过期' }]

  it('shows one dialog for ten calls, the user already gone', async () => {
    backend(ended)
    signIn('u1', 't')
    let confirm = () => {}
    // Keeps the dialog open, so the checks before `confirm()` show what has happened by then: the
    // login is cleared, but the login page waits for the user.
    vi.mocked(alertDialog).mockReturnValue(new Promise((resolve) => (confirm = () => resolve(true))))
    const errors = await Promise.all(Array.from({ length: 10 }, () => failure()))
    // An empty text keeps ten callers from each showing an error beside the dialog.
    expect(errors.map((error) => errorText(error, '加载失败'))).toEqual(Array(10).fill(''))
    await vi.waitFor(() => expect(alertDialog).toHaveBeenCalledTimes(1))
    expect(vi.mocked(alertDialog).mock.calls[0]?.[0]).toMatchObject({
      title: '登录已失效',
      body: '登录已过期',
    })
    expect([localStorage.getItem('user'), localStorage.getItem('loginToken')]).toEqual([null, null])
    expect(router.push).not.toHaveBeenCalled()
    confirm()
    await vi.waitFor(() =>
      expect(router.push).toHaveBeenCalledExactlyOnceWith({ path: '/login', replace: true }),
    )
  })

  it.each<[string, () => void, CallOptions?]>([
    ['nobody is signed in', () => {}],
    ['a guest', () => store.loginAsGuest()],
    ['the call handles it', () => signIn('u1', 't'), { _skipAuthErrorHandling: true }],
  ])('says nothing when %s', async (_, prepare, options) => {
    // The first call meets the 401, the second the forced logout.
    backend(ended, forceLogout)
    prepare()
    const { user } = store
    await failure(options)
    await failure(options)
    await vi.advanceTimersByTimeAsync(10)
    expect(alertDialog).not.toHaveBeenCalled()
    expect(store.user).toEqual(user)
  })

  it.each<[string, Reply]>([
    ['401', ended],
    ['forced logout', forceLogout],
  ])('leaves a newer login alone: a late %s', async (_, reply) => {
    backend(reply)
    signIn('u1', 'old')
    // Another user signs in while the call is on its way, so the refusal concerns a login that is
    // gone. The call mustn't be repeated either, as it would then run under the wrong account.
    meanwhile = [() => signIn('u2', 'new')]
    await failure()
    // Longer than the 1500 ms pause before a resend, so a late second call would show up in
    // `tokens()`.
    await vi.advanceTimersByTimeAsync(2000)
    expect(alertDialog).not.toHaveBeenCalled()
    expect([store.userId, tokens()]).toEqual(['u2', ['old']])
  })
})

describe('a forced logout', () => {
  it('is mended by the current token when a login has overtaken the call', async () => {
    backend(forceLogout, [200, { rows: 3 }])
    signIn('u1', 'old')
    meanwhile = [() => signIn('u1', 'new')]
    expect(await request.post('/x', { text: '主诉：胸痛' })).toEqual({ rows: 3 })
    expect(tokens()).toEqual(['old', 'new'])
    // Both sends must share request ID and body: the ID is kept when already set, and the
    // serialised body must not be encoded a second time.
    expect(new Set(sent.map((one) => `${one.headers.get('X-Request-ID')} ${one.data}`)).size).toBe(1)
    expect(alertDialog).not.toHaveBeenCalled()
  })

  it('waits for a login in progress and sends three times at most', async () => {
    backend(forceLogout)
    signIn('u1', 'old')
    // Marks a login as begun ten seconds ago and still running.
    localStorage.setItem('loginGraceStart', String(Date.now() - 10_000))
    let resent = 0
    // `resent` first holds the time of the second send, then the gap up to the third.
    meanwhile = [() => signIn('u1', 'new'), () => (resent = Date.now()), () => (resent = Date.now() - resent)]
    // "old" is refused and replaced by "new" at once. That is the current token when refused, so
    // the client waits 1500 ms; this login lands within the wait, and the third send carries
    // "newer". After that both retries are used up.
    setTimeout(() => signIn('u1', 'newer'), 1400)
    await failure()
    expect(tokens()).toEqual(['old', 'new', 'newer'])
    expect(resent).toBeGreaterThanOrEqual(1500)
    expect(alertDialog).not.toHaveBeenCalled()
  })

  it('is tried once more right after a login, then ignored', async () => {
    backend(forceLogout)
    // The token sent is already the stored one, so only the retry for a fresh login applies: two
    // sends, and the user stays.
    signIn('u1', 't', Date.now())
    await failure()
    expect([sent.length, store.userId]).toEqual([2, 'u1'])
  })

  it('ends the login otherwise', async () => {
    backend(forceLogout)
    // Six seconds are enough for the login to count as settled, so nothing is resent.
    signIn('u1', 't', Date.now() - 6000)
    await failure()
    await vi.waitFor(() => expect(alertDialog).toHaveBeenCalled())
    // Matching the whole list of calls also proves that there was just one dialog.
    expect(vi.mocked(alertDialog).mock.calls).toMatchObject([[{ body: '已在别处登录\n\n请改密码' }]])
    expect(store.user).toBeNull()
    expect(sent).toHaveLength(1)
  })
})

it('sends a form as a form', async () => {
  backend([200, {}])
  const form = new FormData()
  form.append('file', new Blob(['x']))
  await request.post('/upload', form)
  // axios serialises the data after the request interceptors, so the content type cleared there
  // decides what arrives here.
  expect(sent[0]?.data).toBeInstanceOf(FormData)
})

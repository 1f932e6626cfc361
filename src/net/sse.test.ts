/*
 * Feeds streamSSE and readSseFrames from a stubbed fetch whose chunks, status and ending each test
 * chooses, then compares the callbacks made as well as the result. `backend` has to be called anew
 * before each run, because its body can be read only once. Display frames come only when a test
 * calls `paint`; otherwise the gathered text is delivered by the flush when reading ends. The
 * cases cover cuts inside frames, refusals, silence, stopping, the fallback and the release of
 * connections.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { readSseFrames, streamAuthHeaders, streamSSE, type StreamFrame } from './sse'

const encode = (text: string) => new TextEncoder().encode(text)
const frame = (fields: object) => `data: ${JSON.stringify(fields)}\n\n`
const delta = (text: string) => frame({ type: 'delta', text })

/**
 * What follows the last chunk: a proper end, a network error, or an open connection on which
 * nothing more comes.
 */
type Ending = 'close' | 'break' | 'hang'
let paint = () => {}
/** The page has let go of the connection. */
const released = vi.fn<() => void>()

/** Answers the next stream with these chunks. */
function backend(chunks: Array<string | Uint8Array>, ending: Ending = 'close', status = 200) {
  let at = 0
  const body = new ReadableStream<Uint8Array>({
    pull(stream) {
      const chunk = chunks[at++]
      if (chunk) stream.enqueue(typeof chunk === 'string' ? encode(chunk) : chunk)
      else if (ending === 'close') stream.close()
      else if (ending === 'break') stream.error(new TypeError('network error'))
    },
    cancel: released,
  })
  const fetch = vi.fn<typeof globalThis.fetch>(async (_, options) => {
    // Like the real fetch, rejects when the signal has aborted beforehand.
    options?.signal?.throwIfAborted()
    return new Response(body, { status })
  })
  vi.stubGlobal('fetch', fetch)
  return fetch
}

/** Runs a stream and returns every call it made and its result or failure. */
async function run(fallback?: () => Promise<string>, signal?: AbortSignal, silence?: number) {
  const calls: unknown[][] = []
  const options = {
    onDelta: (...given: unknown[]) => calls.push(['delta', ...given]),
    onDone: (...given: unknown[]) => calls.push(['done', ...given]),
    onError: (...given: unknown[]) => calls.push(['error', ...given]),
    fallback,
    silence,
  }
  // Turns a rejection into a plain object, so that a refusal can be compared like a result.
  const result = await streamSSE('/ask', { question: '哪里痛' }, options, signal).catch(
    ({ message, status, detail }: Record<string, unknown>) => ({ message, status, detail }),
  )
  return { calls, result }
}

beforeEach(() => {
  released.mockReset()
  let drawing: FrameRequestCallback | undefined
  // Keeps only the latest callback. The id must not be 0, which `gather` takes for "no frame
  // requested".
  vi.stubGlobal('requestAnimationFrame', (draw: FrameRequestCallback) => ((drawing = draw), 1))
  vi.stubGlobal('cancelAnimationFrame', () => (drawing = undefined))
  paint = () => drawing?.(0)
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {})
  return () => vi.unstubAllGlobals()
})

it('reads the same answer wherever the network cuts it', async () => {
  const done = { type: 'done', finished: true }
  // The comment, the lone event line and the broken JSON must pass without a trace. The Chinese
  // characters take three bytes and the emoji four, so some cuts fall inside a character.
  const recorded = encode(
    `: ping\n\nevent: x\n\ndata: {oops\n\n${delta('我肚子')}${delta('疼😣')}${frame(done)}`,
  )
  // One delta for two frames: nothing is painted here, so the flush delivers both together.
  const expected = {
    calls: [
      ['delta', '我肚子疼😣', '我肚子疼😣'],
      ['done', '我肚子疼😣', done],
    ],
    result: { ok: true, text: '我肚子疼😣' },
  }
  for (let cut = 1; cut < recorded.length; cut++) {
    backend([recorded.slice(0, cut), recorded.slice(cut)])
    expect(await run(), `cut at byte ${cut}`).toEqual(expected)
  }
})

it('calls the page once per display frame', async () => {
  // The connection stays open, because the end of an answer would flush the text without a display
  // frame.
  backend([...Array.from({ length: 40 }, () => delta('字')), delta('尾')], 'hang')
  const onDelta = vi.fn<(piece: string, text: string) => void>()
  void streamSSE('/ask', null, { onDelta })
  // Time enough to read all 41 pieces, which must still be waiting afterwards.
  await new Promise((done) => setTimeout(done, 20))
  expect(onDelta).not.toHaveBeenCalled()
  paint()
  expect(onDelta.mock.calls).toEqual([['字'.repeat(40) + '尾', '字'.repeat(40) + '尾']])
})

describe('an answer that does not come as hoped', () => {
  const refused = (status: number) => ({ message: `bad response ${status}`, status, detail: '不行' })
  // The outcome when the fallback answers: no delta, and `done` without a frame.
  const saved = { calls: [['done', '好', undefined]], result: { ok: true, text: '好' } }
  const failed = (error: string, text = '', calls: unknown[][] = []) => ({
    calls: [...calls, ['error', error, text]],
    result: { ok: false, text, error },
  })
  const reason = [JSON.stringify({ detail: '不行' })]
  const some = ['delta', '我', '我']

  // Each row gives the backend's behaviour, the outcome without a fallback and the outcome with
  // one. A 403 is the same in both, as only 404 and statuses from 500 up are worth a second try,
  // and so is everything that had already brought text. "\r\n\r\n" contains no "\n\n", so that
  // frame never comes out and the answer counts as closed empty. In the error frame, its own text
  // replaces what was gathered, and the delta behind it goes unread.
  it.each<[string, Parameters<typeof backend>, object, object]>([
    ['404', [reason, 'close', 404], { calls: [], result: refused(404) }, saved],
    ['502', [reason, 'close', 502], { calls: [], result: refused(502) }, saved],
    ['403', [reason, 'close', 403], { calls: [], result: refused(403) }, { calls: [], result: refused(403) }],
    ['closed empty', [[]], failed('连接中断，请重试'), saved],
    ['foreign line ends', [['data: {"type":"done"}\r\n\r\n']], failed('连接中断，请重试'), saved],
    ['lost before any text', [[], 'break'], failed('网络异常，请重试'), saved],
    [
      'lost after some text',
      [[delta('我')], 'break'],
      failed('网络异常，请重试', '我', [some]),
      failed('网络异常，请重试', '我', [some]),
    ],
    [
      'closed after some text',
      [[delta('我')]],
      { calls: [some, ['done', '我', undefined]], result: { ok: true, text: '我' } },
      { calls: [some, ['done', '我', undefined]], result: { ok: true, text: '我' } },
    ],
    [
      'an error frame',
      [[delta('我'), frame({ type: 'error', text: '我肚' }), delta('晚')], 'hang'],
      failed('生成失败', '我肚', [some]),
      failed('生成失败', '我肚', [some]),
    ],
  ])('%s', async (_, answer, alone, withFallback) => {
    backend(...answer)
    expect(await run()).toEqual(alone)
    backend(...answer)
    expect(await run(async () => '好')).toEqual(withFallback)
    // A fallback that brings nothing or rejects must leave the same outcome as having none.
    for (const useless of [async () => '', () => Promise.reject(new Error('x'))]) {
      backend(...answer)
      expect(await run(useless)).toEqual(alone)
    }
  })

  it.each([
    ['before any text', [], []],
    ['after some text', [delta('我')], [some]],
  ])('stopped %s', async (_, chunks, calls) => {
    const fetch = backend(chunks, 'hang')
    const stop = new AbortController()
    const running = run(async () => '好', stop.signal)
    await vi.waitFor(() => expect(fetch).toHaveBeenCalled())
    // Lets the chunk be read first, so that the stop falls in the middle of the answer.
    await new Promise((done) => setTimeout(done, 5))
    stop.abort()
    // Stopping is the caller's own doing: neither `onError` nor the fallback is called, but text
    // already read is still delivered.
    expect(await running).toEqual({
      calls,
      result: { ok: false, text: calls.length ? '我' : '', error: 'aborted' },
    })
  })

  it('says nothing more when stopped while the fallback is under way', async () => {
    backend([], 'close', 502)
    const stop = new AbortController()
    // Stops the call and answers all the same; the answer must be dropped.
    const late = async () => (stop.abort(), '好')
    expect(await run(late, stop.signal)).toEqual({
      calls: [],
      result: { ok: false, text: '', error: 'aborted' },
    })
  })
})

it.each<Ending>(['break', 'hang'])(
  'keeps a finished answer when the connection ends with a %s',
  async (ending) => {
    // After the done frame streamSSE reads on for up to 3,000 ms, which a hanging connection uses
    // up. Advancing by 5,000 passes that without a real wait. The late delta is read in that time
    // but must not change the text.
    vi.useFakeTimers()
    backend([delta('好'), frame({ type: 'done' }), delta('晚')], ending)
    const running = run(async () => '别的')
    await vi.advanceTimersByTimeAsync(5000)
    vi.useRealTimers()
    expect(await running).toEqual({
      calls: [
        ['delta', '好', '好'],
        ['done', '好', { type: 'done' }],
      ],
      result: { ok: true, text: '好' },
    })
    // a browser has six connections for the whole app
    expect(released).toHaveBeenCalledTimes(ending === 'hang' ? 1 : 0)
  },
)

it.each([
  ['before any text', [], ''],
  ['after some text', [delta('我')], '我'],
])('gives up an answer that falls silent %s, and asks nobody a second time', async (_, chunks, text) => {
  // With a silence limit of 20 ms the connection is given up by its timer, not by the caller, so
  // the result is a network error and not "aborted".
  backend(chunks, 'hang')
  const fallback = vi.fn(async () => '好')
  const { result } = await run(fallback, undefined, 20)
  expect(result).toEqual({ ok: false, text, error: '网络异常，请重试' })
  expect(fallback).not.toHaveBeenCalled()
  expect(released).toHaveBeenCalledOnce()
})

it('asks no other endpoint than the one that is named', async () => {
  const fetch = backend([])
  // The path is checked inside the try, so a bad one gives a failed result instead of a rejection.
  expect(await streamSSE('/library/books/../ask')).toMatchObject({ ok: false })
  expect(fetch).not.toHaveBeenCalled()
})

it('ends the reading with the loop', async () => {
  const cancelled = vi.fn<() => void>()
  const body = new ReadableStream({
    start: (stream) => stream.enqueue(encode(delta('一') + delta('二'))),
    cancel: cancelled,
  })
  const seen: StreamFrame[] = []
  for await (const one of readSseFrames(new Response(body))) {
    seen.push(one)
    // Leaving the loop runs the generator's finally block, which cancels the reader. The second
    // frame arrived in the same chunk and is dropped.
    break
  }
  expect(seen).toEqual([{ type: 'delta', text: '一' }])
  expect(cancelled).toHaveBeenCalled()
})

it('says who is calling, without creating a device id', () => {
  // A guest gets neither a user id nor a login token header, although a token is stored. The
  // missing device id shows that none is made up on the way.
  localStorage.setItem('user', '{"id":"guest_1","type":"guest"}')
  localStorage.setItem('loginToken', 't')
  expect(Object.keys(streamAuthHeaders())).toEqual([
    'Content-Type',
    'X-Platform',
    'X-Client-Channel',
    'X-Request-ID',
  ])
  localStorage.setItem('user', '{"id":"u1"}')
  localStorage.setItem('yunqizhouDeviceId', 'd')
  expect(streamAuthHeaders()).toMatchObject({ 'X-User-ID': 'u1', 'X-Login-Token': 't', 'X-Device-ID': 'd' })
})

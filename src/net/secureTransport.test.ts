/*
 * Runs the real request client against a backend played by the axios adapter, which holds the RSA
 * private key and so sees both what travelled and what was meant. A test hands pageWith a
 * handshake reply and a list of answers. The client is loaded afresh and seals its calls; the
 * adapter opens each one, records it and answers under the key that came with it. The cases cover
 * sealed calls, files, repeated calls, spoiled replies, the fall back to plain bodies and the
 * limits on waiting for the handshake.
 */
import { AxiosError, AxiosHeaders } from 'axios'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { aesGcmDecrypt, aesGcmEncrypt, arrayBufferToBase64, base64ToArrayBuffer } from './secureTransport'

const RSA = {
  name: 'RSA-OAEP',
  hash: 'SHA-256',
  modulusLength: 2048,
  publicExponent: new Uint8Array([1, 0, 1]),
}
/**
 * Shared by all tests: what has to be new for each of them is the client's module state, not the
 * key pair.
 */
const pair = await crypto.subtle.generateKey(RSA, true, ['encrypt', 'decrypt'])
const publicKey = arrayBufferToBase64(await crypto.subtle.exportKey('spki', pair.publicKey))

/**
 * What the backend saw of one call. `plain` is null both for a sealed call without a body and for
 * a call that came unsealed; `wrapped` tells the two apart.
 */
interface Received {
  type: unknown
  wrapped: unknown
  data: unknown
  plain: string | null
}

type Answer = { status?: number; body: unknown; spoiled?: boolean; sealed?: boolean }

/** A page life of its own whose backend holds the private key. */
async function pageWith(handshake: typeof fetch, ...answers: Answer[]) {
  // The handshake is kept in module variables, so without the reset a test would go on with the
  // key or the refusal of the one before. The import has to come after it.
  vi.resetModules()
  vi.stubGlobal('fetch', vi.fn(handshake))
  const { request } = await import('./http')
  const received: Received[] = []
  let calls = 0
  request.defaults.adapter = async (config) => {
    const wrapped = config.headers.get('X-Enc-Key') as string | undefined
    // Opening one call may take longer than the next one.
    const at = calls++
    // A call beyond the end of the list gets status 200 and an empty object.
    const { status = 200, body, sealed = true, spoiled } = answers[at] ?? { body: {} }
    const text = JSON.stringify(body)
    const response = { status, data: text, statusText: '', headers: new AxiosHeaders(), config }
    let plain = null
    if (wrapped) {
      const raw = await crypto.subtle.decrypt(RSA, pair.privateKey, base64ToArrayBuffer(wrapped))
      const key = await crypto.subtle.importKey('raw', raw, 'AES-GCM', true, ['encrypt', 'decrypt'])
      const envelope = config.data ? JSON.parse(config.data as string) : null
      plain = envelope && (await aesGcmDecrypt(key, envelope.iv, envelope.data))
      if (sealed) {
        const { iv, data } = await aesGcmEncrypt(key, text)
        // "!" is no base64 character, so the spoiled reply already fails while it is decoded.
        response.data = JSON.stringify({ iv, data: spoiled ? data.replace(/^./, '!') : data })
        response.headers.set('X-Encrypted', '1')
      }
    }
    // Stored under the number taken before the first await, so the list keeps the order of
    // arrival.
    received[at] = { type: config.headers.get('X-Encrypted'), wrapped, data: config.data, plain }
    if (status < 400) return response
    // An adapter decides itself which statuses reject, so the refusal must be thrown here, with
    // the response attached.
    throw new AxiosError(`Request failed with status code ${status}`, undefined, config, null, response)
  }
  return { request, received }
}

const asked: typeof fetch = async () => Response.json({ enabled: true, public_key: publicKey })

beforeEach(() => {
  localStorage.clear()
  for (const level of ['error', 'warn', 'info'] as const)
    vi.spyOn(console, level).mockImplementation(() => {})
  // Vitest runs a function returned from beforeEach after the test.
  return () => vi.unstubAllGlobals()
})

describe('with a key', () => {
  it('seals bodies, opens replies and asks for the key once', async () => {
    const { request, received } = await pageWith(
      asked,
      { body: { rows: 1 } },
      { body: 'plain', sealed: false },
    )
    const replies = await Promise.all([request.get('/x'), request.post('/x', { complaint: '胸痛' })])
    // Whichever is sealed first goes first.
    expect(replies).toEqual(expect.arrayContaining([{ rows: 1 }, 'plain']))
    // An empty string counts as no body: the call carries a key but no envelope, and is recorded
    // as null.
    await request.post('/x', '')
    await request.post('/x', '已经是文字')
    const bodies = received.map(({ plain }) => plain)
    expect(bodies.slice(0, 2)).toEqual(expect.arrayContaining([null, '{"complaint":"胸痛"}']))
    expect(bodies.slice(2)).toEqual([null, '已经是文字'])
    // Calls without a body are marked as well, since their replies need a key too.
    expect(received.map(({ type }) => type)).toEqual(['1', '1', '1', '1'])
    expect(new Set(received.map(({ wrapped }) => wrapped)).size).toBe(4)
    expect(fetch).toHaveBeenCalledTimes(1)
  })

  it('leaves files as they are, both ways', async () => {
    const { request, received } = await pageWith(asked)
    await request.post('/x', new FormData())
    // These two have no body; the response type alone keeps them plain.
    await request.get('/x', { responseType: 'blob' })
    await request.get('/x', { responseType: 'arraybuffer' })
    expect(received.map(({ wrapped }) => wrapped)).toEqual([undefined, undefined, undefined])
  })

  it('seals a call that is sent again anew, and reads sealed refusals', async () => {
    const detail = { code: 'FORCE_LOGOUT' }
    const { request, received } = await pageWith(asked, { status: 403, body: { detail } }, { body: '收到' })
    localStorage.setItem('user', JSON.stringify({ id: 'u1', loginTime: Date.now() }))
    expect(await request.post('/x', { complaint: '胸痛' })).toBe('收到')
    // The second sending must start from the kept plain text. Sealing `call.data` again would put
    // the first envelope inside another, and the backend would read that here.
    expect(received.map(({ plain }) => plain)).toEqual(['{"complaint":"胸痛"}', '{"complaint":"胸痛"}'])
    expect(received[0]?.wrapped).not.toBe(received[1]?.wrapped)
  })

  it('refuses a reply that does not open', async () => {
    const { request } = await pageWith(asked, { body: { rows: 1 }, spoiled: true })
    await expect(request.get('/x')).rejects.toMatchObject({ code: 'ERR_BAD_RESPONSE' })
  })
})

describe('stays plain', () => {
  // The number counts the warnings. A 404 with a JSON body just lacks `enabled` and is no failure;
  // the other three throw inside the handshake and warn once.
  it.each<[string, typeof fetch, number]>([
    ['when the backend has no such thing', async () => Response.json({ detail: 'x' }, { status: 404 }), 0],
    ['when a page answers', async () => new Response('<html>'), 1],
    ['when the key is none', async () => Response.json({ enabled: true, public_key: 'AAAA' }), 1],
    [
      'when nothing answers in time',
      (_, options) =>
        new Promise((__, reject) => options?.signal?.addEventListener('abort', () => reject(new Error('x')))),
      1,
    ],
  ])('%s', async (_, handshake, warnings) => {
    // Shortens the limit to 5 ms, while the spy still shows that ten seconds were asked for.
    const timeout = vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => {
      const limit = new AbortController()
      setTimeout(() => limit.abort(), 5)
      return limit.signal
    })
    const { request, received } = await pageWith(handshake, { body: 1 })
    expect(await request.post('/x', { a: 1 })).toBe(1)
    expect(received).toMatchObject([{ type: undefined, data: '{"a":1}' }])
    expect(console.warn).toHaveBeenCalledTimes(warnings)
    expect(timeout).toHaveBeenCalledWith(10_000)
  })
})

it('keeps no call longer than the call allows', async () => {
  const { request, received } = await pageWith(() => new Promise(() => {}))
  const leaving = new AbortController()
  const calls = [request.get('/x', { timeout: 20 }), request.get('/x', { signal: leaving.signal })]
  // Collected before the abort, so that neither rejection is left without a handler.
  const outcomes = Promise.allSettled(calls)
  leaving.abort()
  expect(await outcomes).toMatchObject([
    { reason: { code: 'ECONNABORTED', friendlyMessage: '网络较慢，请求超时，请稍后重试' } },
    { reason: { code: 'ERR_CANCELED' } },
  ])
  // Neither call reached the adapter: both ended while waiting for the handshake.
  expect(received).toEqual([])
})

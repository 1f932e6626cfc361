/*
 * Seals the bodies of axios calls with AES-GCM, under a new key per call that travels in a header,
 * wrapped with the backend's RSA key. The first call starts the handshake, and its outcome stays
 * in shared state for as long as the module lives. encryptRequestConfig waits for it, swaps the
 * body for an envelope and leaves the key on the call, where isEncryptedResponse and
 * decryptResponseBody find it when the reply comes. If the handshake or the sealing fails, the
 * body goes out plain; a reply that doesn't open rejects.
 */
import { AxiosError, CanceledError, type InternalAxiosRequestConfig } from 'axios'

/** Encrypts the bodies of REST calls when the backend asks for it. It never stops a call. */

interface SecureEnvelope {
  iv: string
  data: string
}

/**
 * Bounds the handshake itself; a call with a shorter timeout gives up earlier.
 */
const HANDSHAKE_LIMIT_MS = 10_000
const RSA = { name: 'RSA-OAEP', hash: 'SHA-256' }

export const secureTransportState = {
  ready: false,
  enabled: false,
  publicKey: null as CryptoKey | null,
}

/**
 * A failed handshake is kept too: shakeHands catches its errors, so the promise resolves with
 * `enabled` false and isn't tried again.
 */
let handshake: Promise<typeof secureTransportState> | undefined

/** Asks the backend once per page life whether it wants encrypted bodies. */
export const ensureHandshake = () => (handshake ??= shakeHands())

async function shakeHands() {
  const state = secureTransportState
  try {
    if (hasWebCrypto()) {
      const reply = await fetch('/api/security/handshake', {
        headers: { 'Content-Type': 'application/json' },
        cache: 'no-store',
        signal: AbortSignal.timeout(HANDSHAKE_LIMIT_MS),
      })
      // The status isn't looked at. A JSON error body has no `enabled` and leads to plain calls
      // without a warning; HTML fails to parse and lands in the catch.
      const { enabled, public_key: key } = (await reply.json()) as { enabled?: boolean; public_key?: string }
      if (enabled === true && key) state.publicKey = await importServerPublicKey(key)
      // Follows the imported key, so `enabled` can't be true without one.
      state.enabled = Boolean(state.publicKey)
    }
  } catch (error) {
    console.warn('[secureTransport] handshake failed, fallback to plaintext:', messageOf(error))
  }
  // Means that the handshake is over, not that it succeeded.
  state.ready = true
  return state
}

/** The handshake goes on for other calls when this one has waited for as long as it may. */
function handshakeFor(call: InternalAxiosRequestConfig) {
  // As in axios, a timeout of 0 means no limit.
  const { timeout = 0, signal } = call
  const begun = performance.now()
  return new Promise<typeof secureTransportState>((resolve, reject) => {
    const late = () =>
      reject(new AxiosError(`timeout of ${timeout}ms exceeded`, AxiosError.ECONNABORTED, call))
    const leave = () => reject(new CanceledError(undefined, call))
    const timer = timeout ? setTimeout(late, timeout) : undefined
    // A signal that has already aborted sends no further event, so its flag must be read.
    if (signal?.aborted) leave()
    signal?.addEventListener?.('abort', leave)
    // Needs no catch, as ensureHandshake doesn't reject. After `late` or `leave` the resolve has
    // no effect.
    void ensureHandshake().then((state) => {
      clearTimeout(timer)
      signal?.removeEventListener?.('abort', leave)
      // The wait counts against the call's own limit: of 20,000 ms, a wait of 3,000 leaves 17,000.
      // It stays at 1 or more because 0 would switch the limit off.
      if (timeout) call.timeout = Math.max(1, timeout - (performance.now() - begun))
      resolve(state)
    })
  })
}

/** Encrypts a call under a key of its own; a call sent again gets a new one. */
export async function encryptRequestConfig(call: InternalAxiosRequestConfig) {
  const { enabled, publicKey } = await handshakeFor(call)
  // On a repeated call `data` already holds the old envelope, so the kept plain text goes first.
  const body: unknown = call.__plainData ?? call.data
  if (!enabled || !publicKey || isRawBody(body) || isFile(call.responseType)) return call
  try {
    const key = await generateAesKey()
    const wrapped = await wrapAesKey(publicKey, key)
    if (body !== undefined && body !== null && body !== '') {
      call.__plainData = typeof body === 'string' ? body : JSON.stringify(body)
      call.data = await aesGcmEncrypt(key, call.__plainData)
    } else {
      // The key is still sent without a body, so that the reply can be sealed.
      call.data = undefined
    }
    call.headers.set({ 'X-Encrypted': '1', 'X-Enc-Key': wrapped, 'Content-Type': 'application/json' })
    call.__aesKey = key
  } catch (error) {
    console.warn('[secureTransport] encrypt request failed, sending plaintext:', messageOf(error))
    // Headers and key may stem from an earlier sending of the same call. Left in place, they would
    // announce a plain body as sealed.
    call.headers.delete(['X-Encrypted', 'X-Enc-Key'])
    call.data = body
    delete call.__aesKey
  }
  return call
}

const isFile = (type?: string) => type === 'blob' || type === 'arraybuffer'

export const isEncryptedResponse = (headers: object, call: InternalAxiosRequestConfig) =>
  Boolean(call.__aesKey) &&
  Object.entries(headers).some(([name, value]) => name.toLowerCase() === 'x-encrypted' && value === '1')

/** Opens a reply under the key of the call it answers; fails when it doesn't open. */
export async function decryptResponseBody(call: InternalAxiosRequestConfig, body: unknown): Promise<unknown> {
  const { iv, data } = body as SecureEnvelope
  const text = await aesGcmDecrypt(call.__aesKey as CryptoKey, iv, data)
  // Only the parsing is caught, so a failed decryption reaches the caller. Text that isn't JSON
  // comes back as it is.
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

export const hasWebCrypto = () => Boolean(globalThis.crypto?.subtle)

export const importServerPublicKey = (base64: string) =>
  crypto.subtle.importKey('spki', base64ToArrayBuffer(base64), RSA, false, ['encrypt'])

/**
 * Must be extractable, because wrapAesKey exports it.
 */
export const generateAesKey = () =>
  crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, true, ['encrypt', 'decrypt'])

export async function wrapAesKey(publicKey: CryptoKey, key: CryptoKey) {
  return arrayBufferToBase64(
    await crypto.subtle.encrypt(RSA, publicKey, await crypto.subtle.exportKey('raw', key)),
  )
}

export async function aesGcmEncrypt(key: CryptoKey, text: string): Promise<SecureEnvelope> {
  // GCM must not use an iv twice under one key. It is no secret and travels in the envelope.
  const iv = crypto.getRandomValues(new Uint8Array(12))
  const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text))
  return { iv: arrayBufferToBase64(iv.buffer), data: arrayBufferToBase64(data) }
}

/**
 * GCM checks its tag first: a wrong key or a changed byte rejects instead of giving garbled text.
 */
export async function aesGcmDecrypt(key: CryptoKey, iv: string, data: string) {
  const algorithm = { name: 'AES-GCM', iv: base64ToArrayBuffer(iv) }
  return new TextDecoder().decode(await crypto.subtle.decrypt(algorithm, key, base64ToArrayBuffer(data)))
}

export const base64ToArrayBuffer = (base64: string) =>
  Uint8Array.from(atob(base64), (character) => character.charCodeAt(0)).buffer

export function arrayBufferToBase64(buffer: ArrayBuffer) {
  const bytes = new Uint8Array(buffer)
  let text = ''
  // a call with all bytes as arguments would overflow the stack
  for (let at = 0; at < bytes.length; at += 0x8000)
    text += String.fromCharCode(...bytes.subarray(at, at + 0x8000))
  // Encoded in one go: 0x8000 isn't divisible by 3, so chunks encoded singly would leave padding
  // inside the text.
  return btoa(text)
}

/** Bodies that travel as they are. */
export const isRawBody = (body: unknown) =>
  body instanceof FormData ||
  body instanceof Blob ||
  body instanceof ArrayBuffer ||
  ArrayBuffer.isView(body) ||
  body instanceof URLSearchParams

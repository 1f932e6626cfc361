import {
  constants,
  createCipheriv,
  createDecipheriv,
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  privateDecrypt,
  randomBytes,
  type KeyObject,
} from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import type { MiddlewareHandler } from 'hono'
import { refuse } from './refuse'
import { besideWorld } from './world'

/** Bodies travel in envelopes when the server was started with SECURE_TRANSPORT=1. */
export const secured = process.env.SECURE_TRANSPORT === '1'

interface Envelope {
  iv: string
  data: string
}

let known: KeyObject | undefined

/** Open pages keep their copy of the public key over a restart, so it lives as long as the world. */
function privateKey() {
  if (known) return known
  const file = besideWorld('transport-key.pem')
  if (file && existsSync(file)) return (known = createPrivateKey(readFileSync(file)))
  known = generateKeyPairSync('rsa', { modulusLength: 2048 }).privateKey
  if (file) writeFileSync(file, known.export({ type: 'pkcs8', format: 'pem' }), { mode: 0o600 })
  return known
}

/** Base64 of the key that pages wrap theirs with. */
export const publicKey = () =>
  createPublicKey(privateKey()).export({ type: 'spki', format: 'der' }).toString('base64')

const unwrap = (wrapped: string) =>
  privateDecrypt(
    { key: privateKey(), padding: constants.RSA_PKCS1_OAEP_PADDING, oaepHash: 'sha256' },
    Buffer.from(wrapped, 'base64'),
  )

const TAG = 16

function open(key: Buffer, { iv, data }: Envelope) {
  const sealed = Buffer.from(data, 'base64')
  const cipher = createDecipheriv('aes-256-gcm', key, Buffer.from(iv, 'base64'), { authTagLength: TAG })
  cipher.setAuthTag(sealed.subarray(-TAG))
  return Buffer.concat([cipher.update(sealed.subarray(0, -TAG)), cipher.final()])
}

function seal(key: Buffer, text: string): Envelope {
  const iv = randomBytes(12)
  const cipher = createCipheriv('aes-256-gcm', key, iv)
  const data = Buffer.concat([cipher.update(text, 'utf8'), cipher.final(), cipher.getAuthTag()])
  return { iv: iv.toString('base64'), data: data.toString('base64') }
}

/** Opens an encrypted request for everything behind it and answers it in an envelope under the same key. */
export function secureTransport(): MiddlewareHandler {
  return async (c, next) => {
    const wrapped = c.req.header('x-enc-key')
    if (!wrapped || c.req.header('x-encrypted') !== '1') return next()
    let key: Buffer
    try {
      key = unwrap(wrapped)
      const { url, method, headers } = c.req.raw
      const sealed = await c.req.raw.text()
      if (sealed)
        c.req.raw = new Request(url, { method, headers, body: open(key, JSON.parse(sealed) as Envelope) })
    } catch {
      return refuse(400, '加密的请求无法打开')
    }
    await next()
    if (!c.res.headers.get('content-type')?.includes('json')) return
    const envelope = JSON.stringify(seal(key, await c.res.text()))
    const headers = new Headers(c.res.headers)
    headers.set('X-Encrypted', '1')
    headers.delete('Content-Length')
    c.res = new Response(envelope, { status: c.res.status, headers })
  }
}

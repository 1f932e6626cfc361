/*
 * Tells clients whether secured is on, and hands out the public key only if it is.
 */
import type { Hono } from 'hono'
import { publicKey, secured } from '../core/secure'

export default function security(api: Hono) {
  api.get('/security/handshake', (c) =>
    c.json(secured ? { enabled: true, public_key: publicKey(), key_id: 'local' } : { enabled: false }),
  )
}

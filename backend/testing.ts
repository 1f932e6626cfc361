import { beforeEach, vi } from 'vitest'
import { app } from './core/app'
import { openWorld } from './core/world'

/** The backend with a fresh world for each test. Nobody is signed in at first. */
export function backend() {
  let identity: Record<string, string> = {}

  beforeEach(() => {
    vi.spyOn(console, 'log').mockReturnValue()
    identity = {}
    openWorld(null)
  })

  /** Calls a path under "/api", or one of the control road; with a body it posts, unless told otherwise. */
  const send = async (path: string, body?: object, method = body ? 'POST' : 'GET', headers = {}) =>
    app.request(path.startsWith('/__control') ? path : `/api${path}`, {
      method,
      headers: {
        ...(body instanceof FormData ? {} : { 'Content-Type': 'application/json' }),
        ...identity,
        ...headers,
      },
      body: body instanceof FormData ? body : body && JSON.stringify(body),
    })
  const call = async <Reply = Record<string, unknown>>(path: string, body?: object, method?: string) =>
    (await (await send(path, body, method)).json()) as Reply

  /** Goes on as somebody else: a phone number, or "guest". */
  async function signIn(phone: string) {
    identity = {}
    if (phone === 'guest') return
    const { user, loginToken } = await call<{ user: { id: string }; loginToken: string }>(
      '/__control/session',
      { phone },
    )
    identity = { 'X-User-ID': user.id, 'X-Login-Token': loginToken }
  }

  return { send, call, signIn }
}

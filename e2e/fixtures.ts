import { spawn, type ChildProcess } from 'node:child_process'
import { expect, test as base, type Page } from '@playwright/test'
import type { Fault, LoggedRequest } from '../backend/core/control'
import { GUEST_ID, signIn } from '../scripts/browser.mjs'
import { freePort } from '../scripts/port.mjs'
import { OUT_DIR } from './build'

export { expect } from '@playwright/test'

/** The backend's control road. */
export class Control {
  constructor(readonly base: string) {}

  private async send<T>(method: string, path: string, body?: unknown, identity = {}): Promise<T> {
    const reply = await fetch(this.base + path, {
      method,
      // the server ends an idle connection just when a test uses it again
      headers: { 'Content-Type': 'application/json', Connection: 'close', ...identity },
      body: body === undefined ? undefined : JSON.stringify(body),
    })
    if (!reply.ok) throw new Error(`${method} ${path}: ${reply.status} ${await reply.text()}`)
    return (await reply.json()) as T
  }
  private call = <T>(method: string, path: string, body?: unknown) =>
    this.send<T>(method, `/__control${path}`, body)

  reset = () => this.call('POST', '/reset')
  /** Replaces everything that these tables hold: `world({ coupons: [coupon({ id: 'old' })] })`. */
  world = (tables: Record<string, Array<{ id: string }>>) => this.call('POST', '/world', tables)
  /** Parameters with which a page shows 林知远 something, by the name of its route. */
  examples = () => this.call<Record<string, Record<string, string>>>('GET', '/examples')

  /** Calls the backend as somebody on another device: a phone number or "guest". */
  as(who: string, headers: Record<string, string> = {}) {
    const identity = async () => {
      if (who === 'guest') return {}
      const { user, loginToken } = await this.session({ phone: who, channel: 'app' })
      return { 'X-User-ID': String(user.id), 'X-Login-Token': loginToken }
    }
    const signedIn = identity()
    const by =
      (method: string) =>
      async <T = Record<string, unknown>>(path: string, body?: object) =>
        this.send<T>(method, `/api${path}`, body, { ...(await signedIn), ...headers })
    return { get: by('GET'), post: by('POST'), put: by('PUT'), delete: by('DELETE') }
  }

  session = (account: { phone?: string; username?: string; channel?: string }) =>
    this.call<{ user: Record<string, unknown>; loginToken: string }>('POST', '/session', account)
  fault = (fault: Fault) => this.call('POST', '/fault', fault)
  heal = () => this.call('DELETE', '/fault')
  reply = (reply: { text: string; pieces?: number; everyMs?: number }) => this.call('POST', '/reply', reply)
  notify = (userId: string, notification: Record<string, unknown>) =>
    this.call<{ notification: { id: string } }>('POST', '/notify', { userId, notification })
  kick = (userId: string, channel?: string) => this.call('POST', '/kick', { userId, channel })
  sms = async (phone: string) => (await this.call<{ text: string }>('GET', `/sms/${phone}`)).text
  requests = async (path?: string) => {
    const { requests } = await this.call<{ requests: LoggedRequest[] }>('GET', '/requests')
    return path ? requests.filter((request) => request.path === path) : requests
  }
}

/** Demo accounts by the phone number that signs them in. */
export const LIN = '13800000001'
export const STUDENT = '13800000002'
/** The same people by the id that their records carry. */
export const LIN_ID = 'u1001'
export const STUDENT_ID = 'u1002'
export { GUEST_ID }

/** A server of its own; another port when somebody took the first one before it was up. */
async function serve(env: Record<string, string>, tries = 3): Promise<[Control, ChildProcess]> {
  const port = await freePort()
  const server = spawn('node', ['scripts/vite.mjs', 'preview', '--bypass-lock', '--outDir', OUT_DIR], {
    env: { ...process.env, ...env, PORT: String(port), LOCAL_CONTROL: '1', LOCAL_WORLD: 'memory' },
    stdio: ['ignore', 'ignore', 'inherit'],
  })
  while (server.exitCode === null) {
    const up = await fetch(`http://localhost:${port}/version.json`).catch(() => null)
    if (up?.ok) return [new Control(`http://localhost:${port}`), server]
    await new Promise((done) => setTimeout(done, 100))
  }
  if (tries > 1) return serve(env, tries - 1)
  throw new Error('the server did not start')
}

interface Worker {
  server: Control
  serverEnv: Record<string, string>
}

interface Fixtures {
  /** Opens the app as on a new phone; else consent and guide lie behind the test. */
  firstStart: boolean
  control: Control
  /** Signs in by phone number, as "guest" or "nobody", before the first page opens. */
  as: (who: string) => Promise<void>
  /** Uncaught errors and unhandled rejections of the page; a test that leaves any fails. */
  pageErrors: string[]
}

export const test = base.extend<Fixtures, Worker>({
  serverEnv: [{}, { scope: 'worker', option: true }],

  server: [
    async ({ serverEnv }, use) => {
      const [control, server] = await serve(serverEnv)
      await use(control)
      server.kill()
    },
    { scope: 'worker', timeout: 90_000 },
  ],

  baseURL: ({ server }, use) => use(server.base),

  firstStart: [false, { option: true }],

  context: async ({ context, firstStart }, use) => {
    if (!firstStart)
      await context.addInitScript(() => {
        localStorage.setItem('yunqizhou_privacy_consent', '1')
        localStorage.setItem('yunqizhou_onboarding_completed', 'true')
      })
    await use(context)
  },

  control: [
    async ({ server }, use) => {
      await server.reset()
      await use(server)
      const unknown = (await server.requests()).filter((request) => request.unknown)
      if (unknown.length)
        throw new Error(`no route for ${unknown.map(({ method, path }) => `${method} ${path}`).join(', ')}`)
    },
    { auto: true },
  ],

  as: async ({ context, server }, use) => {
    await use((who) => signIn(context, server.base, who))
  },

  pageErrors: [
    async ({ page }, use) => {
      const errors: string[] = []
      page.on('pageerror', (error) => errors.push(error.message))
      await use(errors)
      if (errors.length) throw new Error(`errors in the page: ${errors.join(' | ')}`)
    },
    { auto: true },
  ],
})

/** The path the app shows, without its origin. */
export const pathOf = (page: Page) => new URL(page.url()).pathname

interface Router {
  getRoutes(): Array<{ path: string; name?: unknown; redirect?: unknown }>
  push(path: string): Promise<unknown>
  resolve(path: string): {
    meta: { building?: boolean }
    matched: Array<{ components?: Record<string, unknown> | null }>
  }
}

declare global {
  interface Window {
    appRouter: Router
  }
}

/** Leads the open app to another page and waits until it has arrived. */
export async function go(page: Page, path: string) {
  await page.evaluate((to) => {
    void window.appRouter.push(to).then(() => document.body.setAttribute('data-arrived', to))
  }, path)
  // a page that was loaded afresh on the way has no mark
  const place = () =>
    page.evaluate(() => document.body.getAttribute('data-arrived') ?? location.pathname).catch(() => '')
  await expect.poll(place, path).toBe(path)
}

/** One finger, as the browser gets it from a touch screen. With `ms` it took so long, however busy the machine is. */
export async function swipe(page: Page, y: number, dx: number, dy = 0, ms?: number) {
  const client = await page.context().newCDPSession(page)
  const begun = Date.now() / 1000
  const touch = (type: string, x?: number, way = 0) =>
    client.send('Input.dispatchTouchEvent', {
      type: type as 'touchStart',
      touchPoints: x === undefined ? [] : [{ x, y: y + dy * way }],
      timestamp: ms && begun + (way * ms) / 1000,
    })
  const from = 195 - dx / 2
  await touch('touchStart', from)
  for (let step = 1; step <= 12; step++) {
    await touch('touchMove', from + (dx * step) / 12, step / 12)
    await page.waitForTimeout(16)
  }
  await touch('touchEnd', undefined, 1)
  await client.detach()
}

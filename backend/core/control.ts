/*
 * Lets tests steer the running server: reset or replace its data, open sessions, order failures
 * and read what was called. The routes of `control` fill or empty lists held in this module, and
 * `watchCalls` applies them to each call that passes through it, logging the call on the way.
 * `reveal` is the entrance for other code, which leaves texts here for a test to fetch. The log,
 * the faults and the texts live in memory, so a restart loses them.
 */
import { Hono, type Context, type MiddlewareHandler } from 'hono'
import type { ContentfulStatusCode } from 'hono/utils/http-status'
import { loginUser, openSession } from './callers'
import { kick, notify, type NewNotification } from './channel'
import { examples } from './examples'
import { people } from './people'
import { orderedReplies, pause } from './replies'
import { refuse } from './refuse'
import { replaceTable } from './table'
import { schedule } from './tasks'
import { DAY } from './time'
import { resetWorld, saved } from './world'

export interface Fault {
  /** Path under "/api"; a "*" at its end takes every path that begins so. */
  path: string
  /**
   * Upper or lower case; left out, the fault takes every method.
   */
  method?: string
  /**
   * Left out, the fault stays until faults are cleared or the world is reset.
   */
  times?: number
  /** Only this part of the calls, by chance. */
  share?: number
  /**
   * Without it the call still reaches its real handler, after any delay.
   */
  status?: number
  body?: unknown
  delayMs?: number
  /** Breaks a stream off after so many frames. */
  cutAfter?: number
}

export interface LoggedRequest {
  method: string
  path: string
  query: Record<string, string>
  headers: Record<string, string>
  body: unknown
  /**
   * Stays 0 while the call is still being answered.
   */
  status: number
  /** No area answers this path. */
  unknown: boolean
}

/** The control road, for tests: off unless the server was started with LOCAL_CONTROL=1. */
export const controlled = process.env.LOCAL_CONTROL === '1'

/**
 * Searched in the order they were added; the first that fits wins.
 */
let faults: Fault[] = []
let requests: LoggedRequest[] = []
const readable = new Map<string, string>()

/** Lets tests read what only a person would see: the text of a picture or of a message. */
export function reveal(kind: 'captcha' | 'sms', id: string, text: string) {
  if (controlled) readable.set(`${kind}:${id}`, text)
}

function takeFault(method: string, path: string) {
  const fault = faults.find(
    (one) =>
      (!one.method || one.method.toUpperCase() === method) &&
      Math.random() < (one.share ?? 1) &&
      (one.path.endsWith('*') ? path.startsWith(one.path.slice(0, -1)) : path === one.path),
  )
  // Counts down in the stored fault itself: with `times` 2 the first hit leaves 1, the second
  // leaves 0 and drops it.
  if (fault && fault.times !== undefined && --fault.times <= 0) faults = faults.filter((one) => one !== fault)
  return fault
}

async function bodyOf(c: Context) {
  if (!c.req.header('content-type')?.includes('json')) return null
  // Reads a copy, because a body can be read only once and the handler still needs it. Bodies that
  // aren't JSON, such as uploads, are logged as null without being read; broken JSON is logged as
  // plain text.
  const text = await c.req.raw.clone().text()
  try {
    return JSON.parse(text || 'null') as unknown
  } catch {
    return text
  }
}

/** Logs every call and lets ordered faults happen. */
export const watchCalls: MiddlewareHandler = async (c, next) => {
  if (!controlled) return next()
  // "/api/orders/7" becomes "/orders/7", the form in which faults name their paths.
  const path = c.req.path.replace(/^\/api/, '')
  const entry: LoggedRequest = {
    method: c.req.method,
    path,
    query: c.req.query(),
    headers: c.req.header(),
    body: await bodyOf(c),
    status: 0,
    unknown: false,
  }
  // Logged before the answer, so a call that hangs is visible too; the same object gets its status
  // at the end.
  requests.push(entry)
  const fault = takeFault(c.req.method, path)
  // The delay comes before the status, so a fault can be both slow and failing.
  if (fault?.delayMs) await pause(fault.delayMs)
  // Compared with undefined because 0 frames is a valid order.
  if (fault?.cutAfter !== undefined) c.set('cutAfter', fault.cutAfter)
  // `next` isn't called here, so an ordered failure changes no data.
  if (fault?.status) {
    c.res = c.json(fault.body ?? { detail: '服务暂时不可用' }, fault.status as ContentfulStatusCode)
  } else {
    await next()
  }
  entry.status = c.res.status
  entry.unknown = c.res.status === 501
}

export const control = new Hono()
  .post('/reset', async (c) => {
    faults = []
    // Emptied in place, since this array belongs to another module that holds the same reference.
    orderedReplies.length = 0
    requests = []
    readable.clear()
    resetWorld()
    await saved()
    return c.json({ ok: true })
  })
  .post('/world', async (c) => {
    const tables = await c.req.json<Record<string, Array<{ id: string }>>>()
    // Each key is a table's name and its rows take the place of that table's; tables that aren't
    // named are left alone.
    for (const [name, rows] of Object.entries(tables)) replaceTable(name, rows)
    schedule()
    await saved()
    return c.json({ ok: true })
  })
  .get('/examples', (c) => c.json(examples))
  .post('/session', async (c) => {
    const { phone, username, channel = 'pc' } = await c.req.json<Record<string, string>>()
    // The phone decides when both are sent.
    const person = people.all().find((one) => (phone ? one.phone === phone : one.username === username))
    if (!person) return refuse(404, '没有这个账号')
    // These fields are taken out so that they appear only under their camelCase names below; the
    // rest passes unchanged.
    const { ad_enabled, apk_force, ios_force, organization_id, ...shown } = loginUser(person)
    const loginTime = Date.now()
    const user = {
      id: person.id,
      ...shown,
      type: 'user',
      organizationId: organization_id,
      adEnabled: ad_enabled,
      apkForce: apk_force,
      iosForce: ios_force,
      loginTime,
      expireTime: loginTime + 30 * DAY,
    }
    const loginToken = openSession(person, channel)
    await saved()
    return c.json({ user, loginToken })
  })
  .get('/:kind{captcha|sms}/:id', (c) => {
    // The same key that `reveal` builds, kind and id joined by a colon.
    const text = readable.get(`${c.req.param('kind')}:${c.req.param('id')}`)
    return text ? c.json({ text }) : refuse(404, '没有可读的内容')
  })
  .post('/fault', async (c) => {
    faults.push(await c.req.json<Fault>())
    return c.json({ ok: true })
  })
  .delete('/fault', (c) => {
    faults = []
    return c.json({ ok: true })
  })
  .post('/reply', async (c) => {
    const {
      text = '',
      pieces = 10,
      everyMs = 20,
    } = await c.req.json<{
      text?: string
      pieces?: number
      everyMs?: number
    }>()
    orderedReplies.push({ text, pieces, everyMs })
    return c.json({ ok: true })
  })
  .post('/notify', async (c) => {
    const { userId, notification } = await c.req.json<{ userId: string; notification: NewNotification }>()
    const sent = notify(userId, notification)
    await saved()
    return c.json({ notification: sent })
  })
  .post('/kick', async (c) => {
    const { userId, channel } = await c.req.json<{ userId: string; channel?: string }>()
    kick(userId, channel)
    return c.json({ ok: true })
  })
  .get('/requests', (c) => c.json({ requests }))

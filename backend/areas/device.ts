/*
 * Takes in what the app reports: push tokens, usage events, ad events and its logs. Push devices
 * are tied to the signed-in user and can be withdrawn, whereas the other three are stamped by
 * `report` and go through `keep` with a limit on their number. Log entries lie in a separate file,
 * so a log's row and its file have to be given up together.
 */
import type { Context, Hono } from 'hono'
import { dropFile, keep, keepFile, nextId, now, refuse, signedIn, table, whoIsCalling } from '../core'

interface PushDevice {
  /** The push service's token of the device. */
  id: string
  channel: string
  platform: string
  apns_production?: boolean
  user_id: string
}

interface Report {
  id: string
  /**
   * Null where the caller is not signed in, as ad events and logs are accepted from such callers
   * too.
   */
  user_id: string | null
  received_at: string
}

interface LogUpload extends Report {
  trigger: string
  note: string
  request_id: string | null
  meta: object
  /** Address of the entries. */
  file: string
}

const devices = table<PushDevice>('pushDevices', () => [])
const usage = table<Report & { event: string; ts: number; extra: object }>('usageEvents', () => [])
const adEvents = table<Report & { event: object }>('adEvents', () => [])
const logs = table<LogUpload>('appLogs', () => [])

const report = (c: Context, kind: string): Report => ({
  id: nextId(kind),
  user_id: whoIsCalling(c).user?.id ?? null,
  received_at: now(),
})

export default function device(api: Hono) {
  api.post('/push/register', async (c) => {
    const { id } = signedIn(c)
    const body = await c.req.json<Record<string, unknown>>()
    // Either name is accepted for the token. `??` passes over null and undefined but not an empty
    // string, so an empty `push_token` is refused even if `registration_id` is filled.
    const token = body.push_token ?? body.registration_id
    if (typeof token !== 'string' || !token) return refuse.invalid('push_token')
    // a device belongs to whoever signed in on it last
    devices.put({
      id: token,
      channel: String(body.channel ?? 'jpush'),
      platform: String(body.platform ?? ''),
      ...(typeof body.apns_production === 'boolean' && { apns_production: body.apns_production }),
      user_id: id,
    })
    return c.json({ success: true })
  })

  api.post('/push/unregister', async (c) => {
    const { id } = signedIn(c)
    const { push_token, platform } = await c.req.json<{ push_token?: string; platform?: string }>()
    // With a token just that device goes, and just if it belongs to the caller. Without one, all
    // the caller's devices of the given platform go.
    for (const known of devices.all())
      if (known.user_id === id && (push_token ? known.id === push_token : known.platform === platform))
        devices.remove(known.id)
    return c.json({ success: true })
  })

  api.post('/track', async (c) => {
    signedIn(c)
    const { event, ts, extra = {} } = await c.req.json<{ event?: string; ts?: number; extra?: object }>()
    if (!event) return refuse.invalid('event')
    keep(usage, 1000, { ...report(c, 'use'), event, ts: ts ?? Date.now(), extra })
    return c.json({ success: true })
  })

  api.post('/ad-events', async (c) => {
    const { events } = await c.req.json<{ events?: object[] }>()
    if (!Array.isArray(events)) return refuse.invalid('events')
    // `report` is called once per event, so that each gets an id of its own.
    keep(adEvents, 1000, ...events.map((event) => ({ ...report(c, 'ad'), event })))
    return c.json({ success: true, data: { received: events.length } })
  })

  api.get('/app-logs/config', (c) =>
    c.json({ success: true, data: { auto_upload_enabled: true, ble_log_enabled: true } }),
  )

  api.post('/app-logs/upload', async (c) => {
    const { trigger, note, request_id, meta, entries } = await c.req.json<
      Partial<LogUpload> & { entries?: object[] }
    >()
    if (!Array.isArray(entries)) return refuse.invalid('entries')
    const received = report(c, 'log')
    // Must run before `keep`, while the old rows can still tell their files. With 20 logs stored,
    // `slice(0, -19)` yields the oldest one, and the new upload makes it 20 again; with 19 or
    // fewer nothing is dropped.
    for (const { file } of logs.all().slice(0, -19)) dropFile(file)
    keep(logs, 20, {
      ...received,
      trigger: trigger ?? 'manual',
      note: note ?? '',
      request_id: request_id ?? null,
      meta: meta ?? {},
      file: keepFile(Buffer.from(JSON.stringify(entries)), 'application/json'),
    })
    return c.json({ success: true, data: { id: received.id, count: entries.length } })
  })
}

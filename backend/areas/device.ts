import type { Context, Hono } from 'hono'
import { keep, nextId, refuse, signedIn, slice, whoIsCalling } from '../core'

interface PushDevice {
  token: string
  channel: string
  platform: string
  apns_production?: boolean
  user_id: string
}

interface Report {
  user_id: string | null
  received_at: string
}

interface LogUpload extends Report {
  id: string
  trigger: string
  note: string
  request_id: string | null
  meta: object
  entries: object[]
}

const devices = slice<PushDevice[]>('pushDevices', () => [])
const usage = slice<Array<Report & { event: string; ts: number; extra: object }>>('usageEvents', () => [])
const adEvents = slice<Array<Report & { event: object }>>('adEvents', () => [])
const logs = slice<LogUpload[]>('appLogs', () => [])

const report = (c: Context): Report => ({
  user_id: whoIsCalling(c).user?.id ?? null,
  received_at: new Date().toISOString(),
})

const without = (gone: (device: PushDevice) => boolean) => {
  const staying = devices().filter((device) => !gone(device))
  devices().splice(0, Infinity, ...staying)
}

export default function device(api: Hono) {
  api.post('/push/register', async (c) => {
    const { id } = signedIn(c)
    const body = await c.req.json<Record<string, unknown>>()
    const token = body.push_token ?? body.registration_id
    if (typeof token !== 'string' || !token) return refuse.invalid('push_token')
    // a device belongs to whoever signed in on it last
    without((known) => known.token === token)
    devices().push({
      token,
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
    without(
      (known) =>
        known.user_id === id && (push_token ? known.token === push_token : known.platform === platform),
    )
    return c.json({ success: true })
  })

  api.post('/track', async (c) => {
    signedIn(c)
    const { event, ts, extra = {} } = await c.req.json<{ event?: string; ts?: number; extra?: object }>()
    if (!event) return refuse.invalid('event')
    keep(usage(), 1000, { ...report(c), event, ts: ts ?? Date.now(), extra })
    return c.json({ success: true })
  })

  api.post('/ad-events', async (c) => {
    const { events } = await c.req.json<{ events?: object[] }>()
    if (!Array.isArray(events)) return refuse.invalid('events')
    const received = report(c)
    keep(adEvents(), 1000, ...events.map((event) => ({ ...received, event })))
    return c.json({ success: true, data: { received: events.length } })
  })

  api.get('/app-logs/config', (c) =>
    c.json({ success: true, data: { auto_upload_enabled: true, ble_log_enabled: true } }),
  )

  api.post('/app-logs/upload', async (c) => {
    const { trigger, note, request_id, meta, entries } = await c.req.json<Partial<LogUpload>>()
    if (!Array.isArray(entries)) return refuse.invalid('entries')
    const id = nextId('log')
    keep(logs(), 20, {
      ...report(c),
      id,
      trigger: trigger ?? 'manual',
      note: note ?? '',
      request_id: request_id ?? null,
      meta: meta ?? {},
      entries,
    })
    return c.json({ success: true, data: { id, count: entries.length } })
  })
}

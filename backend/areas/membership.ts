import type { Hono } from 'hono'
import { isMember, keep, refuse, signedIn, slice, type Person } from '../core'

const DAY = 24 * 3_600_000

/** A step on somebody's way to a membership, and the feature that led there. */
interface FunnelEvent {
  user_id: string
  stage: string
  feature: string
  at: string
}

const funnel = slice<FunnelEvent[]>('membershipFunnel', () => [])

export function membershipStatus(person: Person) {
  const end = isMember(person) ? person.member_until : null
  return {
    is_vip: Boolean(end),
    expire_at: end,
    remaining_days: end ? Math.floor((Date.parse(end) - Date.now()) / DAY) : 0,
  }
}

export default function area(api: Hono) {
  api.get('/membership/status', (c) => c.json({ success: true, data: membershipStatus(signedIn(c)) }))

  api.post('/membership/funnel-event', async (c) => {
    const { id } = signedIn(c)
    const { stage, feature = '' } = await c.req.json<Partial<FunnelEvent>>()
    if (!stage) return refuse.invalid('stage')
    keep(funnel(), 1000, { user_id: id, stage, feature, at: new Date().toISOString() })
    return c.json({ success: true })
  })
}

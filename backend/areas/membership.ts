/*
 * Tells signed-in users whether they are members and which privileges they have, and records the
 * steps that lead people to a membership. The status is derived from the person's end date on each
 * request, so nothing has to be updated when it passes.
 */
import type { Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { MemberAccess, MembershipStatus } from '@/api/membership'
import { DAY, isMember, keep, nextId, now, refuse, reply, signedIn, table, type Person } from '../core'
import { privilegesOf } from '../model/privileges'

/** A step on somebody's way to a membership, and the feature that led there. */
interface FunnelEvent {
  id: string
  user_id: string
  stage: string
  feature: string
  at: string
}

const funnel = table<FunnelEvent>('membershipFunnel', () => [])

export function membershipStatus(person: Person) {
  // A lapsed member gets null instead of the old date. Days are rounded down: 36 hours left give
  // 1, and the last 24 hours give 0 while `is_vip` is still true.
  const end = isMember(person) ? person.member_until : null
  return {
    is_vip: Boolean(end),
    expire_at: end,
    remaining_days: end ? Math.floor((Date.parse(end) - Date.now()) / DAY) : 0,
  }
}

export default function area(api: Hono) {
  api.get('/membership/status', (c) =>
    reply<ApiResult<MembershipStatus>>(c, { success: true, data: membershipStatus(signedIn(c)) }),
  )

  api.get('/membership/access', (c) => {
    const person = signedIn(c)
    const keys = c.req.query('keys')?.split(',')
    return reply<ApiResult<MemberAccess>>(c, {
      success: true,
      data: { is_vip: isMember(person), privileges: privilegesOf(person, keys) },
    })
  })

  api.post('/membership/funnel-event', async (c) => {
    const { id } = signedIn(c)
    const { stage, feature = '' } = await c.req.json<Partial<FunnelEvent>>()
    if (!stage) return refuse.invalid('stage')
    // The user is taken from the sign-in, not from the body.
    keep(funnel, 1000, { id: nextId('step'), user_id: id, stage, feature, at: now() })
    return c.json({ success: true })
  })
}

import type { Hono } from 'hono'
import { isMember, signedIn, type Person } from '../core'

const DAY = 24 * 3_600_000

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
}

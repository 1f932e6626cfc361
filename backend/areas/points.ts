/*
 * Tells signed-in users their points, with a balance worked out on request and not stored.
 */
import type { Hono } from 'hono'
import type { PointsAccount as ToldAccount } from '@/api/point'
import { LIN, STUDENT, reply, signedIn, table } from '../core'

interface PointsAccount {
  /** The user's. */
  id: string
  total_earned: number
  total_spent: number
}

export const pointsAccounts = table<PointsAccount>('pointsAccounts', () => [
  { id: LIN, total_earned: 1560, total_spent: 300 },
  { id: STUDENT, total_earned: 180, total_spent: 0 },
])

export default function area(api: Hono) {
  api.get('/points/account', (c) => {
    // Whoever has no account gets zeros instead of an error. Earning 1560 and spending 300 leaves
    // 1260.
    const { total_earned = 0, total_spent = 0 } = pointsAccounts.get(signedIn(c).id) ?? {}
    return reply<ToldAccount>(c, { total_earned, total_spent, balance: total_earned - total_spent })
  })
}

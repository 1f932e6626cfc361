import type { Hono } from 'hono'
import { LIN, STUDENT, signedIn, slice } from '../core'

interface PointsAccount {
  total_earned: number
  total_spent: number
}

export const pointsAccounts = slice<Record<string, PointsAccount>>('pointsAccounts', () => ({
  [LIN]: { total_earned: 1560, total_spent: 300 },
  [STUDENT]: { total_earned: 180, total_spent: 0 },
}))

export default function area(api: Hono) {
  api.get('/points/account', (c) => {
    const account = pointsAccounts()[signedIn(c).id] ?? { total_earned: 0, total_spent: 0 }
    return c.json({ ...account, balance: account.total_earned - account.total_spent })
  })
}

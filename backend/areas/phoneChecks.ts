import type { Hono } from 'hono'
import type { PhoneVerifyStatus } from '@/api/user'
import { LIN, reply, signedIn, table, type Person } from '../core'

/** Who has proved which number; a changed number is to be proved again. */
export const phoneChecks = table<{ id: string; phone: string }>('phoneChecks', () => [
  { id: LIN, phone: '13800000001' },
])

export const phoneVerified = ({ id, phone }: Person) => Boolean(phone) && phoneChecks.get(id)?.phone === phone

export default function area(api: Hono) {
  api.get('/user/phone-verify/status', (c) =>
    reply<PhoneVerifyStatus>(c, { verified: phoneVerified(signedIn(c)) }),
  )
}

/*
 * Tells whether the signed-in person also administers something, and lets them enter as an
 * administrator. Both paths look the person up in the `administrators` table by their own id.
 * Entering needs an entry there and a verified phone, the same two facts that the first path
 * reports, so a page can know beforehand whether entering will work.
 */
import { randomUUID } from 'node:crypto'
import type { Hono } from 'hono'
import type { AdminIdentity, AdminRecord } from '@/api/adminIdentity'
import { HOUR, LIN, refuse, reply, signedIn, table } from '../core'
import { maskPhone, phoneVerified } from './phoneChecks'

/** People who also administer something at their organisation. */
const administrators = table<{ id: string; department: string; role: string }>('administrators', () => [
  { id: LIN, department: '心内科', role: 'department_admin' },
])

export default function area(api: Hono) {
  api.get('/user/admin-identity', (c) => {
    const user = signedIn(c)
    const found = administrators.get(user.id)
    return reply<AdminIdentity>(c, {
      has_admin: Boolean(found),
      identity: found ? { ...found, organization_name: user.organization_name } : null,
      phone_verified: phoneVerified(user),
    })
  })

  api.post('/user/admin-identity/enter', (c) => {
    const user = signedIn(c)
    const { department, role } = administrators.get(user.id) ?? refuse(403, '您没有管理员身份')
    // Checked again here, as nothing obliges a caller to ask for the identity first.
    if (!phoneVerified(user)) return refuse(403, '请先完成号码认证')
    // The session id is new on every call and isn't stored here. The session is said to end 12
    // hours from now.
    return reply<{ admin: AdminRecord }>(c, {
      admin: {
        id: `adm_${user.id}`,
        username: user.username,
        role,
        organization_id: user.organization_id,
        organization_name: user.organization_name,
        department,
        session_id: randomUUID(),
        session_expires_at: new Date(Date.now() + 12 * HOUR).toISOString(),
        session_client: 'mobile',
        login_phone_masked: maskPhone(user.phone),
      },
    })
  })
}

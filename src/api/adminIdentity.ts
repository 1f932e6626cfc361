/*
 * Looks up the admin identity tied to the current user and enters it, which yields the admin's
 * record.
 */
import { get, post, type Id } from './call'

export interface AdminIdentity {
  has_admin: boolean
  identity?: unknown
  phone_verified?: boolean
}

export interface AdminRecord {
  id: Id
  username: string
  role: string
  organization_id?: Id | null
  organization_name?: string
  department?: string
  session_id?: string
  session_expires_at?: string
  session_client?: string
  login_phone_masked?: string
}

export const adminIdentityAPI = {
  get: () => get<AdminIdentity>('/user/admin-identity'),
  // The client is fixed as "mobile" in the body; callers pass nothing.
  enter: () => post<{ admin: AdminRecord }>('/user/admin-identity/enter', { client: 'mobile' }),
}

import { userAPI, type UserProfile } from '@/api/user'
import { limited } from '@/lib/limited'
import { store } from '@/store'
import { patchSessionUser } from '@/store/session'
import type { SessionUser } from '@/store/types'

/** What a profile says about the stored user; a field that it leaves out stays as it was. */
export function sessionFieldsOf(profile: UserProfile, user: SessionUser | null): Partial<SessionUser> {
  const fields = {
    name: profile.name,
    display_name: profile.display_name,
    phone: profile.phone,
    avatar: profile.avatar,
    organization_name: profile.organization_name,
    organizationId: profile.organization_id,
    adEnabled: profile.ad_enabled,
    apkForce: profile.apk_force,
    iosForce: profile.ios_force,
    department: profile.department,
  }
  const given = Object.entries(fields).filter(([, value]) => (value ?? null) !== null)
  const list = (name: 'secretary_ids' | 'secretary_names' | 'departments') => {
    const value = profile[name]
    return Array.isArray(value) ? value : (user?.[name] ?? [])
  }
  return {
    ...Object.fromEntries(given),
    secretary_ids: list('secretary_ids'),
    secretary_names: list('secretary_names'),
    departments: list('departments'),
    secretary_name: profile.secretary_name ?? '',
  }
}

/** Brings the stored user up to date with the server. */
export async function syncProfile() {
  const { userId } = store
  if (!userId) return
  try {
    const { success, data } = await limited(() => userAPI.getProfile(userId))
    if (success && data) patchSessionUser(userId, sessionFieldsOf(data, store.user as SessionUser | null))
  } catch {
    // what is known stays
  }
}

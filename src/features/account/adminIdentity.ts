import { reactive, watch } from 'vue'
import { adminIdentityAPI, type AdminRecord } from '@/api/adminIdentity'
import { ADMIN_CACHE_KEY } from '@/lib/adminCache'
import { limited } from '@/lib/limited'
import { local, session } from '@/lib/storage'
import { store } from '@/store'
import { userTicket } from '@/store/userTicket'

const ADMIN_BASE = '/admin/'
const PREF_KEY = 'yunqizhouIdentity'
const ADMIN_STORE_KEY = 'adm:admin'
const BOOTED_KEY = 'identityBooted'

type Identity = 'student' | 'admin'

interface IdentityPref {
  /** The identity used last. */
  last: Identity
  startup: 'last' | Identity
  /** The app's user who opened the stored administrator session. */
  user_id?: string
}

/** What the administrators' console reads. */
type AdminSession = AdminRecord & { login_at: string }

const cached = local.read<object>(ADMIN_CACHE_KEY)

/** Whether the signed-in user also works as an administrator. */
export const adminIdentity = reactive({
  loaded: false,
  hasAdmin: Boolean(cached),
  identity: cached as unknown,
  phoneVerified: true,
})

export async function loadAdminIdentity() {
  const same = userTicket()
  try {
    const { has_admin, identity = null, phone_verified } = await limited(adminIdentityAPI.get)
    if (!same()) return
    adminIdentity.hasAdmin = has_admin
    adminIdentity.identity = identity
    adminIdentity.phoneVerified = phone_verified !== false
    if (has_admin) local.write(ADMIN_CACHE_KEY, identity)
    else local.remove(ADMIN_CACHE_KEY)
  } catch {
    // what was known last stays
  } finally {
    adminIdentity.loaded = true
  }
}

export function clearAdminIdentityCache() {
  local.remove(ADMIN_CACHE_KEY)
  Object.assign(adminIdentity, { hasAdmin: false, identity: null })
}

export const readIdentityPref = (): IdentityPref => ({
  last: 'student',
  startup: 'last',
  ...local.read<Partial<IdentityPref>>(PREF_KEY),
})
export const writeIdentityPref = (fields: Partial<IdentityPref>) =>
  local.write(PREF_KEY, { ...readIdentityPref(), ...fields })

watch(() => store.userId, clearAdminIdentityCache, { flush: 'sync' })

/** A console session that still runs and that this user opened. */
function hasAdminSession() {
  const { id, session_id, session_expires_at } = local.read<Partial<AdminSession>>(ADMIN_STORE_KEY) ?? {}
  if (!id || !session_id || readIdentityPref().user_id !== store.userId) return false
  return !session_expires_at || Date.parse(session_expires_at) > Date.now()
}

/** Goes over to the administrators' console, at a path of its own or at its root. */
export async function enterAdmin(path = '') {
  if (!hasAdminSession()) {
    const { admin } = await limited(adminIdentityAPI.enter)
    if (!admin) throw new Error('No administrator session')
    const fresh: AdminSession = {
      id: admin.id,
      username: admin.username,
      role: admin.role || 'admin',
      organization_id: admin.organization_id,
      organization_name: admin.organization_name,
      department: admin.department ?? '',
      session_id: admin.session_id ?? '',
      session_expires_at: admin.session_expires_at ?? '',
      session_client: admin.session_client ?? 'mobile',
      login_phone_masked: admin.login_phone_masked ?? '',
      login_at: new Date().toISOString(),
    }
    local.write(ADMIN_STORE_KEY, fresh)
    writeIdentityPref({ user_id: store.userId ?? undefined })
  }
  writeIdentityPref({ last: 'admin' })
  window.location.assign(ADMIN_BASE + path.replace(/^\//, ''))
}

/** Once a browser session, at the app's start: on to the console for whoever prefers it. True when it goes there. */
export function maybeBootIntoAdmin() {
  if (session.get(BOOTED_KEY)) return false
  session.set(BOOTED_KEY, '1')
  const { last, startup } = readIdentityPref()
  const wanted = startup === 'last' ? last : startup
  const starts = ['/', '/home'].includes(window.location.pathname)
  if (wanted !== 'admin' || !starts || !store.isRealUser || !adminIdentity.hasAdmin || !hasAdminSession())
    return false
  window.location.replace(ADMIN_BASE)
  return true
}

/*
 * Tells who is using the app from what is stored on the device, and builds the headers that say so
 * to the backend. Guest check and headers both go through `storedUser()`, whose last result is
 * kept in module state; callers share that object and shouldn't change it.
 */
import { local, session } from '@/lib/storage'
import { FRONTEND_VERSION } from '@/lib/version'
import { CLIENT_CHANNEL_HEADER, getClientChannel } from '@/native/channel'
import { shellPlatform } from '@/native/shell'
import type { AppUser } from '@/store/types'
import { encoded } from './base'

let known: { text: string | null; user: Partial<AppUser> | null } = { text: null, user: null }

/** The stored user. Its avatar can be a million characters, so it is parsed only when the text has changed. */
export function storedUser() {
  const text = local.get('user')
  if (text !== known.text) {
    const value = local.read<Partial<AppUser>>('user')
    // A stored number or string counts as no user.
    known = { text, user: typeof value === 'object' ? value : null }
  }
  return known.user
}

export const isGuestUser = () => storedUser()?.type === 'guest' || local.get('isGuest') === 'true'

/**
 * Base 36 without the leading "0."; it can be shorter than `count`, as 0.5 gives just "i".
 */
const randomDigits = (count: number) =>
  Math.random()
    .toString(36)
    .slice(2, 2 + count)

export const generateRequestId = () => `${Date.now()}-${randomDigits(9)}`

/**
 * Browsers offer `randomUUID` only in secure contexts, hence the fallback.
 */
export const newDeviceId = () => globalThis.crypto?.randomUUID?.() ?? `web-${Date.now()}-${randomDigits(10)}`

function storeDeviceId() {
  const id = newDeviceId()
  // An ID that couldn't be stored is dropped, or each call would look like a new device.
  return local.set('yunqizhouDeviceId', id) ? id : null
}

interface Wanted {
  versions?: boolean
  device?: boolean
  createDeviceId?: boolean
}

/** Who is calling, from which device and build; what isn't known is left out. */
export function identityHeaders({ versions, device, createDeviceId }: Wanted = {}): Record<string, string> {
  const login = isGuestUser() ? null : { id: storedUser()?.id, token: local.get('loginToken') }
  const headers = {
    'X-User-ID': login?.id,
    'X-Login-Token': login?.token,
    'X-Device-ID': local.get('yunqizhouDeviceId') || (createDeviceId && storeDeviceId()),
    'X-Platform': shellPlatform(),
    [CLIENT_CHANNEL_HEADER]: getClientChannel(),
    'X-App-Version': versions && local.get('yunqizhouAppVersion'),
    'X-Frontend-Version': versions && FRONTEND_VERSION,
    'X-Device-Model': device && encoded(local.get('yunqizhouDeviceModel') ?? ''),
    'X-Device-Brand': device && encoded(local.get('yunqizhouDeviceBrand') ?? ''),
    'X-Exam-Session': session.read<{ token?: string }>('examSession')?.token,
  }
  // Drops null, empty texts and the `false` or undefined of parts that weren't asked for.
  const sent = Object.entries(headers).filter(([, value]) => value)
  return Object.fromEntries(sent.map(([name, value]) => [name, String(value)]))
}

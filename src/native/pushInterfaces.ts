/*
 * Puts two native push setups behind one `PushInterface`, so that the service needn't know which
 * one it talks to. Each builder looks up an iOS plugin or an Android bridge and wraps it with its
 * own token format, request bodies and storage key. `findPushInterface` builds both and takes the
 * first with a plugin or bridge, so 'Push' wins over 'JPush' where a shell has both.
 */
import { local } from '@/lib/storage'
import { bridge, isAndroid, isIOS, plugin, reason, shellPlatform, type PluginEvents } from './shell'

export interface PushToken {
  token: string
  /** Who carries the notice to the device. */
  channel: string
  apnsProduction?: boolean
}

export interface PushPlugin extends PluginEvents {
  getRegistrationId: () => Promise<{ success?: boolean; registrationId?: string; apnsProduction?: boolean }>
  getPendingNotification: () => Promise<Record<string, unknown> & { hasPending?: boolean }>
}

export interface PushBridge {
  getPendingNotification?: () => string
  /**
   * Returns JSON text with token and channel, not the bare token. The service installs its refresh
   * callback only where this exists.
   */
  getPushToken?: () => string
}

/** The shells offer push in one of two ways; this is what the service must know of each. */
export interface PushInterface {
  /**
   * At most one of `plugin` and `bridge` is set, as each is looked up on its own platform only.
   */
  plugin: PushPlugin | null
  bridge: PushBridge | null
  /** The window event of a tap on Android. */
  openedEvent: string
  readToken: () => Promise<PushToken | null>
  registration: (held: PushToken) => object
  /**
   * Takes null too, because a logout is reported even when no token is held.
   */
  withdrawal: (held: PushToken | null) => object
  /** A token that waits for somebody to sign in. */
  pending: { key: string; keep: (held: PushToken) => void; read: () => PushToken | null }
  /** Names the device after its user, where the service behind it knows names. */
  setAlias?: (alias: string) => unknown
  deleteAlias?: () => unknown
}

const PUSH_PENDING = 'pendingPushToken'
/**
 * Kept apart from the other key because the stored values differ: here the bare id, there an
 * object with token and channel.
 */
const JPUSH_PENDING = 'pendingJPushRegistrationId'

/**
 * Missing or malformed text gives null, which the service treats as no token yet and retries. The
 * cast checks no fields; the service's `hold` turns down an empty token or channel.
 */
function parseToken(text: string | undefined): PushToken | null {
  try {
    return text ? (JSON.parse(text) as PushToken) : null
  } catch (error) {
    console.warn('[Push] Android token 解析失败:', reason(error))
    return null
  }
}

function pushInterface(): PushInterface {
  const ios = isIOS() ? plugin<PushPlugin>('Push') : null
  const android = isAndroid() ? bridge<PushBridge>('AndroidPush') : null
  return {
    plugin: ios,
    bridge: android,
    openedEvent: 'push:notificationOpened',
    async readToken() {
      if (!ios) return parseToken(android?.getPushToken?.())
      // A missing id becomes an empty token, which `hold` rejects, while the channel 'apns' still
      // reaches the retry log.
      const { registrationId = '', apnsProduction } = await ios.getRegistrationId()
      return { token: registrationId, channel: 'apns', apnsProduction }
    },
    // The flag is tested by type, so false is sent as well and only an unknown value is left out.
    registration: ({ token, channel, apnsProduction }) => ({
      push_token: token,
      channel,
      platform: shellPlatform(),
      ...(typeof apnsProduction === 'boolean' && { apns_production: apnsProduction }),
    }),
    withdrawal: (held) => ({ platform: shellPlatform(), ...(held && { push_token: held.token }) }),
    pending: {
      key: PUSH_PENDING,
      keep: ({ token, channel }) => local.write(PUSH_PENDING, { token, channel }),
      read: () => local.read<PushToken>(PUSH_PENDING),
    },
  }
}

interface JPushPlugin extends PushPlugin {
  setAlias: (options: { alias: string }) => Promise<unknown>
  deleteAlias: () => Promise<unknown>
}

interface JPushBridge extends PushBridge {
  getRegistrationId: () => string
  setAlias: (alias: string) => void
  clearAlias: () => void
}

function jpushInterface(): PushInterface {
  const ios = isIOS() ? plugin<JPushPlugin>('JPush') : null
  const android = isAndroid() ? bridge<JPushBridge>('AndroidJPush') : null
  // Gives a bare id the shape of a `PushToken`; an empty or missing id becomes null.
  const known = (token: string | null | undefined) => (token ? { token, channel: 'jpush' } : null)
  // The bridge's alias calls return nothing, so this stands in as their result.
  const done = { success: true }
  return {
    plugin: ios,
    bridge: android,
    openedEvent: 'jpush:notificationOpened',
    async readToken() {
      if (!ios) return known(android?.getRegistrationId())
      const { success, registrationId } = await ios.getRegistrationId()
      // An id that comes without `success` is ignored.
      return success ? known(registrationId) : null
    },
    registration: ({ token }) => ({ registration_id: token, platform: shellPlatform() }),
    // Sends no token, unlike the other interface.
    withdrawal: () => ({ platform: shellPlatform() }),
    pending: {
      key: JPUSH_PENDING,
      keep: ({ token }) => local.set(JPUSH_PENDING, token),
      // Only the id was stored, so `known` adds the channel again.
      read: () => known(local.get(JPUSH_PENDING)),
    },
    setAlias: (alias) => (ios ? ios.setAlias({ alias }) : (android?.setAlias(alias), done)),
    deleteAlias: () => (ios ? ios.deleteAlias() : (android?.clearAlias(), done)),
  }
}

/** The way this shell offers push, or null where it offers none. */
export const findPushInterface = () =>
  [pushInterface, jpushInterface].map((make) => make()).find((one) => one.plugin ?? one.bridge) ?? null

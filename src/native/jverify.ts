import { bridge, hasShellRuntime, isAndroid, isIOS, plugin, reason } from './shell'

interface TokenAnswer {
  token?: string
  loginToken?: string
  error?: string
  code?: string
}

interface JVerificationPlugin {
  checkEnable: () => Promise<{ enable?: boolean }>
  getToken: (options: { timeout: number }) => Promise<TokenAnswer>
  dismissLoginAuth?: () => Promise<void>
}

interface JVerificationBridge {
  checkEnable?: () => boolean
  /** Answers later, through the page's `__jverifyCallback`. */
  getToken?: (requestId: string, timeout: number) => void
  dismissLoginAuth?: () => void
}

type Callback = (requestId: string, payload?: string | TokenAnswer | null) => void

const DEFAULT_TIMEOUT = 8000
/** What the SDK gets beyond its own time-out to say that it had one. */
const GRACE = 2000
const NO_TOKEN = '未获取到取号凭证'

const jverificationPlugin = isIOS() ? plugin<JVerificationPlugin>('JVerification') : null
const getAndroidJVerification = () => bridge<JVerificationBridge>('AndroidJVerification')
const page = () => window as { __jverifyCallback?: Callback }

/** Its text is meant for the user. */
const failure = (code: string, message: string) =>
  Object.assign(new Error(message), { code, friendlyMessage: message })
const unsupported = () => failure('unsupported', '当前环境不支持本机号码认证')

function readAnswer(payload: Parameters<Callback>[1]): TokenAnswer {
  try {
    return (typeof payload === 'string' ? (JSON.parse(payload) as TokenAnswer | null) : payload) ?? {}
  } catch {
    return {}
  }
}

function androidToken(timeout: number) {
  const android = getAndroidJVerification()
  if (!android?.getToken) return Promise.reject<string>(unsupported())
  const id = `jv_${Date.now()}_${Math.random().toString(36).slice(2)}`
  const previous = page().__jverifyCallback

  return new Promise<string>((resolve, reject) => {
    const late = setTimeout(
      () => settle(() => reject(failure('timeout', '本机号码认证超时'))),
      timeout + GRACE,
    )
    let settled = false
    function settle(end: () => void) {
      if (settled) return
      settled = true
      clearTimeout(late)
      page().__jverifyCallback = previous
      end()
    }

    page().__jverifyCallback = (requestId, payload) => {
      if (requestId !== id) return previous?.(requestId, payload)
      const { token, loginToken, error, code } = readAnswer(payload)
      const found = token || loginToken
      settle(() => (found ? resolve(found) : reject(failure(code || 'no_token', error || NO_TOKEN))))
    }
    try {
      android.getToken?.(id, timeout)
    } catch (error) {
      settle(() => reject(failure('failed', reason(error))))
    }
  })
}

async function iosToken(timeout: number) {
  if (!jverificationPlugin) throw unsupported()
  const { token, loginToken, code } = await jverificationPlugin
    .getToken({ timeout })
    .catch((error: unknown) => {
      throw Object.assign(error instanceof Error ? error : new Error(String(error)), {
        friendlyMessage: reason(error),
      })
    })
  const found = token || loginToken
  if (!found) throw failure(code || 'no_token', NO_TOKEN)
  return found
}

/** Proves through the mobile operator which number the phone carries; no message is sent. */
export const jverifyService = {
  /** The SDK is there, so this way may be offered. */
  async isAvailable() {
    if (!hasShellRuntime()) return false
    if (isAndroid()) return Boolean(getAndroidJVerification())
    if (!jverificationPlugin) return false
    try {
      await jverificationPlugin.checkEnable()
      return true
    } catch (error) {
      const { code = '' } = (error ?? {}) as { code?: string }
      return !/unimplemented|not implemented|unsupported/i.test(`${reason(error)} ${code}`)
    }
  },

  /** It can work right now: the SDK needs cellular data. */
  async checkEnable() {
    try {
      if (isAndroid()) return Boolean(getAndroidJVerification()?.checkEnable?.())
      return Boolean((await jverificationPlugin?.checkEnable())?.enable)
    } catch (error) {
      console.warn('[JVerification] checkEnable 失败:', reason(error))
      return false
    }
  },

  async getToken({ timeout = DEFAULT_TIMEOUT } = {}) {
    return { token: await (isAndroid() ? androidToken(timeout) : iosToken(timeout)) }
  },

  /** Closes the SDK's own screen, if it is open. */
  async dismissLoginAuth() {
    try {
      if (isAndroid()) getAndroidJVerification()?.dismissLoginAuth?.()
      else await jverificationPlugin?.dismissLoginAuth?.()
    } catch {
      // then there was none
    }
  },
}

/*
 * Ties a device's push token to the signed-in user on the backend and withdraws it at sign-out.
 * The token is read through whichever push interface the shell offers, held in the service's
 * fields, and posted at once for a real user; otherwise it waits in storage until `onUserLogin`
 * sends it. `initialize` hooks up the tap listeners and repeats itself on a timer until a token is
 * found, while `refresh` covers a token that changes afterwards. Signing out withdraws the
 * registration first, and only then clears the alias and badge.
 */
import { later } from '@/lib/later'
import { local } from '@/lib/storage'
import { request } from '@/net/http'
import { store } from '@/store'
import { findPushInterface, type PushInterface, type PushToken } from './pushInterfaces'
import { listenForTaps } from './pushTap'
import { isAndroid, isIOS, reason, shellPlatform } from './shell'

interface Leaving {
  userId?: string
  loginToken?: string | null
}

interface Answer {
  success?: boolean
}

const MAX_RETRIES = 10
const UNKNOWN = '未知'

/** Ties the device's push identifier to whoever is signed in, and opens what they tap. */
export class PushService {
  pushToken = ''
  channel = ''
  apnsProduction?: boolean
  initialized = false
  _lastLogoutAt = 0
  _initAttempts = 0
  private listening = false
  private retry?: ReturnType<typeof setTimeout>
  private found: PushInterface | null = null

  isAndroid = isAndroid
  isIOS = isIOS
  isNative = () => isAndroid() || isIOS()
  getPlatform = shellPlatform
  isSupported = () => Boolean(this.road)
  getPushToken = () => this.pushToken
  getRegistrationId = () => this.pushToken
  getChannel = () => this.channel

  private get road() {
    // Only a found interface is cached: `??=` searches again on the next access while the result
    // is null, so one that appears late is still picked up.
    return (this.found ??= findPushInterface())
  }

  private get held(): PushToken | null {
    const { pushToken: token, channel, apnsProduction } = this
    return token && channel ? { token, channel, apnsProduction } : null
  }

  /** Takes over a token; false when there is none. */
  private hold(read: PushToken | null) {
    // A read without token or channel leaves the values already held untouched.
    if (!read?.token || !read.channel) return false
    this.pushToken = read.token
    this.channel = read.channel
    // A read that lacks this flag keeps the earlier value instead of erasing it.
    if (typeof read.apnsProduction === 'boolean') this.apnsProduction = read.apnsProduction
    return true
  }

  /**
   * Errors from the native side pass through to `initialize` and `refresh`, which log them. The
   * channel is returned even without a token, for the log line when retries end.
   */
  private async readToken() {
    const read = (await this.road?.readToken()) ?? null
    const found = this.hold(read)
    if (found) {
      this.initialized = true
      this._initAttempts = 0
      clearTimeout(this.retry)
    }
    return { found, channel: read?.channel || UNKNOWN }
  }

  async initialize() {
    if (!this.road) {
      console.info('[Push] 非原生平台或插件不可用，跳过初始化')
      return undefined
    }
    if (this.initialized) return this.pushToken
    let read = { found: false, channel: UNKNOWN }
    try {
      // Comes before the token is read, so taps are listened for even on a device that never gets
      // a token.
      this.listen(this.road)
      read = await this.readToken()
    } catch (error) {
      console.warn('[Push] 初始化失败:', reason(error))
    }
    // A thrown error and an empty token both end here; after a throw, `read` still has its default
    // channel.
    if (!read.found) return this.tryAgain(read.channel)
    console.info('[Push] 初始化成功，channel=', this.channel)
    // The outcome isn't checked: the caller gets the token even when the server refused the
    // registration.
    await this.registerDeviceToServer()
    return this.pushToken
  }

  private listen(road: PushInterface) {
    if (this.listening) return
    // `initialize` runs again on each retry; without this flag every run would add another set of
    // tap listeners.
    this.listening = true
    listenForTaps(road)
    if (road.bridge?.getPushToken)
      Object.assign(window, { __onAndroidPushTokenRefreshed: () => this.refresh() })
  }

  private tryAgain(channel: string) {
    clearTimeout(this.retry)
    // The count goes up before the test, so the eleventh failure in a row gives up. Only a
    // successful read resets it; until then a further `initialize` reads once more but starts no
    // new timer.
    if (++this._initAttempts > MAX_RETRIES) {
      console.warn(`[Push] 多次未取到推送 token，放弃重试。channel=${channel}，该设备仅能在前台接收通知。`)
      return undefined
    }
    // Waits grow by 3 s and stop growing at 30 s: 3000 ms after the first failure, 6000 after the
    // second, 30,000 after the tenth.
    const wait = Math.min(3000 * this._initAttempts, 30_000)
    console.info(`[Push] ${wait} ms 后第 ${this._initAttempts} 次重试`)
    this.retry = setTimeout(() => later(() => this.initialize()), wait)
    return undefined
  }

  /** The Android shell has a new token. */
  private async refresh() {
    // Copied before `readToken` overwrites the fields, as the comparison below needs the old
    // values. An unchanged token isn't sent again.
    const { pushToken, channel } = this
    try {
      const { found } = await this.readToken()
      if (!found || (pushToken === this.pushToken && channel === this.channel)) return
      console.info('[Push] 原生 token 已更新，channel=', this.channel)
      await this.registerDeviceToServer()
    } catch (error) {
      console.warn('[Push] token 更新失败:', reason(error))
    }
  }

  async registerDeviceToServer() {
    const { road, held } = this
    if (!road || !held) {
      console.info('[Push] 无 token 或 channel，跳过服务器注册')
      return false
    }
    if (!store.isRealUser || !store.userId) {
      road.pending.keep(held)
      console.info('[Push] 用户未登录或为游客，token 已暂存待发送')
      return false
    }
    try {
      const { success } = await request.post<Answer>('/push/register', road.registration(held))
      if (success) {
        // Removed only after the server confirms, so a failed call leaves a stored token for the
        // next login.
        local.remove(road.pending.key)
        console.info('[Push] 设备注册成功，channel=', held.channel)
      } else console.warn('[Push] 设备注册失败')
      return success === true
    } catch (error) {
      console.warn('[Push] 设备注册异常:', reason(error))
      return false
    }
  }

  async unregisterDeviceFromServer({ userId, loginToken }: Leaving = {}) {
    const { road, held } = this
    // a call of the former user would go out in the name of whoever has signed in since
    const replaced = userId && store.userId && store.userId !== userId
    // A given `userId` is enough even if the store has already been emptied. With `{ userId: 'a'
    // }` the call goes out while the store has no user or still has 'a', but not once it has 'b'.
    if (!road || replaced || !(userId || store.isRealUser)) {
      console.info('[Push] 无登录态，跳过服务器注销')
      return false
    }
    // Name the user who is leaving, since the store may no longer do so. Empty values add no
    // header.
    const headers = {
      ...(userId && { 'X-User-ID': userId }),
      ...(loginToken && { 'X-Login-Token': loginToken }),
    }
    try {
      const options = { headers, _skipAuthErrorHandling: true }
      const { success } = await request.post<Answer>('/push/unregister', road.withdrawal(held), options)
      console.info(success ? '[Push] 设备注销成功' : '[Push] 设备注销失败')
      return success === true
    } catch {
      return false
    }
  }

  async onUserLogin(userId: string) {
    if (!this.road) return
    console.info('[Push] 用户登录处理开始: ', userId)
    try {
      await this.setAlias(this.sanitizeAlias(userId))
      // a first token registers itself
      const isFirst = !this.initialized && (await this.initialize())
      // If `initialize` brought no token, a held one is used, then the stored one. `held` is asked
      // first so that an old stored token can't replace a live one.
      if (!isFirst && (this.held || this.hold(this.road.pending.read()))) await this.registerDeviceToServer()
      console.info('[Push] 用户登录处理完成')
    } catch (error) {
      console.warn('[Push] 用户登录处理失败:', reason(error))
    }
  }

  /** Called by the page that signs out and again by the store; one logout is withdrawn once. */
  async onUserLogout(leaving: Leaving = {}) {
    if (!this.road) return
    if (Date.now() - this._lastLogoutAt < 3000) return console.info('[Push] 登出处理已在进行中，跳过重复调用')
    // Set before the first await, so a second call that arrives while this one is running is
    // turned away too.
    this._lastLogoutAt = Date.now()
    console.info('[Push] 用户登出处理开始')
    // Taken before the request, because the store can change while it is under way.
    const userId = leaving.userId ?? store.userId
    await this.unregisterDeviceFromServer(leaving)
    // by now somebody else may own the device's name and badge
    if (store.isRealUser && store.userId !== userId) return
    await this.deleteAlias()
    await this.setBadgeNumber(0)
    console.info('[Push] 用户登出处理完成')
  }

  /** One operation of the iOS plugin; nothing elsewhere, and nothing when it fails. */
  private async ask<T = unknown>(operation: string, options?: object) {
    const plugin = this.road?.plugin as Record<string, ((given?: object) => Promise<T>) | undefined> | null
    try {
      // The await has to stay inside the `try`; a bare return would let a rejected promise past
      // the `catch`.
      return await plugin?.[operation]?.(options)
    } catch (error) {
      console.warn(`[Push] ${operation} 失败:`, reason(error))
      return undefined
    }
  }

  setBadgeNumber = (badge: number) => this.ask('setBadgeNumber', { badge })
  stopPush = () => this.ask('stopPush')
  resumePush = () => this.ask('resumePush')
  setTags = (tags: string[]) => this.ask('setTags', { tags })
  addTags = (tags: string[]) => this.ask('addTags', { tags })
  cleanTags = () => this.ask('cleanTags')
  /**
   * Undefined means that the plugin couldn't be asked, which is different from false.
   */
  isPushStopped = async () => (await this.ask<{ stopped: boolean }>('isPushStopped'))?.stopped
  getConnectionState = async () => (await this.ask<{ connected: boolean }>('getConnectionState'))?.connected

  /**
   * Turns 'ab-12-cd' into 'ab_12_cd'.
   */
  sanitizeAlias = (id: string) => id.replaceAll('-', '_')
  setAlias = (alias: string) => this.name('setAlias', alias)
  deleteAlias = () => this.name('deleteAlias')

  private async name(operation: 'setAlias' | 'deleteAlias', alias = '') {
    try {
      // An interface without alias operations gives undefined here, so login and logout go on
      // without a name.
      return await this.road?.[operation]?.(alias)
    } catch (error) {
      console.warn(`[Push] ${operation} 失败:`, reason(error))
      return undefined
    }
  }
}

export const pushService = new PushService()
/**
 * The same instance under a second name: both share one token and one retry timer.
 */
export const jpushService = pushService
export default pushService

/*
 * Drives the Pangle ad plugin inside the native shell, chiefly to show a splash ad at launch on
 * iOS. The full path starts the SDK, checks the cooldown and any running attempt, polls until an
 * ad is ready, shows it and reports the stages. Two timestamps in local storage carry the cooldown
 * and the running attempt from one call to the next. Switching ads on or off has a path of its own
 * for Android, through a bridge instead of the plugin.
 */
import { later } from '@/lib/later'
import { local } from '@/lib/storage'
import { bridge, isAndroid, isIOS, isNative, plugin, reason } from './shell'

export interface SplashOptions {
  /** Least time between two splashes, in minutes; 0 for none. */
  minIntervalMinutes?: number
  /**
   * Bounds the pauses of the readiness polling; showSplashOnLaunch takes 4000 when it is left out.
   */
  maxWaitMs?: number
  slotId?: string
}

interface SplashReply {
  shown: boolean
  reason?: string
}

interface AdPlugin {
  initialize: () => Promise<{ started: boolean }>
  isReady: () => Promise<{ ready: boolean }>
  showSplash: (options: SplashOptions) => Promise<SplashReply>
  setAdEnabled: (options: { enabled: boolean }) => Promise<void>
  addListener: (event: string, listener: (detail: unknown) => void) => Promise<{ remove: () => unknown }>
}

const LAST_SPLASH_KEY = 'pangle_splash_last_shown'
const INPROGRESS_KEY = 'pangle_splash_inprogress'
const DEFAULT_MIN_INTERVAL_MINUTES = 0
/** An attempt that never ended stops blocking after this time. */
const INPROGRESS_TTL_MS = 20_000
const READY_STEP_MS = 250

/**
 * Null outside the native shell, which the callers below turn into a plain fallback value by
 * optional chaining.
 */
const ads = () => (isNative() ? plugin<AdPlugin>('PangleAd') : null)
const isPangleSupported = () => isIOS() && Boolean(ads())
/**
 * A missing or unreadable stamp counts as 0, so it lies far in the past and blocks nothing. With
 * `ms` 0 the test fails for every stamp that isn't in the future, which is how an interval of 0
 * switches the cooldown off.
 */
const isWithin = (key: string, ms: number) => Date.now() - (Number(local.get(key)) || 0) < ms
const mark = (key: string) => local.set(key, String(Date.now()))

function report(stage: string, { slotId = '' }: SplashOptions, more = {}) {
  later(async () => {
    const { reportAdEvent } = await import('./adReporter')
    await reportAdEvent({ ad_type: 'splash', slot_id: slotId, stage, ...more })
  })
}

async function initialize() {
  try {
    return Boolean((await ads()?.initialize())?.started)
  } catch (error) {
    console.warn('[PangleAd] SDK 初始化失败:', reason(error))
    return false
  }
}

async function isReady() {
  try {
    return Boolean((await ads()?.isReady())?.ready)
  } catch {
    return false
  }
}

/**
 * A missing plugin gives an ordinary reply with `shown` false; a rejection by the plugin itself
 * passes on to the caller.
 */
const showSplash = async (options: SplashOptions) =>
  (await ads()?.showSplash(options)) ?? { shown: false, reason: 'unsupported' }

const addListener = async (event: string, listener: (detail: unknown) => void) =>
  (await ads()?.addListener(event, listener)) ?? { remove: () => undefined }

/** Keeps the native ad switch equal to what the signed-in user may see. */
async function setAdEnabled(value: unknown) {
  const enabled = Boolean(value)
  try {
    if (isIOS()) await ads()?.setAdEnabled({ enabled })
    else if (isAndroid())
      bridge<{ setAdEnabled?: (enabled: boolean) => void }>('AndroidPangle')?.setAdEnabled?.(enabled)
  } catch (error) {
    console.warn('[PangleAd] setAdEnabled 失败:', reason(error))
  }
}

async function untilReady(limit: number) {
  // Only the pauses count towards the limit, not the time the questions take: 4000 in steps of 250
  // allows 16 pauses, and one last question decides. A limit of 0 asks once without waiting.
  for (let waited = 0; waited < limit && !(await isReady()); waited += READY_STEP_MS)
    await new Promise((done) => setTimeout(done, READY_STEP_MS))
  return isReady()
}

async function showSplashOnLaunch(options: SplashOptions = {}) {
  const { minIntervalMinutes = DEFAULT_MIN_INTERVAL_MINUTES, maxWaitMs = 4000 } = options
  if (!isPangleSupported()) return
  if (isWithin(LAST_SPLASH_KEY, minIntervalMinutes * 60_000))
    return console.info('[PangleAd] 距上次开屏未超过冷却时间，跳过')
  if (isWithin(INPROGRESS_KEY, INPROGRESS_TTL_MS))
    return console.info('[PangleAd] 已有开屏正在展示中，跳过重复触发')
  if (!(await untilReady(maxWaitMs))) return console.warn('[PangleAd] SDK 未就绪，跳过开屏广告')

  const start = Date.now()
  report('request', options)
  mark(INPROGRESS_KEY)
  try {
    const reply = await showSplash(options)
    if (reply.shown) {
      // Only an ad that was shown starts the cooldown; after a refusal or an error the next launch
      // may try again.
      mark(LAST_SPLASH_KEY)
      report('show', options, { load_ms: Date.now() - start })
      report('close', options)
    }
    console.info('[PangleAd] 开屏广告结束:', reply)
  } catch (error) {
    // `Object()` makes the destructuring work even when null or undefined was thrown.
    const { code } = Object(error) as { code?: string | number }
    report('load_fail', options, { error_msg: reason(error), error_code: code })
    console.warn('[PangleAd] 开屏广告展示失败:', reason(error))
  } finally {
    // Clears the mark after success and failure alike, so it stays behind only when the page ends
    // during the attempt.
    local.remove(INPROGRESS_KEY)
  }
}

async function initAndShowSplash(options?: SplashOptions) {
  if (!isPangleSupported()) return
  await initialize()
  await showSplashOnLaunch(options)
}

/** The page's hand on the ad SDK inside the shell. */
export const pangleAd = {
  isPangleSupported,
  initialize,
  isReady,
  showSplash,
  addListener,
  setAdEnabled,
  showSplashOnLaunch,
  initAndShowSplash,
}

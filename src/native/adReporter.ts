/*
 * Collects ad events from the native side, writes them to the app log and posts them to the server
 * in one batch. Events raised in the web code take the same post, singly or as a list. Failures of
 * the post or the native call end in a debug line, so callers need not catch them.
 */
import { request } from '@/net/http'
import { appLog } from './appLog'
import { bridge, isAndroid, isIOS, plugin, reason } from './shell'

export interface AdEvent {
  ts?: number
  provider?: string
  ad_type?: string
  slot_id?: string
  stage?: string
  load_ms?: number
  error_msg?: string
  error_code?: string | number
}

const FAILED_STAGES = ['load_fail', 'show_fail', 'timeout', 'abort']

export async function reportAdEvents(events: AdEvent[]) {
  if (!Array.isArray(events) || !events.length) return
  try {
    await request.post('/ad-events', { events }, { timeout: 30_000, _skipAuthErrorHandling: true })
  } catch (error) {
    console.debug('[adReporter] 上报失败:', reason(error))
  }
}

export async function reportAdEvent(event: AdEvent) {
  // The event is spread last, so its own time and provider replace the defaults.
  if (event && typeof event === 'object')
    await reportAdEvents([{ ts: Date.now(), provider: 'pangle', ...event }])
}

/** Each hand-over empties the native queue. */
async function takeNativeEvents(): Promise<AdEvent[]> {
  // iOS answers through a promise, Android at once with JSON text; a missing or empty Android
  // answer is read as an empty list. Both may hold a bare array or an object with "events", and
  // anything else counts as none.
  let taken: unknown
  if (isIOS()) taken = await plugin<{ drainEvents?: () => Promise<unknown> }>('PangleAd')?.drainEvents?.()
  else if (isAndroid())
    taken = JSON.parse(bridge<{ drainAdEvents?: () => string }>('AndroidPangle')?.drainAdEvents?.() || '[]')
  const events = Array.isArray(taken) ? taken : (taken as { events?: unknown } | null | undefined)?.events
  return Array.isArray(events) ? (events as AdEvent[]) : []
}

function logAdEvent({ ad_type = 'ad', stage = '', load_ms, error_code, error_msg }: AdEvent) {
  // An error code marks a failure whatever the stage, but a numeric 0 does not.
  const failed = FAILED_STAGES.includes(stage) || Boolean(error_code)
  const message = `${ad_type} ${stage}${typeof load_ms === 'number' ? ` ${load_ms}ms` : ''}`
  appLog(failed ? 'warn' : 'info', 'ad', message, failed ? { code: error_code, msg: error_msg } : undefined)
}

/** Logs and reports what the native side has noted about its ads. */
export async function drainNativeAdEvents() {
  try {
    const events = await takeNativeEvents()
    // Logged before the post, so the log has the events even when the post fails.
    events.forEach(logAdEvent)
    await reportAdEvents(events)
  } catch (error) {
    console.debug('[adReporter] 排空原生广告事件失败:', reason(error))
  }
}

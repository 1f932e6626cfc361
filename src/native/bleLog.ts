/*
 * Collects log lines of the Bluetooth keyboard's link in a bounded queue and posts them in
 * batches. While a link is up, a new line arms a one-shot timer that flushes the queue; the link's
 * end and a page going hidden flush at once. Without a link only the latest lines are kept, as the
 * lead-up to the next connection.
 */
import { clip, type AppLogEntry } from './log/ring'
import { postLog, uploadMeta } from './log/upload'

const SYNC_INTERVAL_MS = 300_000
const MAX_QUEUE = 2000
const PRE_CONNECT_KEEP = 200
const MAX_BATCH = 500
const MAX_MSG = 500

type BleLogEntry = Pick<AppLogEntry, 't' | 'l' | 'm'>

const sessionId = `b${Date.now().toString(36)}${Math.random().toString(36).slice(2, 8)}`

let queue: BleLogEntry[] = []
let deviceName = ''
let enabled = true
let linkActive = false
let uploading = false
let watchingPage = false
let flushTimer: ReturnType<typeof setTimeout> | undefined

/**
 * The negative slice keeps the newest lines: 250 queued without a link leave the last 200.
 */
const trim = () => {
  queue = queue.slice(-(linkActive ? MAX_QUEUE : PRE_CONNECT_KEEP))
}

function stopTimer() {
  clearTimeout(flushTimer)
  flushTimer = undefined
}

function armTimer() {
  if (flushTimer || !enabled || !linkActive) return
  flushTimer = setTimeout(() => {
    // Has to be cleared before the flush, or a failed upload would find the old handle and arm no
    // new timer.
    flushTimer = undefined
    void flushBleLogs()
  }, SYNC_INTERVAL_MS)
}

/** Sends what is queued, oldest first; what doesn't get through waits for the next time. */
export async function flushBleLogs() {
  if (uploading) return
  uploading = true
  try {
    while (queue.length) {
      const batch = queue.slice(0, MAX_BATCH)
      await postLog({
        trigger: 'ble',
        note: deviceName,
        request_id: null,
        meta: { ...uploadMeta(), session_id: sessionId },
        entries: batch.map((entry) => ({ ...entry, c: 'ble' })),
      })
      // the queue may have been trimmed or emptied meanwhile
      queue = queue.filter((entry) => !batch.includes(entry))
    }
  } catch {
    // Does nothing once the link is down; the lines then wait for the next link or flush.
    armTimer()
  } finally {
    uploading = false
  }
}

/** Notes a line of the Bluetooth keyboard's link. */
export function queueBleLog(message: unknown, level = 'info', device = '') {
  if (!enabled) return
  deviceName = device || deviceName
  queue.push({ t: Date.now(), l: level, m: clip(String(message ?? ''), MAX_MSG) })
  trim()
  armTimer()
}

function watchPage() {
  if (watchingPage || typeof document === 'undefined') return
  watchingPage = true
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden' && linkActive && queue.length) void flushBleLogs()
  })
}

export function setBleLinkActive(active: unknown, device = '') {
  deviceName = device || deviceName
  // Repeating the current state may update the device name, but neither flushes nor touches the
  // timer.
  if (Boolean(active) === linkActive) return
  linkActive = Boolean(active)
  if (linkActive) {
    watchPage()
    armTimer()
  } else {
    stopTimer()
    if (queue.length) void flushBleLogs()
  }
}

/** The server's switch. Switched off, nothing is kept. */
export function setBleLogEnabled(value: unknown) {
  enabled = Boolean(value)
  if (enabled) return queue.length ? armTimer() : undefined
  queue = []
  stopTimer()
}

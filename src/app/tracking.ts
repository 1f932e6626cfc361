import { trackAPI } from '@/api/track'
import { limited } from '@/lib/limited'
import { shellPlatform } from '@/native/shell'
import { store } from '@/store'

const SESSION_GAP_MS = 30 * 60_000

let appOpenSent = false
let lastSeen = 0

/** Reports what a signed-in user does with the app; guests are not followed, and no failure comes back. */
export async function trackEvent(event: string, extra: object = {}) {
  if (!store.isRealUser || !store.userId) return
  try {
    await limited(() =>
      trackAPI.track({ event, ts: Date.now(), extra: { platform: shellPlatform(), ...extra } }),
    )
  } catch {
    // a lost report is no one's trouble
  }
}

export function trackAppOpen() {
  if (appOpenSent) return
  appOpenSent = true
  lastSeen = Date.now()
  void trackEvent('app_open')
}

/** Coming back after half an hour begins a new session. */
export function trackAppForeground() {
  const now = Date.now()
  if (now - lastSeen > SESSION_GAP_MS) void trackEvent('session_start')
  lastSeen = now
}

import { execFileSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { chromium } from '@playwright/test'

/** Chromium from `CHROMIUM_PATH`, the PATH or Playwright's own folder; null when there is none. */
export function findChromium() {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH
  // the first has no window to draw, which halves the time of the browser tests
  for (const name of ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome']) {
    try {
      return execFileSync('/bin/sh', ['-c', `command -v ${name}`], { encoding: 'utf8' }).trim()
    } catch {
      // not under this name
    }
  }
  return existsSync(chromium.executablePath()) ? chromium.executablePath() : null
}

export const openBrowser = (...args) => chromium.launch({ executablePath: findChromium() ?? undefined, args })

/** Who every guest of `signIn` is. */
export const GUEST_ID = 'guest_00000000-0000-4000-8000-000000000001'

/** Puts into storage what a sign-in would have stored; `who` is a phone number, "guest" or "nobody". */
export async function signIn(context, base, who) {
  const entries = { yunqizhou_privacy_consent: '1', yunqizhou_onboarding_completed: 'true' }
  if (who === 'guest') {
    entries.guestUserId = GUEST_ID
    entries.user = JSON.stringify({ id: GUEST_ID, name: '体验用户', phone: '', type: 'guest' })
  } else if (who !== 'nobody') {
    const reply = await fetch(`${base}/__control/session`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ phone: who }),
    })
    if (!reply.ok) throw new Error(`no session for ${who}: ${reply.status} ${await reply.text()}`)
    const { user, loginToken } = await reply.json()
    entries.user = JSON.stringify(user)
    entries.loginToken = loginToken
  }
  await context.addInitScript((stored) => {
    if (sessionStorage.getItem('signedInOnce')) return
    sessionStorage.setItem('signedInOnce', '1')
    for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value)
  }, entries)
}

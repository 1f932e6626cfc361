/*
 * Runs the force upgrade check against a fake phone and a fake server, replacing only the HTTP
 * client and the Capacitor global. The check's result and the gate in the store are compared each
 * time, since the two must agree. Each test starts with empty storage, a user without force flags
 * and a lowered gate.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/store'
import { checkForceUpgrade } from './forceUpgrade'

const get = vi.hoisted(() => vi.fn<(path: string) => Promise<object>>())
vi.mock('@/net/http', () => ({ request: { get } }))

/**
 * 1.10 against 1.9.9 shows that parts are compared as numbers; as text, 1.9.9 would be the higher.
 * On Android force_version wins over latest_version.
 */
const CONFIG = {
  ios: { min_version: '1.10', store_url: 'https://store.example' },
  android: { force_version: '1.10', latest_version: '2.0', apk_url: 'https://apk.example' },
}
const LATEST_ONLY = { android: { latest_version: '2.3.0' } }

/** Plays a phone with this app version and a server with these answers. */
function play(platform: string, installed: string, forced: boolean, config: object = CONFIG) {
  const App = { getInfo: async () => ({ version: installed }) }
  vi.stubGlobal('Capacitor', { getPlatform: () => platform, isNativePlatform: () => true, Plugins: { App } })
  // Every path but the configuration gets the profile answer, which carries the force flags into
  // the store.
  get.mockImplementation(async (path) =>
    path === '/app/upgrade-config'
      ? config
      : { success: true, data: { ios_force: forced, apk_force: forced, ad_enabled: false } },
  )
}

beforeEach(() => {
  localStorage.clear()
  store.setUser({ id: 'u1', name: '甲' })
  store.setForceUpgradeGate(false)
  vi.spyOn(console, 'warn').mockReturnValue()
})

// Columns are platform, force flag, installed version, configuration and outcome, where a version
// number means blocked until that version. An empty installed version stands for one that can't be
// read: it blocks Android but not iOS.
it.each([
  ['ios', true, '1.9.9', CONFIG, '1.10'],
  ['ios', true, '1.10.0', CONFIG, 'up to date'],
  ['ios', true, '', CONFIG, 'free'],
  ['ios', true, '1.0', {}, 'free'],
  ['ios', false, '1.0', CONFIG, 'free'],
  ['android', true, '1.9.9', CONFIG, '1.10'],
  ['android', true, 'v1.10-beta', CONFIG, 'up to date'],
  ['android', true, '', CONFIG, '1.10'],
  ['android', true, '2.2.9', LATEST_ONLY, '2.3.0'],
  ['android', true, '1.0', {}, 'free'],
  ['android', false, '', CONFIG, 'free'],
])('%s, forced %s, with %o installed and %o: %s', async (platform, forced, installed, config, outcome) => {
  play(platform, installed, forced, config)
  const { required, upToDate } = await checkForceUpgrade()
  const seen = required ? store.forceUpgradeMinVersion : upToDate ? 'up to date' : 'free'
  expect(seen).toBe(outcome)
  expect(store.forceUpgradeRequired).toBe(required)
})

it('leaves the gate as it stands when the configuration cannot be fetched', async () => {
  play('android', '1.0', true)
  await checkForceUpgrade()
  // Both calls now fail; the flag already stored for the user and the raised gate stay.
  get.mockRejectedValue(new Error('offline'))
  expect(await checkForceUpgrade()).toMatchObject({ required: true, inconclusive: true })
  expect(store.forceUpgradeRequired).toBe(true)
})

it('never marks or blocks whoever signed in while the answer was on its way', async () => {
  play('android', '1.0', true)
  // The check runs up to its first await before the user changes, so it belongs to u1 and its
  // answers must be dropped.
  const check = checkForceUpgrade()
  store.setUser({ id: 'u2', name: '乙' })
  await check
  expect(store.user).toEqual({ id: 'u2', name: '乙', type: 'user' })
  expect(store.forceUpgradeRequired).toBe(false)
})

/*
 * Runs the launch splash against a fake native plugin and compares the stages it posts. Storage,
 * mocks and the faked clock are set anew before each case, and the case then arranges what
 * differs.
 */
import { beforeEach, expect, it, vi } from 'vitest'

type Post = (path: string, body: { events: Array<{ stage: string }> }) => Promise<object>
/**
 * Mock factories are lifted above ordinary constants, so the function they use has to be hoisted
 * too.
 */
const post = vi.hoisted(() => vi.fn<Post>())
vi.mock('@/net/http', () => ({ request: { post } }))

const MINUTE = 60_000
const sdk = {
  isReady: vi.fn<() => Promise<object>>(),
  showSplash: vi.fn<(options: object) => Promise<object>>(),
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.unstubAllGlobals()
  localStorage.clear()
  post.mockReset().mockResolvedValue({})
  sdk.isReady.mockReset().mockResolvedValue({ ready: true })
  sdk.showSplash.mockReset().mockResolvedValue({ shown: true })
  vi.stubGlobal('Capacitor', {
    getPlatform: () => 'ios',
    isNativePlatform: () => true,
    Plugins: { PangleAd: sdk },
  })
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockReturnValue()
})

async function splash(options = {}) {
  // Imported only here, once the fake platform is in place.
  const { pangleAd } = await import('./ads')
  // Not awaited yet: with faked timers a wait inside the launch ends only when the clock is moved
  // on.
  const done = pangleAd.showSplashOnLaunch(options)
  await vi.advanceTimersByTimeAsync(5000)
  await done
  await vi.dynamicImportSettled()
  return post.mock.calls.flatMap(([, { events }]) => events.map(({ stage }) => stage)).join()
}

// With a 30-minute interval, a splash 10 minutes ago blocks the next and one 60 minutes ago does
// not. A running mark blocks at 5 seconds and is ignored at 25.
it.each([
  ['shown', () => undefined, 'request,show,close'],
  ['nothing to show', () => sdk.showSplash.mockResolvedValue({ shown: false }), 'request'],
  ['failing', () => sdk.showSplash.mockRejectedValue(new Error('no fill')), 'request,load_fail'],
  ['never ready', () => sdk.isReady.mockResolvedValue({ ready: false }), ''],
  ['ten minutes after the last', () => mark('last_shown', 10 * MINUTE), ''],
  ['an hour after the last', () => mark('last_shown', 60 * MINUTE), 'request,show,close'],
  ['while another is running', () => mark('inprogress', 5000), ''],
  ['after one that never ended', () => mark('inprogress', 25_000), 'request,show,close'],
])('%s', async (_, arrange, stages) => {
  arrange()
  expect(await splash({ minIntervalMinutes: 30 })).toBe(stages)
  // Every run that made a request must clear its running mark, also after a failure. Blocked runs
  // are left out, since one of them sets that mark itself.
  if (stages) expect(localStorage.getItem('pangle_splash_inprogress')).toBeNull()
})

/**
 * Stores a moment `age` milliseconds before the faked now, so it must run after the clock is set.
 */
const mark = (key: string, age: number) =>
  localStorage.setItem(`pangle_splash_${key}`, String(Date.now() - age))

/*
 * Runs the app inside a played phone shell and checks how the two work together: insets, status
 * bar, keyboard, back key, push and links. `playShell` puts `window.__shell` into the page;
 * through it the tests send events in and read which plugin calls the app made. Plugins are
 * removed or broken, and pushes left pending, before `goto`, so the app meets them while it
 * starts. Most tests then wait for `started`, since an event sent earlier might find no listener.
 */
import type { Page } from '@playwright/test'
import { playShell } from '../src/features/dev/shell/playShell'
import { expect, LIN, pathOf, test } from './fixtures'

const CONSENT = 'yunqizhou_privacy_consent'

/** Resolves once the shell's side of the page has started. */
const started = (page: Page) =>
  page.waitForFunction(() =>
    window.__shell.calls.some(
      ({ operation, given }) => operation === 'addListener' && given[0] === 'appUrlOpen',
    ),
  )

/**
 * Turns the recorded calls into texts such as `App.minimizeApp`, in the order they were made, so
 * that they can be compared or searched.
 */
const asked = (page: Page) =>
  page.evaluate(() => window.__shell.calls.map(({ name, operation }) => `${name}.${operation}`))

test('the inset that Android tells late moves the header, and a later 0 changes nothing', async ({
  page,
  as,
}) => {
  await as(LIN)
  await page.addInitScript(playShell, 'android')
  // Without this plugin the app can learn the inset only from the global value that `tell` sets
  // later.
  await page.addInitScript(() => window.__shell.without('AndroidSafeArea'))
  await page.goto('/dev/kit')
  await started(page)
  const title = page.getByRole('heading', { name: '组件一览' })
  // A heading that isn't visible has no box and counts as 0.
  const top = async () => (await title.boundingBox())?.y ?? 0
  const before = await top()
  // The `&& undefined` keeps the result of `Object.assign`, which is the window itself, from being
  // sent back to the test.
  const tell = (px: number) =>
    page.evaluate((value) => Object.assign(window, { __ANDROID_SAFE_AREA_TOP__: value }) && undefined, px)
  await tell(32)
  // The title moves by the inset itself: 32 told, 32 lower.
  expect(await top()).toBe(before + 32)
  // A later 0 must not take the inset away again, so the title stays 32 lower.
  await tell(0)
  expect(await top()).toBe(before + 32)
})

test("the phone's clock stays readable over dark and light pages", async ({ page, as, control }) => {
  await as(LIN)
  await page.addInitScript(playShell, 'ios')
  await control.world({ assessments: [] })
  // The last style that was set is the one in force, so the search runs from the end. Before the
  // first call the result is `undefined`, which the poll outlasts.
  const behind = () =>
    page.evaluate(() => window.__shell.calls.findLast(({ operation }) => operation === 'setStyle')?.given)
  await page.goto('/consultation')
  await expect.poll(behind).toEqual([{ style: 'DARK' }])
  await page.getByRole('navigation').getByText('我的').click()
  await expect.poll(behind).toEqual([{ style: 'LIGHT' }])
})

test('with two plugins failing, keyboard, back key and push still work', async ({ page, as, control }) => {
  await as(LIN)
  await page.addInitScript(playShell, 'android')
  // Broken from the start, so that their failures fall into the app's startup, where they could
  // keep the later steps from running.
  await page.addInitScript(() => {
    window.__shell.broken.add('StatusBar')
    window.__shell.broken.add('Haptics')
  })
  await page.goto('/profile')
  await started(page)

  await page.evaluate(() => window.__shell.keyboard(300))
  await expect(page.locator('body')).toHaveClass(/keyboard-visible/)
  await page.evaluate(() => window.__shell.keyboard(0))
  await expect(page.locator('body')).not.toHaveClass(/keyboard-visible/)

  // The first press leads from the profile to its parent, the second finds none above `/mine` and
  // minimizes the app.
  await page.evaluate(() => window.__shell.back())
  await expect.poll(() => pathOf(page)).toBe('/mine')
  await page.evaluate(() => window.__shell.back())
  await expect.poll(() => asked(page)).toContain('App.minimizeApp')

  // Waits until the token has been registered, and exactly once.
  await expect.poll(async () => (await control.requests('/push/register')).length).toBe(1)
  const [{ body }] = await control.requests('/push/register')
  expect(body).toEqual({ push_token: 'played-push-token', channel: 'mipush', platform: 'android' })
})

test('a push tap that arrives twice on a cold start opens one page, and back leads to its parent', async ({
  page,
  as,
}) => {
  const tap = {
    notification_type: 'system_announcement',
    notification_id: 'n1',
    url: '/dev/kit',
    title: '公告',
  }
  await as(LIN)
  await page.addInitScript(playShell, 'android')
  await page.addInitScript((pending) => {
    // The tap that started the app waits here for the app to fetch it. `tapPush` below delivers
    // the same one a second time as an event.
    window.__shell.state.pendingPush = pending
  }, tap)
  await page.goto('/mine')
  await started(page)
  const before = await page.evaluate(() => history.length)
  await page.evaluate((payload) => window.__shell.tapPush(payload), tap)
  await expect.poll(() => pathOf(page)).toBe('/dev/kit')
  // Gives a second opening time to happen, as the first one already satisfies the check of the
  // path.
  await page.waitForTimeout(600)
  // One page opened adds one entry to the history. A second would make it two.
  expect(await page.evaluate(() => history.length)).toBe(before + 1)
  // The page was opened from `/mine`, yet back leads to `/home`: the button follows the parent and
  // not the history.
  await page.getByRole('button', { name: '返回' }).click()
  await expect.poll(() => pathOf(page)).toBe('/home')
})

for (const platform of ['android', 'ios'] as const) {
  test(`before the consent, ${platform} starts no ad and asks for no permission`, async ({ page, as }) => {
    await as(LIN)
    await page.addInitScript(playShell, platform)
    // Runs with each document that loads, so the app finds no consent when it starts.
    await page.addInitScript((key) => localStorage.removeItem(key), CONSENT)
    await page.goto('/home')
    await started(page)
    // The test looks for calls that must not come, so it leaves the app a second to make them.
    await page.waitForTimeout(1000)
    const unwanted = /PangleAd\.(initialize|showSplash)|requestPermission|AndroidPrivacy|SplashScreen\./
    expect((await asked(page)).filter((call) => unwanted.test(call))).toEqual([])
  })
}

test('a link from outside never leaves the app', async ({ page, as }) => {
  await as(LIN)
  await page.addInitScript(playShell, 'ios')
  await page.goto('/home')
  await started(page)
  // What follows `open` begins with two slashes. A browser would read `//example.com/exam` as
  // another host, so the app has to keep it as a path on its own, which the check for `localhost`
  // confirms.
  await page.evaluate(() => window.__shell.openLink('yunqizhou://open//example.com/exam'))
  await page.waitForURL('**/example.com/exam')
  expect(new URL(page.url()).hostname).toBe('localhost')
})

/*
 * Checks what stands between a user and the app: the consent card, the guide, a forced upgrade and
 * the reload to another version. A played native shell records the calls the app makes and gives
 * answers a test can change. Init scripts and routes are set before the page opens, since the app
 * acts on them while it starts. Several tests look for something that must not happen, so they
 * pause before they read the result.
 */
import type { Page } from '@playwright/test'
import { playShell } from '../src/features/dev/shell/playShell'
import { expect, pathOf, test } from './fixtures'

/** May not go on with an old app. */
const FORCED = '13800000007'

/**
 * Gives the recorded calls in order as text such as `App.exitApp`, which the tests compare or
 * match.
 */
const calls = (page: Page) =>
  page.evaluate(() => window.__shell.calls.map(({ name, operation }) => `${name}.${operation}`))

/**
 * Sends only the event that a return to the app would bring; the page was visible throughout.
 */
const comeBack = (page: Page) => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))

/**
 * A quick flick at a fixed height. With `by` at -100 the finger goes from 200 over 170 and 140 to
 * 100. The end carries no touch points, as the protocol demands.
 */
async function swipe(page: Page, by: number) {
  const client = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', x?: number) =>
    client.send('Input.dispatchTouchEvent', { type, touchPoints: x === undefined ? [] : [{ x, y: 400 }] })
  await touch('touchStart', 200)
  for (const part of [0.3, 0.6, 1]) await touch('touchMove', 200 + by * part)
  await touch('touchEnd')
}

test.describe('on a new phone', () => {
  test.use({ firstStart: true })

  // An empty `refused` means that leaving makes no shell call on that platform; the page then asks
  // the user to close the app by hand.
  for (const { platform, refused, started } of [
    {
      platform: 'android',
      refused: 'App.exitApp',
      started: ['AndroidPrivacy.agree', 'AndroidNotification.requestPermission'],
    },
    {
      platform: 'ios',
      refused: '',
      started: ['PangleAd.initialize', 'LocalNotifications.requestPermissions'],
    },
  ]) {
    test(`the first start on ${platform} begins nothing before the consent`, async ({ page }) => {
      await page.addInitScript(playShell, platform)
      await page.goto('/')
      const agree = page.getByRole('button', { name: '同意并继续' })
      await page.getByRole('button', { name: '不同意', exact: true }).click()
      await page.getByRole('button', { name: '退出应用' }).click()
      // The exit is only recorded and the page stays open, so a reload plays the next start. The
      // other platform returns to the card by its own button.
      if (refused) {
        await expect.poll(() => calls(page)).toContain(refused)
        await page.reload()
      } else {
        await expect(page.getByText('请手动关闭应用')).toBeVisible()
        await page.getByRole('button', { name: '我再想想' }).click()
      }
      await expect(agree).toBeVisible()
      await page.waitForTimeout(1000)
      // Covers both platforms in one pattern; `requestPermission` also matches
      // `LocalNotifications.requestPermissions`. The exit call isn't part of it and may be in the
      // record.
      const early = /PangleAd\.(initialize|showSplash)|SplashScreen\.|AndroidPrivacy|requestPermission/
      expect((await calls(page)).filter((call) => early.test(call))).toEqual([])

      await agree.click()
      // Other calls may lie between or after these, and their order is free.
      await expect.poll(() => calls(page)).toEqual(expect.arrayContaining(started))
      // The guide in place of the card shows that the consent outlived the page.
      await page.reload()
      await expect(page.getByRole('dialog', { name: '认识云岐舟' })).toBeVisible()
      await expect(agree).toBeHidden()
    })
  }

  test('a browser stays on the card: it neither closes nor claims a consent that it cannot keep', async ({
    page,
  }) => {
    // Closing is made harmless so that the test keeps its page, and each write to storage fails as
    // if it were full.
    await page.addInitScript(() => {
      window.close = () => undefined
      Storage.prototype.setItem = () => {
        throw new DOMException('full', 'QuotaExceededError')
      }
    })
    await page.goto('/')
    await page.getByRole('button', { name: '不同意', exact: true }).click()
    await page.getByRole('button', { name: '退出应用' }).click()
    await expect(page.getByText('确认退出')).toBeHidden()

    await page.getByText('《服务条款》').click()
    const terms = page.getByRole('dialog', { name: '服务条款' })
    await expect(terms).toContainText('法律适用与争议解决')
    await terms.getByText('返回').click()
    await expect(terms).toBeHidden()

    await page.getByRole('button', { name: '同意并继续' }).click()
    await expect(page.getByRole('alert')).toContainText('没能保存您的选择')
  })

  test('nobody outruns the card: before the consent no tap counts', async ({ page }) => {
    // Does nothing until the request for the card's script comes in; from then on it lets that
    // request through. Called earlier, it would leave the script waiting for good, so the test
    // calls it only after its first tap and pause.
    let arrive = () => {}
    await page.route(/assets\/FirstRun-/, async (route) => {
      await new Promise<void>((resolve) => (arrive = resolve))
      await route.continue()
    })
    await page.goto('/')
    const tryOut = page.getByRole('button', { name: '先体验', includeHidden: true })
    await page.waitForFunction(() => Boolean(window.appRouter))
    // The place is measured once and tapped by coordinates. A tap through the locator would wait
    // until the button can be reached, while here the finger must land whatever lies on top.
    const { x, y, width, height } = (await tryOut.boundingBox())!
    const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2)
    await tap()
    await page.waitForTimeout(500)
    expect(pathOf(page)).toBe('/')
    arrive()
    await page.getByRole('button', { name: '同意并继续' }).click()
    await page.getByRole('button', { name: '跳过' }).click()
    // Leaves time for the early tap to take effect late, which it must not do. The same tap then
    // works, so the place was right all along.
    await page.waitForTimeout(600)
    expect(pathOf(page)).toBe('/')
    await tap()
    await expect.poll(() => pathOf(page)).toBe('/consultation')
  })

  test('the guide follows the finger, spares the legal pages and never comes back', async ({ page }) => {
    // Only the consent is stored, and again at each load. After the reload below, the guide can
    // stay away only because of what it stored itself.
    await page.addInitScript(() => localStorage.setItem('yunqizhou_privacy_consent', '1'))
    const guide = page.getByRole('dialog', { name: '认识云岐舟' })
    const slide = (number: number) => guide.getByRole('button', { name: `第 ${number} 页`, exact: true })
    await page.goto('/terms')
    await page.waitForTimeout(1000)
    await expect(guide).toBeHidden()

    await page.goto('/')
    await expect(slide(1)).toHaveAttribute('aria-current', 'true')
    // Each row is the finger's way and the page it ends on, starting from page 1. To the right
    // there is nothing before page 1, 40 is too short to turn, and a further swipe on page 3 stays
    // there.
    for (const [by, number] of [
      [100, 1],
      [-40, 1],
      [-100, 2],
      [-100, 3],
      [-100, 3],
      [100, 2],
    ] as const) {
      await swipe(page, by)
      await expect(slide(number)).toHaveAttribute('aria-current', 'true')
    }
    await slide(3).click()
    await guide.getByRole('button', { name: '立即开始' }).click()
    await expect(guide).toBeHidden()
    await page.reload()
    await page.waitForTimeout(1000)
    await expect(guide).toBeHidden()
  })
})

test('nobody gets past a forced upgrade, until the app is new enough', async ({ page, as }) => {
  await as(FORCED)
  await page.addInitScript(playShell, 'android')
  await page.goto('/home')
  const gate = page.getByRole('dialog', { name: '发现新版本' })
  await expect(gate).toContainText('要求版本 v3.5.0 及以上')
  const tab = await page.getByRole('navigation').getByRole('button', { name: '我的' }).boundingBox()
  // Tapped by coordinates, because the gate covers the button and a locator would wait for it to
  // be free.
  await page.touchscreen.tap(tab!.x + tab!.width / 2, tab!.y + tab!.height / 2)
  await page.keyboard.press('Escape')
  await expect(gate).toBeVisible()
  expect(pathOf(page)).toBe('/home')

  await gate.getByRole('button', { name: '立即更新' }).click()
  await expect.poll(() => calls(page)).toContain('AndroidUpdater.forceUpdateUrl')
  // Changes the shell's answer in the open page. The gate goes without a reload once the app comes
  // back and asks for its version again.
  await page.evaluate(() => {
    window.__shell.answers.App!.getInfo = { version: '3.5.0' }
  })
  await comeBack(page)
  await expect(gate).toBeHidden()
})

test.describe('when the site serves another version', () => {
  // the app looks for new versions only on hosts that aren't local
  const elsewhere = (base: string, path: string) => base.replace('localhost', 'app.localhost') + path

  let served: string
  let loads: string[]
  // `served` is read at each request, so a test can change the version midway. `loads` keeps the
  // query of each real page load; moves by the router load nothing and don't appear.
  test.beforeEach(async ({ page, as }) => {
    served = '9.9.9'
    loads = []
    await as('nobody')
    await page.route('**/version.json?*', (route) => route.fulfill({ json: { v: served } }))
    page.on('request', (request) => {
      if (request.isNavigationRequest()) loads.push(new URL(request.url()).search)
    })
  })

  test('the page reloads once, and its address is soon clean again', async ({ page, baseURL }) => {
    // The first load has `?a=1`, the reload adds `_v`. After that, coming back with the same
    // version on offer must not cause a third.
    await page.goto(elsewhere(baseURL!, '/terms?a=1'))
    await page.waitForURL('**/terms?a=1&_v=9.9.9')
    await page.waitForResponse('**/version.json?*')
    await comeBack(page)
    await page.waitForTimeout(500)
    expect(loads).toEqual(['?a=1', '?a=1&_v=9.9.9'])

    // This address has no query, so the route above lets it pass and the server's real version
    // comes back. With that one served, the app has no reason to keep `_v`.
    served = await page.evaluate(
      async () => ((await (await fetch('/version.json')).json()) as { v: string }).v,
    )
    await comeBack(page)
    await page.waitForURL('**/terms?a=1')
    // Going away and back shows that the history entry itself was cleaned too.
    await page.evaluate(() => window.appRouter.push('/privacy'))
    await page.goBack()
    await page.waitForURL('**/terms?a=1')
  })

  test('unfinished work is never reloaded away', async ({ page, baseURL }) => {
    const phone = page.getByLabel('手机号')
    served = ''
    await page.goto(elsewhere(baseURL!, '/login'))
    await phone.fill('138')
    // The other version turns up only once something has been typed. The list must still hold the
    // single first load, whose address had no query.
    served = '9.9.9'
    await comeBack(page)
    await page.waitForTimeout(500)
    expect(loads).toEqual([''])
    // With the field emptied there is nothing to lose, and the same event now brings the reload.
    await phone.fill('')
    await comeBack(page)
    await page.waitForURL('**/login?_v=9.9.9')
  })
})

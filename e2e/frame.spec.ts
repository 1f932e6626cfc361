/*
 * Checks the frame around the pages: swipes, the bottom tabs, the strip and dialogs that lie over
 * a page, and the way back from a failed load. Tests sign in first, open a page, wait where needed
 * until the frame can take a swipe, and then compare the address, the history length or measured
 * boxes. Results that must come are polled; results that must not come are read after a fixed
 * pause, since a poll would pass before the mistake had time to happen.
 */
import type { Page } from '@playwright/test'
import { expect, LIN, swipe, test } from './fixtures'

// one would pop up over the community
test.beforeEach(({ control }) => control.world({ announcements: [] }))

const place = (page: Page) => page.url().replace(/^https?:\/\/[^/]+/, '')
/**
 * A push adds an entry and a replace does not, so the length tells which of the two a swipe
 * caused.
 */
const entries = (page: Page) => page.evaluate(() => history.length)
const bottomTab = (page: Page) => page.locator('[data-bottom-tab]')

/** The badge comes with the rest of the frame, the swipes among it. */
const frameReady = (page: Page) => expect(page.getByLabel(/条未读消息/)).toBeVisible()

/** A list that arrives takes away what the finger lies on, and with it the swipe. */
const still = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<void>((done) => {
        // Each change in the page starts the 500 ms anew, so the promise resolves only after half
        // a second without any added or removed node.
        const seen = new MutationObserver(() => {
          clearTimeout(timer)
          timer = setTimeout(end, 500)
        })
        function end() {
          seen.disconnect()
          done()
        }
        // Declared after the observer that uses it, which works because observer callbacks run
        // only once this function has finished. The first timer also ends the wait on a page that
        // doesn't change at all.
        let timer = setTimeout(end, 500)
        seen.observe(document.body, { childList: true, subtree: true })
      }),
  )

test('swipes lead through the training tab and end at its last page', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/consultation')
  await frameReady(page)
  const first = await entries(page)
  // The number is how many history entries there are beyond the first count. Entering the cases
  // adds one, moving between their tabs adds none, entering the exams adds the second. The last
  // swipe finds no further page, so both address and count stay.
  for (const [path, more] of [
    ['/medical-case?tab=write', 1],
    ['/medical-case?tab=history', 1],
    ['/exam', 2],
    ['/exam', 2],
  ] as const) {
    await still(page)
    await swipe(page, 420, -150)
    await expect.poll(() => place(page)).toBe(path)
    expect(await entries(page)).toBe(first + more)
  }
})

test('one swipe is one page, also below the end of a short one', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/home')
  await frameReady(page)
  for (const path of ['/mine', '/notifications', '/notification-settings'])
    await page.evaluate((to) => window.appRouter.push(to), path)
  // Three pushes lie above /home, so one step back from the settings is /notifications. A swipe
  // counted twice would end at /mine, and the pause leaves time for that.
  await swipe(page, 740, 330)
  await page.waitForTimeout(600)
  expect(place(page)).toBe('/notifications')

  await bottomTab(page).getByText('社区').tap()
  await expect.poll(() => place(page)).toBe('/community')
  // There is a page to go back to in the history, yet a swipe to the right on the first tab of a
  // bottom page must not take it. The swipe to the left then shows that swipes do work at this
  // height.
  await swipe(page, 740, 330)
  await page.waitForTimeout(600)
  expect(place(page)).toBe('/community')
  await swipe(page, 740, -150)
  await expect.poll(() => place(page)).toBe('/community?tab=discussion')
})

test('a swipe on a row that scrolls moves only the row; beside it, it goes back', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  // a strip would move the row while the finger is on it
  await control.world({ assessments: [] })
  await page.goto('/home')
  await frameReady(page)
  await page.evaluate(() => window.appRouter.push('/dev/frame'))
  const chips = page.getByTestId('chips')
  // The row is measured before each swipe so that the finger lands on its middle, wherever the
  // layout has put it.
  const onChips = async (dx: number) => {
    const { y = 0, height = 0 } = (await chips.boundingBox()) ?? {}
    await swipe(page, y + height / 2, dx)
  }
  await onChips(-150)
  await expect.poll(() => chips.evaluate((row) => row.scrollLeft)).toBeGreaterThan(100)
  // Twice the way of the first swipe, to bring the row back to its start before the next one
  // pushes against that end.
  await onChips(300)
  // at the row's end too
  await onChips(150)
  expect(place(page)).toBe('/dev/frame')
  await swipe(page, 500, 150)
  await expect.poll(() => place(page)).toBe('/home')
})

test('a finger that slides to the right does not leave a running chat', async ({ page, as }) => {
  await as(LIN)
  const asked: string[] = []
  // Once a listener is set, Playwright no longer dismisses dialogs by itself, and an open one
  // would block the page.
  page.on('dialog', (dialog) => {
    asked.push(dialog.message())
    void dialog.dismiss()
  })
  await page.goto('/consultation')
  await frameReady(page)
  await page.evaluate(() => window.appRouter.push('/text-chat/c125'))
  await expect(page.getByRole('log')).toBeVisible()
  await swipe(page, 300, 150)
  await page.waitForTimeout(300)
  // One comparison covers both failures: another address, or a question whose text would follow
  // the address in the list.
  expect([place(page), ...asked]).toEqual(['/text-chat/c125'])
})

test('the open tab is lit, however it was reached', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/consultation')
  // A locator looks the element up at each use, so this one follows the mark from tab to tab.
  const lit = bottomTab(page).locator('[aria-current=page]')
  await expect(lit).toHaveText(/训练/)
  for (const [name, path] of [
    ['社区', '/community'],
    ['我的', '/mine'],
  ] as const) {
    await bottomTab(page).getByText(name).click()
    await expect.poll(() => place(page)).toBe(path)
    await expect(lit).toHaveText(new RegExp(name))
  }
  await page.goBack()
  await expect(lit).toHaveText(/社区/)
})

test('a tapped tab is lit in the very next frame, before its page is built', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/consultation')
  await bottomTab(page).getByText('首页').tap()
  await expect.poll(() => place(page)).toBe('/home')
  // Not awaited here, because it resolves only after the tap below; awaiting it at once would hang
  // the test.
  const nextFrame = page.evaluate(
    () =>
      new Promise((done) => {
        const look = () =>
          done([document.querySelector('[data-bottom-tab] [aria-current]')?.textContent, location.pathname])
        // Capturing on the window puts this ahead of handlers further down. The frame callback
        // runs after the click has been handled, so it sees what that frame is about to paint,
        // with /home still in the address.
        addEventListener('click', () => requestAnimationFrame(look), { capture: true, once: true })
      }),
  )
  await bottomTab(page).getByText('训练').tap()
  expect(await nextFrame).toEqual([expect.stringContaining('训练'), '/home'])
  await expect.poll(() => place(page)).toBe('/consultation')
})

test('lists and notices keep above the tab bar, also with a bottom inset', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/dev/frame')
  const total = () =>
    page.evaluate(() =>
      Number.parseInt(document.documentElement.style.getPropertyValue('--bottom-tab-total'), 10),
    )
  // Until the property is set the parse gives NaN, which fails the comparison and keeps the poll
  // going.
  await expect.poll(total).toBeGreaterThan(56)
  const before = await total()
  await page.evaluate(() => document.documentElement.style.setProperty('--safe-area-bottom', '34px'))
  await expect.poll(total).toBe(before + 20)

  await page.getByRole('button', { name: '提示' }).tap()
  const bar = await bottomTab(page).boundingBox()
  const notice = page.getByText('已保存')
  // The distance from the lower edge of the notice's box to the upper edge of the bar. It is
  // polled because the notice may still be moving.
  const gap = async () => {
    const box = await notice.locator('..').boundingBox()
    return bar!.y - (box!.y + box!.height)
  }
  await expect.poll(gap).toBe(12)

  // Only at the very end of the page can the bar cover the last row, so its lower edge is compared
  // there.
  await page.evaluate(() => window.scrollTo(0, document.body.scrollHeight))
  const last = await page.getByText('第 40 行').boundingBox()
  expect(last!.y + last!.height).toBeLessThanOrEqual(bar!.y)
})

test('an announced assessment leaves room, stays off its own pages and can be closed for good', async ({
  page,
  as,
}) => {
  await as(LIN)
  await page.goto('/consultation-history')
  const strip = page.getByLabel('考核提醒')
  const header = page.locator('header')
  const top = async () => (await header.boundingBox())?.y
  // Read once and not polled, as it holds only until the strip arrives and pushes the header down
  // to 36.
  expect(await top()).toBe(0)
  await expect(strip).toContainText('内科住院医师季度综合考核')
  await expect.poll(top).toBe(36)

  await strip.getByRole('button', { name: '进入' }).tap()
  await expect.poll(() => place(page)).toBe('/assessment/a101/take')
  await expect(strip).toBeHidden()
  await page.goBack()
  await expect(strip).toBeVisible()

  await strip.getByRole('button', { name: '关闭' }).tap()
  await expect.poll(top).toBe(0)
  // Waiting begins before the reload so that the answer can't slip by. Without the answer, a
  // hidden strip would prove nothing, since it could still be on its way.
  const asked = page.waitForResponse(/assessment\/my\/list/)
  await page.reload()
  await asked
  await page.waitForTimeout(300)
  await expect(strip).toBeHidden()
})

test('without a phone number only the tab bar and the profile can be used', async ({ page, control }) => {
  const { user, loginToken } = await control.session({ username: 'wuming' })
  // The account has no phone number for `as` to sign in with, so its session is put into storage
  // before the app's scripts run.
  await page.addInitScript(
    (stored) => Object.entries(stored).forEach(([key, value]) => localStorage.setItem(key, value)),
    {
      user: JSON.stringify(user),
      loginToken,
      yunqizhou_privacy_consent: '1',
      yunqizhou_onboarding_completed: '1',
    },
  )
  await page.goto('/home')
  const gate = page.getByRole('dialog', { name: '绑定手机号' })
  await expect(bottomTab(page)).toBeVisible()
  await expect(gate).toBeVisible()
  await bottomTab(page).getByRole('button', { name: '训练' }).tap()
  await expect.poll(() => place(page)).toBe('/consultation')
  await expect(gate).toBeVisible()
  await gate.getByRole('button', { name: '去绑定手机号' }).tap()
  await expect.poll(() => place(page)).toBe('/profile')
  await expect(gate).toBeHidden()

  await page.getByLabel('手机号').fill('13912345678')
  await page.getByRole('button', { name: '保存修改' }).tap()
  await page.getByRole('button', { name: '知道了' }).tap()
  // Saving the number leads back to the page that was open before the profile.
  await expect.poll(() => place(page)).toBe('/consultation')
  await expect(gate).toBeHidden()
})

test('the privacy policy can be read without scripts', async ({ browser, baseURL }) => {
  // This page has a context of its own, outside the fixtures, so it needs the base address passed
  // in and has to be closed here.
  const page = await browser.newPage({ javaScriptEnabled: false, baseURL })
  await page.goto('/privacy.html')
  await expect(page).toHaveTitle('隐私政策 - 云岐舟')
  await expect(page.getByText('JPush').first()).toBeVisible()
  await page.close()
})

test('a first page that did not load can be tried again', async ({ page, as }) => {
  await as(LIN)
  // Matches script names such as `/assets/HomePage-x1.js`. The app itself still starts and can
  // offer the retry, which succeeds only after the route is lifted.
  const pages = /\/assets\/\w+Page-/
  await page.route(pages, (route) => route.abort())
  await page.goto('/consultation')
  const retry = page.getByRole('button', { name: '重新加载' })
  await expect(retry).toBeVisible()
  await page.unroute(pages)
  await retry.tap()
  await expect(page.getByText('临床场景').first()).toBeVisible()
  await expect(retry).toBeHidden()
})

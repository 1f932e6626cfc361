/*
 * Checks the landing page, the home page and the daily overview dialog in a browser with touch
 * input. A test first chooses the user with as and prepares data or faults through control, and
 * only then opens the page, because start-up already reads localStorage and asks the backend. What
 * the page shows is then compared with its path or with the requests that control has logged.
 * Several tests call undisturbed before opening the page, so that neither the dialog nor the
 * reminder strip gets in the way.
 */
import type { Page } from '@playwright/test'
import { expect, LIN, pathOf, STUDENT, test, type Control } from './fixtures'

// the browser's days are those of its own time zone, and so are the world's
test.use({ serverEnv: { TZ: 'Asia/Shanghai' } })

const PARTS = [
  '/community/news/list',
  '/exams/question-bank/stats/today',
  '/consultation/today-overview/u1001',
  '/membership/status',
  '/competence/profile/v2',
  '/exams/member-daily',
]
const OVERVIEW = '/consultation/today-overview/u1001'
const KEY = 'yqz_daily_overview_date'

/** One finger from one point to another, as the browser gets it from a touch screen. */
async function drag(page: Page, from: { x: number; y: number }, { dx = 0, dy = 0 }) {
  // Playwright's own touchscreen can only tap, so the moves go through the DevTools protocol,
  // which ties this helper to Chromium.
  const client = await page.context().newCDPSession(page)
  // part is the share of the way already covered: with dx = -40 and part = 0.3 the finger is at
  // from.x - 12. A touchEnd must carry no points, hence the empty list when part is missing.
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', part?: number) =>
    client.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: part === undefined ? [] : [{ x: from.x + dx * part, y: from.y + dy * part }],
    })
  await send('touchStart', 0)
  for (let step = 1; step <= 10; step++) await send('touchMove', step / 10)
  await send('touchEnd')
  await client.detach()
}

const pull = (page: Page) => drag(page, { x: 195, y: 400 }, { dy: 200 })
const slides = (page: Page) => page.getByLabel('训练推荐').locator('li')
const shownSlide = (page: Page) => page.getByLabel('训练推荐').locator('li:not([inert]) h2')
const overview = (page: Page) => page.getByRole('dialog').filter({ hasText: '今日概览' })
const tab = (page: Page, name: string) => page.getByLabel('主导航').getByRole('button', { name })

/** Nothing opens over the page or pushes it down. */
async function undisturbed(page: Page, control: Control) {
  // Must run before the page is opened. Without assessments there is no reminder strip, and the
  // init script runs ahead of the page's own code on every load, so the overview finds today's
  // date stored and stays closed.
  await control.world({ assessments: [] })
  await page.addInitScript((key) => {
    const now = new Date()
    // getMonth() counts from 0, hence the + 1. padStart widens the 5th of March to 03-05 and
    // leaves the four digits of the year alone; in another format the day would not equal the one
    // the app stores.
    const day = [now.getFullYear(), now.getMonth() + 1, now.getDate()]
    localStorage.setItem(key, day.map((part) => String(part).padStart(2, '0')).join('-'))
  }, KEY)
}

test.describe('landing page', () => {
  test('a visitor is inside with one tap, and the landing page then leads home', async ({ page, as }) => {
    await as('nobody')
    await page.goto('/')
    await page.getByRole('button', { name: '先体验' }).tap()
    await expect.poll(() => pathOf(page)).toBe('/consultation')
    await page.goto('/')
    await expect(page.getByRole('heading', { name: '体验用户' })).toBeVisible()
  })

  test('both modes lead a visitor to the login; the Android app offers no trial', async ({ page, as }) => {
    await as('nobody')
    await page.addInitScript(() =>
      Object.assign(window, { Capacitor: { getPlatform: () => 'android', isNativePlatform: () => true } }),
    )
    for (const name of ['登录进入', '登录参加']) {
      await page.goto('/')
      await page.getByRole('button', { name }).tap()
      await expect.poll(() => pathOf(page)).toBe('/login')
    }
    await page.goto('/')
    // Seeing this button first proves that the page is drawn; on a blank page the check for a
    // hidden trial button would pass at once.
    await expect(page.getByRole('button', { name: '登录进入' })).toBeVisible()
    await expect(page.getByRole('button', { name: '先体验' })).toBeHidden()
  })

  test('a visitor sees it and taps it before the app has come; a guest sees nothing of it', async ({
    page,
    as,
  }) => {
    await as('nobody')
    // Holds back the main bundle. Each matching request puts its own resolve into arrive, so
    // arrive() lets go the request held last and does nothing if none has come yet.
    let arrive = () => {}
    await page.route(/assets\/index-/, async (route) => {
      await new Promise<void>((resolve) => (arrive = resolve))
      await route.continue()
    })
    // The load event waits for the held bundle, so goto must return as soon as the navigation is
    // committed, or it would wait for an arrive() that comes later in the test.
    await page.goto('/', { waitUntil: 'commit' })
    const trial = page.getByRole('button', { name: '先体验' })
    await trial.tap()
    await expect(trial).toBeDisabled()
    arrive()
    await expect.poll(() => pathOf(page)).toBe('/consultation')

    const script = page.waitForResponse(/start\.js/)
    await page.goto('/', { waitUntil: 'commit' })
    await script
    await page.waitForTimeout(200)
    await expect(page.locator('#app')).toBeEmpty()
    arrive()
    await expect.poll(() => pathOf(page)).toBe('/home')
  })

  for (const [what, name, path] of [
    ['button', '🎯 训练', '/consultation'],
    ['link', '我的患者', '/my-patients'],
  ] as const)
    test(`a member sees home and taps a ${what} before the app has come`, async ({ page, as }) => {
      await as(LIN)
      let arrive = () => {}
      await page.route(/assets\/index-/, async (route) => {
        await new Promise<void>((resolve) => (arrive = resolve))
        await route.continue()
      })
      await page.goto('/', { waitUntil: 'commit' })
      await expect(page.getByRole('heading', { name: '林知远' })).toBeVisible()
      await page.getByRole(what, { name }).tap()
      // data-tapped is the sign that the early tap was recorded. Only then is the bundle released,
      // so reaching the path proves that the app carries out a tap made before it was there.
      await expect(page.locator('#app')).toHaveAttribute('data-tapped')
      arrive()
      await expect.poll(() => pathOf(page)).toBe(path)
    })

  for (const [width, height] of [
    [390, 844],
    [390, 664],
    [360, 640],
    [320, 568],
  ] as const)
    test(`it is one screen at ${width} × ${height}`, async ({ page, as }) => {
      await page.setViewportSize({ width, height })
      await as('nobody')
      await page.goto('/')
      await expect(page.getByText('登录参加')).toBeInViewport({ ratio: 1 })
      await page.waitForLoadState('networkidle')
      // scrollWidth and scrollHeight are at least as large as the viewport, so equality with it
      // means that nothing sticks out in either direction. The network must be quiet first, since
      // a late image or font could still add height.
      const size = () => [document.documentElement.scrollWidth, document.documentElement.scrollHeight]
      expect(await page.evaluate(size)).toEqual([width, height])
    })
})

test.describe('refreshing', () => {
  test('rests for a minute; the greeting is that of the hour', async ({ page, as, control }) => {
    const morning = new Date()
    // 00:59:20 UTC is 08:59:20 in Shanghai, forty seconds before nine. The 30 s and 31 s skipped
    // below lead past nine, so the greeting has to change from 早上好 to 上午好.
    morning.setUTCHours(0, 59, 20, 0)
    await page.clock.install({ time: morning })
    await as(LIN)
    await undisturbed(page, control)
    await page.goto('/home')
    await expect(page.getByText('早上好，欢迎回来')).toBeVisible()
    await expect(page.getByText('尊享会员 · 生效中')).toBeVisible()

    const counts = async () => {
      const paths = (await control.requests()).map(({ path }) => path)
      return PARTS.map((part) => paths.filter((path) => path === part).length)
    }
    const leaveAndReturn = async (after: number) => {
      await tab(page, '训练').tap()
      await expect.poll(() => pathOf(page)).toBe('/consultation')
      await page.clock.fastForward(after)
      await tab(page, '首页').tap()
      await expect(page.getByText('欢迎回来')).toBeVisible()
    }
    await expect.poll(counts).toEqual(PARTS.map(() => 1))
    await leaveAndReturn(30_000)
    // An unwanted second refresh would need a moment to reach the log; without the pause the count
    // would be taken too early to notice it.
    await page.waitForTimeout(500)
    expect(await counts()).toEqual(PARTS.map(() => 1))
    // 30 s and 31 s make 61 s since the first refresh. The first return must not have started the
    // minute anew, or 31 s would be too short.
    await leaveAndReturn(31_000)
    await expect(page.getByText('上午好，欢迎回来')).toBeVisible()
    await expect.poll(counts).toEqual(PARTS.map(() => 2))
  })

  test('one failing call costs only its own part; a pull waits for the slowest but not for the news', async ({
    page,
    as,
    control,
  }) => {
    await as(LIN)
    await undisturbed(page, control)
    await control.fault({ path: '/membership/status', status: 500 })
    await page.goto('/home')
    await expect(page.getByText('酸碱失衡判读')).toBeVisible()
    await expect(page.getByText('脓毒症第一小时')).toBeVisible()
    await expect(page.getByText('今日专属试卷已生成')).toBeAttached()
    await expect(page.getByRole('link', { name: /会员中心.*查看/ })).toBeVisible()

    await control.heal()
    await control.fault({ path: OVERVIEW, delayMs: 1500 })
    await control.fault({ path: '/community/news/list', delayMs: 4000 })
    const news = page.waitForResponse(/news\/list/).then(() => 'news')
    const slowest = page.waitForResponse(/today-overview/)
    const indicator = page.getByText('正在刷新...')
    await pull(page)
    await expect(indicator).toBeVisible()
    await page.waitForTimeout(900)
    await expect(indicator).toBeVisible()
    await slowest
    // Whichever comes first names the winner: the indicator should go at about 1.5 s, with the
    // delayed overview, while the news arrive at about 4 s. An indicator that waited for them
    // would let 'news' win.
    expect(
      await Promise.race([
        news,
        expect(indicator)
          .toBeHidden()
          .then(() => 'indicator'),
      ]),
    ).toBe('indicator')
    await expect(page.getByText('尊享会员 · 生效中')).toBeVisible()
  })

  test('news that did not come are not called none', async ({ page, as, control }) => {
    await as(STUDENT)
    await undisturbed(page, control)
    await control.fault({ path: '/community/news/list', status: 500 })
    await page.goto('/home')
    await expect(page.getByText('没能加载出来')).toBeVisible()
    await control.heal()
    // An empty list with status 200 is a real answer, so here the page may say that there is
    // nothing, which it may not after the 500 above.
    await control.fault({
      path: '/community/news/list',
      status: 200,
      body: { data: { items: [] } },
      times: 1,
    })
    await page.getByRole('button', { name: '重新加载' }).tap()
    await expect(page.getByText('暂无推荐内容')).toBeVisible()
  })

  test('what a lost connection kept back comes when it returns', async ({ page, as, context, control }) => {
    await as(LIN)
    await undisturbed(page, control)
    for (const path of ['/community/news/list', '/membership/status'])
      await control.fault({ path, status: 502 })
    await page.goto('/home')
    await expect(page.getByText('没能加载出来')).toBeVisible()
    await control.heal()
    // Nothing is asked for by hand: going offline and online again fires the browser's online
    // event, and the failed parts have to be fetched on that alone.
    await context.setOffline(true)
    await context.setOffline(false)
    await expect(page.getByText('脓毒症第一小时')).toBeVisible()
    await expect(page.getByText('尊享会员 · 生效中')).toBeVisible()
  })
})

test.describe('slides', () => {
  test('a guest sees two, and neither news nor weak points', async ({ page, as }) => {
    await as('guest')
    await page.goto('/home')
    await expect(slides(page).locator('h2')).toHaveText(['继续你的临床训练', '每天一份 AI 帮练卷'])
    await expect(page.getByText('开通会员 · 解锁全部特权')).toBeVisible()
    await expect(page.getByText(/为你推荐|能力短板/)).toHaveCount(0)
    expect(await page.evaluate(() => localStorage.getItem('yqz_home_streak'))).toContain('"days":1')
    await page.getByRole('button', { name: '能力画像' }).tap()
    await expect.poll(() => pathOf(page)).toBe('/login')
    await page.goto('/home')
    await page.getByRole('link', { name: '我的患者' }).tap()
    await expect(page.getByText('「我的患者」登录后可用')).toBeVisible()
    expect(pathOf(page)).toBe('/consultation')
  })

  test('a non-member sees four, a member no offer; only a real swipe turns them', async ({
    page,
    as,
    control,
  }) => {
    await as(STUDENT)
    await undisturbed(page, control)
    await page.clock.install()
    await page.goto('/home')
    await expect(slides(page)).toHaveCount(4)
    // Stops the page's clock a minute ahead, so that no timer turns the slides between two swipes.
    // pauseAt can only go forward, hence a time that the clock has not reached yet.
    await page.clock.pauseAt(Date.now() + 60_000)

    const title = await shownSlide(page).textContent()
    await drag(page, { x: 250, y: 200 }, { dx: -39 })
    await expect(shownSlide(page)).toHaveText(title ?? '')
    // One pixel more than the 39 that left the slide in place: 40 px is the least that counts as a
    // swipe. The same distance to the right brings the earlier title back.
    await drag(page, { x: 250, y: 200 }, { dx: -40 })
    await expect(shownSlide(page)).not.toHaveText(title ?? '')
    await drag(page, { x: 150, y: 200 }, { dx: 40 })
    await expect(shownSlide(page)).toHaveText(title ?? '')

    await control.fault({ path: '/membership/status', status: 200, body: { data: { is_vip: true } } })
    await page.clock.resume()
    await pull(page)
    await expect(slides(page)).toHaveCount(3)
    await expect(page.getByText('解锁全部高阶特权')).toHaveCount(0)
    await expect(page.getByText('有效期至 —')).toBeVisible()
  })
})

test.describe('daily overview', () => {
  test('opens after the first refresh, closes by itself and comes once a local day', async ({
    page,
    as,
    control,
  }) => {
    await as(LIN)
    await control.fault({ path: '/exams/member-daily', delayMs: 1500, times: 1 })
    const settled = page.waitForResponse(/member-daily/)
    await page.goto('/home')
    await expect(page.getByText('尊享会员 · 生效中')).toBeVisible()
    // Membership is on screen while member-daily is still held for 1.5 s, so a dialog here would
    // have opened before the refresh was complete.
    await expect(overview(page)).toHaveCount(0)
    await settled
    await expect(overview(page)).toContainText(/临床场景\s*2\s*次.*病历书写\s*1\s*份.*12\s*\/ 20 题/s)
    const opened = Date.now()
    await expect(overview(page)).toHaveCount(0)
    expect(Date.now() - opened).toBeGreaterThan(2000)

    const asked = page.waitForResponse(/member-daily/)
    await page.reload()
    await asked
    await page.waitForTimeout(500)
    await expect(overview(page)).toHaveCount(0)
  })

  test('stays after a touch, and its day is the local one', async ({ page, as }) => {
    // half past midnight in Shanghai is still yesterday in UTC
    const night = new Date()
    night.setUTCHours(16, 30, 0, 0)
    await page.clock.install({ time: night })
    await as(LIN)
    await page.goto('/home')
    await overview(page).getByText('今日概览').tap()
    // runFor fires the timers due within these five seconds, so a dialog that still meant to close
    // by itself would be gone.
    await page.clock.runFor(5000)
    await expect(overview(page)).toContainText('夜深了，林知远')
    // Adding eight hours and reading the result as UTC gives the Shanghai day: 16:30 becomes 00:30
    // of the next date, and the first ten characters are that date.
    const local = new Date(night.getTime() + 8 * 3_600_000).toISOString().slice(0, 10)
    expect(await page.evaluate((key) => localStorage.getItem(key), KEY)).toBe(local)
    await page.getByText('关闭', { exact: true }).tap()
    await expect(overview(page)).toHaveCount(0)
  })

  test('waits for whoever has left the tab before it was due', async ({ page, as, control }) => {
    await control.world({ announcements: [] })
    await as(LIN)
    await control.fault({ path: OVERVIEW, delayMs: 1500, times: 1 })
    const settled = page.waitForResponse(/today-overview/)
    await page.goto('/home')
    await tab(page, '社区').tap()
    await expect.poll(() => pathOf(page)).toBe('/community')
    await settled
    await page.waitForTimeout(500)
    // The day must not be marked as used while the overview stayed closed, or the return to home
    // would show nothing.
    expect(await page.evaluate((key) => localStorage.getItem(key), KEY)).toBeNull()
    await tab(page, '首页').tap()
    await expect(overview(page)).toBeVisible()
  })
})

test('nobody is offered a membership they may have', async ({ page, as, control }) => {
  await as(LIN)
  await undisturbed(page, control)
  await control.fault({ path: '/membership/status', status: 500 })
  await page.goto('/home')
  await expect(page.getByRole('link', { name: /会员中心.*查看/ })).toBeVisible()
  await expect(page.getByText('脓毒症第一小时')).toBeVisible()
  await expect(page.getByText(/开通/)).toHaveCount(0)
})

test('what is being read stays in place when a strip or weak points push in above', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  // The weak points are held for 5 s so that they come after the reader's place has been taken.
  // undisturbed is not used here, as it would keep the strip away.
  await control.fault({ path: '/competence/profile/v2', delayMs: 5000 })
  await page.goto('/home')
  await expect(page.getByText('脓毒症第一小时')).toBeAttached()
  const news = page.getByRole('heading', { name: '为你推荐' })
  // Puts the heading 300 px below the top of the window: with its top at 1100 the page scrolls by
  // 800.
  await news.evaluate((heading) => window.scrollBy({ top: heading.getBoundingClientRect().top - 300 }))
  // boundingBox() is relative to the viewport, so an unchanged y means the page has made up for
  // what was inserted above. Rounding drops fractions of a pixel.
  const place = async () => Math.round((await news.boundingBox())?.y ?? 0)
  const before = await place()
  await expect(page.getByLabel('考核提醒')).toBeVisible()
  await expect(page.getByText('你的能力短板')).toBeAttached()
  expect(await place()).toBe(before)
})

for (const [who, path, last] of [
  ['nobody', '/', 'AI 评价'],
  [LIN, '/home', '脓毒症第一小时'],
  [STUDENT, '/home', '脓毒症第一小时'],
] as const)
  test(`nothing moves while ${path} loads for ${who}`, async ({ page, as, control }) => {
    // tall enough to see what comes last
    await page.setViewportSize({ width: 390, height: 1200 })
    await as(who)
    await undisturbed(page, control)
    // The observer is in place before the page's own code runs, and buffered also delivers entries
    // from before it. The shifts are summed on window.seen to be read after loading; shifts that
    // follow a user's input count too, but the test makes none.
    await page.addInitScript(() => {
      const seen = { shift: 0 }
      Object.assign(window, { seen })
      new PerformanceObserver((list) => {
        for (const entry of list.getEntries())
          seen.shift += (entry as PerformanceEntry & { value: number }).value
      }).observe({ type: 'layout-shift', buffered: true })
    })
    await page.goto(path)
    await expect(page.getByText(last)).toBeVisible()
    await page.waitForTimeout(600)
    const { shift } = await page.evaluate(() => (window as unknown as { seen: { shift: number } }).seen)
    expect(shift).toBeLessThanOrEqual(0.02)
  })

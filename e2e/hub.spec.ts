/*
 * Checks the training hub, the history, the detail page and the blind box. Where a record changes
 * behind the page's back, the test calls the API itself through control.as(...) and then watches
 * what the page makes of it. Tests that need records of their own replace the world's data before
 * they open the page, so that the counts they expect are known.
 */
import type { Page } from '@playwright/test'
import { newConsultation } from '../backend/seed/consultations'
import { expect, GUEST_ID, LIN, pathOf, test } from './fixtures'

const tab = (page: Page, name: string) =>
  page.getByRole('navigation', { name: '主导航' }).getByRole('button', { name })
/**
 * Matches any link that contains the id, so an id that is the beginning of another, such as h1 and
 * h10, would find both cards.
 */
const card = (page: Page, id: string) =>
  page.getByRole('article').filter({ has: page.locator(`a[href*="/consultation-detail/${id}"]`) })
const RUNNING = 'c125'

// its announcement would lie over the page
test.beforeEach(({ control }) => control.world({ assessments: [] }))

test('the score of an encounter that has just ended arrives by itself', async ({ page, as, control }) => {
  await as(LIN)
  await page.clock.install()
  await page.goto(`/consultation-detail/${RUNNING}`)
  const score = page.getByRole('button', { name: /AI评价/ })
  await expect(score).toContainText('--')
  // Ended through the API, not by the page, so the reload finds the encounter ended but not yet
  // scored.
  await control.as(LIN).post('/consultation/end', { consultationId: RUNNING })
  await page.reload()
  // The button has to be seen in each of these states, so the lines must stay in this order; a
  // state that passed unseen would fail the test.
  await expect(score).toContainText('等待中...')
  await expect(score).toContainText('评价中...')
  await expect(score).toContainText(/\d+分/)
  await expect(page.getByText('AI评价已完成')).toBeVisible()

  await score.click()
  const dialog = page.getByRole('dialog', { name: '对话水平评价' })
  await expect(dialog).toContainText('漏问的必问要点')
  await dialog.getByRole('button', { name: '写病历' }).click()
  await expect(page.getByRole('heading', { name: '选择文书类型' })).toBeVisible()
  // The number of polls so far. Ten more seconds of the page's clock must add none, as a finished
  // score is no longer asked for.
  const asked = (await control.requests('/evaluation-tasks/by-target')).length
  await page.clock.runFor(10_000)
  expect(await control.requests('/evaluation-tasks/by-target')).toHaveLength(asked)
})

test('the hub stays where it was left, hears of a score meanwhile and belongs to one user', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await page.goto('/consultation')
  await expect(card(page, RUNNING)).toContainText('进行中的对话')
  await page.evaluate(() => window.scrollTo(0, 600))
  await tab(page, '我的').click()
  await expect(page.getByText('林知远')).toBeVisible()

  await control.as(LIN).post('/consultation/end', { consultationId: RUNNING })
  const loads = async () => (await control.requests('/consultation/history/u1001')).length
  const before = await loads()
  // Exactly one more load is expected while the hub is not on screen; the longer timeout leaves
  // the evaluation time to finish.
  await expect.poll(loads, { timeout: 12_000 }).toBe(before + 1)

  // what shows now was fetched while the page was left
  await control.fault({ path: '/consultation/history/*', status: 500 })
  await tab(page, '训练').click()
  await expect(card(page, RUNNING).getByRole('button', { name: /AI 评价 \d+分/ })).toBeVisible()
  await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(600)
  await control.heal()

  await tab(page, '我的').click()
  // Playwright dismisses a dialog nobody listens to, which would cancel the sign-out, so the
  // listener has to be there before the click.
  page.once('dialog', (dialog) => void dialog.accept())
  await page.getByRole('button', { name: '退出登录' }).click()
  await page.getByRole('button', { name: '先体验' }).click()
  await tab(page, '训练').click()
  // The test itself reloads nothing between the two users, so cards, count and scroll position of
  // the first one would show here if they were kept.
  await expect(page.getByText('0 次场景对话')).toBeVisible()
  await expect(page.getByRole('article')).toHaveCount(0)
  expect(await page.evaluate(() => window.scrollY)).toBe(0)
})

test('records that do not load are not called missing, and what is on screen stays', async ({
  page,
  as,
  control,
}) => {
  // 25 records with ten to a page make 10, 20 and 25 cards, so the last page is a short one.
  const records = Array.from({ length: 25 }, (_, index) => newConsultation({ id: `own${index}` }))
  await control.world({ consultations: records })
  await as(LIN)
  const broken = { path: '/consultation/history/*', status: 500 }
  await control.fault(broken)
  for (const path of ['/consultation', '/consultation-history']) {
    await page.goto(path)
    await expect(page.getByRole('alert')).toContainText('没能加载出来')
    await expect(page.getByText('还没有场景记录')).toHaveCount(0)
  }
  await control.heal()
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(page.getByRole('article')).toHaveCount(10)
  // times: 1 fails only the next page; the ten cards stay, and the retry fetches the page that was
  // missed, giving 20.
  await control.fault({ ...broken, times: 1 })
  await page.getByRole('button', { name: '加载更多' }).click()
  await page.getByRole('button', { name: '重试' }).click()
  await expect(page.getByRole('article')).toHaveCount(20)
  await page.getByRole('button', { name: '加载更多' }).click()
  await expect(page.getByText('已显示全部场景记录')).toBeVisible()
  await expect(page.getByRole('article')).toHaveCount(25)
})

test('going on with an encounter shows what was said on another device', async ({ page, as, control }) => {
  await as(LIN)
  await page.goto('/consultation')
  await expect(card(page, RUNNING)).toBeVisible()
  const line = { consultationId: RUNNING, message: '大便颜色有没有变浅？', sender: 'doctor' }
  await control.as(LIN).post('/consultation/reply', line)
  await card(page, RUNNING).getByRole('button', { name: '继续' }).click()
  await expect.poll(() => pathOf(page)).toBe(`/text-chat/${RUNNING}`)
  await expect(page.getByRole('log')).toContainText('大便颜色有没有变浅？')
})

test('a running hidden case tells its disease nowhere', async ({ page, as }) => {
  await as(LIN)
  for (const path of [
    '/consultation',
    '/consultation-history',
    '/consultation-detail/c124?showEval=expert',
  ]) {
    await page.goto(path)
    // Waiting for the running state first makes sure the records are drawn before the absence of
    // the disease is judged.
    await expect(page.getByText(/进行中/).first()).toBeVisible()
    await expect(page.getByText('支气管哮喘')).toHaveCount(0)
  }
  await expect(page.getByRole('dialog', { name: '人工评价' })).toContainText('等待点评')
})

test('a crafted id stays one part of the path', async ({ page, as, control }) => {
  await as(LIN)
  await control.fault({ path: '/consultation/detail/*', status: 404, body: { detail: '对话不存在或已删除' } })
  // The pattern also matches /api/user/x, which is what ../../user/x would resolve to below
  // /consultation/detail/. A wrong path is thus caught and compared instead of ending in a
  // timeout.
  const request = page.waitForRequest(/\/api\/(consultation|user)\/.*x$/)
  await page.goto('/consultation-detail/..%2F..%2Fuser%2Fx')
  expect(new URL((await request).url()).pathname).toBe('/api/consultation/detail/..%2F..%2Fuser%2Fx')
  await expect(page.getByRole('alert')).toContainText('对话不存在或已删除')
  await page.getByRole('button', { name: '返回列表' }).click()
  await expect.poll(() => pathOf(page)).toBe('/consultation')
})

test('a deleted record is gone from the list, and "back" does not return to it', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/consultation')
  await card(page, RUNNING).getByRole('link', { name: '详情' }).click()
  page.once('dialog', (dialog) => void dialog.accept())
  await page.getByRole('button', { name: '删除此记录' }).click()
  await expect.poll(() => page.url()).toContain('/consultation?tab=history')
  await expect(card(page, 'c124')).toBeVisible()
  await expect(card(page, RUNNING)).toHaveCount(0)
  // Were the detail page still an entry in the browser's history, this step back would open the
  // deleted record.
  await page.goBack()
  expect(pathOf(page)).toBe('/consultation')
})

test('the blind box draws again when a department fails, and stops for whoever leaves', async ({
  page,
  as,
  control,
}) => {
  await as('guest')
  await page.goto('/home')
  await tab(page, '训练').click()
  // The draw is held for a second so that leaving falls into it. Once the answer is in, a draw
  // that went on would take the page away from /home.
  await control.fault({ path: '/consultation/patient/ai-random', delayMs: 1000, times: 1 })
  const drawn = page.waitForResponse(/ai-random/)
  await page.getByRole('button', { name: '盲盒模式' }).click()
  await expect(page.getByRole('dialog')).toContainText('正在生成智能病人…')
  await page.goBack()
  await drawn
  await page.waitForTimeout(300)
  expect(pathOf(page)).toBe('/home')

  await tab(page, '训练').click()
  await control.fault({ path: '/disease/diseases', status: 500, times: 1 })
  await page.getByRole('button', { name: '盲盒模式' }).click()
  await expect.poll(() => pathOf(page)).toBe('/mode')
  // The last two requests are the failed one and the one that replaced it. They are sorted because
  // either department may come first.
  const asked = (await control.requests('/disease/diseases')).slice(-2)
  expect(asked.map(({ query }) => query.department).sort()).toEqual(['内科', '外科'])
})

test('a guest keeps three records and goes on by typing', async ({ page, as, control }) => {
  await as('guest')
  await page.goto('/consultation')
  // Four encounters are started, one more than a guest keeps. They are voice encounters, yet going
  // on with one leads to the text chat.
  for (const symptom of ['社区获得性肺炎', '2型糖尿病', '急性阑尾炎', '急性胆囊炎'])
    await control.as('guest').post('/consultation/start', {
      doctorId: GUEST_ID,
      symptom,
      department: '内科',
      mode: 'voice',
    })
  await page.reload()
  await expect(page.getByRole('article')).toHaveCount(3)
  await page.getByRole('button', { name: '继续' }).first().click()
  await expect.poll(() => pathOf(page)).toMatch(/^\/text-chat\//)
})

test('a long past is counted by the server and read in the history', async ({ page, as, control }) => {
  await as(LIN)
  const consultations = Array.from({ length: 101 }, (_, index) =>
    newConsultation({ id: `h${index}`, status: 'ended', ai_score: 80 }),
  )
  await control.world({ assessments: [], consultations })
  await page.goto('/consultation')
  await expect(page.getByText('101 次场景对话')).toBeVisible()
  await expect(page.getByText('--', { exact: true })).toHaveCount(3)
  await page.getByRole('link', { name: '查看更早的记录' }).click()
  await expect.poll(() => pathOf(page)).toBe('/consultation-history')
})

/*
 * Checks the notification badge, list, cards and settings, over the WebSocket channel as well as
 * over HTTP when the channel is silent or closed. Some tests let control.notify push through the
 * backend; others put standIn or a closing route in the channel's place, which has to happen
 * before the page is opened, since a socket already connected is not rerouted. fill gives a list
 * of known length, so page sizes and unread counts can be worked out.
 */
import type { Page, WebSocketRoute } from '@playwright/test'
import { notification } from '../backend/seed/notifications'
import { expect, LIN, LIN_ID, test, type Control } from './fixtures'

const evaluated = {
  title: '接诊评价出来了',
  content: '点开查看各维度得分。',
  notification_type: 'consultation_ai_evaluation_completed',
  extras: { consultation_id: 'c101' },
}

const badge = (page: Page, count: number) => page.getByLabel(`${count} 条未读消息`)
const cards = (page: Page) => page.getByRole('article')
const card = (page: Page, title: string) => cards(page).filter({ hasText: title })
const place = (page: Page) => page.url().replace(/^https?:\/\/[^/]+/, '')

/** 48 notifications, of which the newest 12 are unread. */
const fill = (control: Control) =>
  control.world({
    notifications: Array.from({ length: 48 }, (_, index) =>
      notification({ id: `own${index}`, title: `第 ${index + 1} 条`, is_read: index < 36 }),
    ),
  })

/** When the lists of an area were last told to reload. */
const stamped = (page: Page, area: string) =>
  page.evaluate((name) => {
    // Vue leaves the mounted app on its root element as __vue_app__; these are just the parts of
    // it that lead to the Pinia store.
    interface Mounted {
      __vue_app__: { config: { globalProperties: { $pinia: { state: { value: Record<string, never> } } } } }
    }
    const { __vue_app__: app } = document.querySelector('#app') as unknown as Mounted
    const state = app.config.globalProperties.$pinia.state.value.app as {
      refreshSignal: Record<string, number>
    }
    // A time stamp for the area, or 0 as long as nothing has asked its lists to reload.
    return state.refreshSignal[name]
  }, area)

/** Answers the channel as a server that has accepted the user and then does what the test says. */
async function standIn(page: Page, unread: number) {
  // The same array is handed out below and goes on filling, so a test can poll it.
  const asked: Array<Record<string, unknown>> = []
  // Holds the latest socket, because there is none until the page connects. say() before that
  // sends nothing, and after a reconnect it reaches the new one.
  const open: { socket?: WebSocketRoute } = {}
  // Without connectToServer() the backend sees nothing of this channel. Requests from the page are
  // only written down, so anything the test does not say stays unanswered.
  await page.routeWebSocket(/\/api\/ws\/connect/, (socket) => {
    open.socket = socket
    socket.onMessage((text) => asked.push(JSON.parse(String(text)) as Record<string, unknown>))
    socket.send(JSON.stringify({ type: 'connection', status: 'connected' }))
    socket.send(JSON.stringify({ type: 'init', data: { unread_count: unread } }))
  })
  return { asked, say: (frame: object) => open.socket?.send(JSON.stringify(frame)) }
}

test('a notice arrives, leads to its page and is read once', async ({ page, as, control }) => {
  await fill(control)
  await as(LIN)
  await page.goto('/home')
  await expect(badge(page, 12)).toBeVisible()
  await control.notify(LIN_ID, evaluated)
  await expect(badge(page, 13)).toBeVisible()
  // Only the area the notice is about may be told to reload.
  expect(await stamped(page, 'consultations')).toBeGreaterThan(0)
  expect(await stamped(page, 'exams')).toBe(0)
  await page.getByText(evaluated.title).click()
  await expect.poll(() => place(page)).toBe('/consultation-detail/c101?showEval=ai')
  // Moves within the app; a page load would fetch the count afresh and hide a badge that had not
  // been lowered.
  await page.evaluate(() => window.appRouter.push('/home'))
  await expect(badge(page, 12)).toBeVisible()
  await expect(page.getByText(evaluated.title)).toBeHidden()
})

test('pages and new notices make one list without doubles', async ({ page, as, control }) => {
  await fill(control)
  await as(LIN)
  await page.goto('/home')
  await expect(badge(page, 12)).toBeVisible()
  await page.evaluate(() => window.appRouter.push('/notifications'))
  await expect(cards(page)).toHaveCount(20)
  // The new notice moves the older ones down by a place, so the second page begins with a card
  // already shown: 21 cards plus 19 new ones make 40, and the last nine make 49. A plain append
  // would give 41.
  await control.notify(LIN_ID, evaluated)
  await expect(cards(page).first()).toContainText(evaluated.title)
  const more = page.getByRole('button', { name: '加载更多' })
  await more.click()
  await expect(cards(page)).toHaveCount(40)
  await more.click()
  await expect(cards(page)).toHaveCount(49)
  await expect(more).toBeHidden()
})

test('a silent channel gives way to HTTP after three seconds, and its late answer only counts', async ({
  page,
  as,
  control,
}) => {
  await fill(control)
  await as(LIN)
  const { asked, say } = await standIn(page, 12)
  await page.goto('/home')
  await expect(badge(page, 12)).toBeVisible()
  await page.evaluate(() => window.appRouter.push('/notifications'))
  await expect.poll(() => asked.filter(({ type }) => type === 'get_notifications').length).toBe(1)
  // Lists asked for without a page number are other calls and do not count here.
  const listed = async () => (await control.requests('/notification/my/list')).filter((one) => one.query.page)
  expect(await listed()).toHaveLength(0)
  await expect(cards(page)).toHaveCount(20)
  // while the answer is owed, the next page isn't asked for over the channel
  await page.getByRole('button', { name: '加载更多' }).click()
  // Less than the three seconds of patience with the channel, so page two must have gone over HTTP
  // straight away.
  await expect(cards(page)).toHaveCount(40, { timeout: 2000 })
  expect((await listed()).map((one) => one.query.page)).toEqual(['1', '2'])
  const items = [{ id: 'late', title: '迟到的一页', notification_type: 'rank_promoted', is_read: true }]
  // The late frame is taken for its unread_count alone: at 0 the button for reading all goes,
  // while its item must not join the 40 cards.
  say({ type: 'notifications_list', data: { items, total: 1, unread_count: 0 } })
  await expect(page.getByRole('button', { name: '全部已读' })).toBeHidden()
  await expect(cards(page)).toHaveCount(40)
  await expect(card(page, '迟到的一页')).toHaveCount(0)
})

test('with the channel closed everything goes over HTTP, and what fails is taken back', async ({
  page,
  as,
  control,
}) => {
  await fill(control)
  await as(LIN)
  await page.routeWebSocket(/\/api\/ws\/connect/, (socket) => socket.close())
  await control.fault({ path: '/notification/my/list', status: 500 })
  await page.goto('/notifications')
  await expect(page.getByText('没能加载出来')).toBeVisible()
  await expect(page.getByText('暂无消息')).toBeHidden()
  await expect(page.getByText('正在连接消息服务...')).toBeVisible()
  await control.heal()
  await page.getByRole('button', { name: '重新加载' }).click()
  // All 12 unread ones are among the newest 20, which make up the first page.
  await expect(page.getByLabel('未读', { exact: true })).toHaveCount(12)

  await control.fault({ path: '/notification/my/read-all', status: 500 })
  await page.getByRole('button', { name: '全部已读' }).click()
  // Waiting for the message puts the count below after the failure, when all 12 must be unread
  // again.
  await expect(page.getByText('服务暂时不可用')).toBeVisible()
  await expect(page.getByLabel('未读', { exact: true })).toHaveCount(12)
  await control.heal()
  await page.getByRole('button', { name: '标记已读' }).first().click()
  await expect(page.getByLabel('未读', { exact: true })).toHaveCount(11)
  await page.getByRole('button', { name: '全部已读' }).click()
  await expect(page.getByRole('button', { name: '全部已读' })).toBeHidden()
  // After a reload the state comes from the backend, so the count of zero shows that the reading
  // was stored there.
  await page.reload()
  await expect(cards(page)).toHaveCount(20)
  await expect(page.getByLabel('未读', { exact: true })).toHaveCount(0)
})

test('a list that could not load comes by itself when the network returns', async ({
  page,
  as,
  context,
  control,
}) => {
  await fill(control)
  await as(LIN)
  await page.routeWebSocket(/\/api\/ws\/connect/, (socket) => socket.close())
  await control.fault({ path: '/notification/my/list', status: 500 })
  await page.goto('/notifications')
  await expect(page.getByText('没能加载出来')).toBeVisible()
  await control.heal()
  // The return of the network is the only trigger here: no button is pressed, and the closed
  // channel cannot bring the list.
  await context.setOffline(true)
  await context.setOffline(false)
  await expect(cards(page)).toHaveCount(20)
})

test('cards open their page, or show all they have', async ({ page, as, control }) => {
  await as(LIN)
  await control.notify(LIN_ID, {
    title: '考核已改期',
    content: '新的时间见考核列表。',
    notification_type: 'assessment_scheduled',
  })
  await control.notify(LIN_ID, {
    title: '打卡活动开始了',
    content: '每天一题。',
    notification_type: 'activity_daily_ready',
  })
  await page.goto('/notifications')

  const long = card(page, '系统维护通知')
  const height = async () => (await long.boundingBox())?.height ?? 0
  const folded = await height()
  await long.click()
  await expect.poll(height).toBeGreaterThan(folded + 40)
  await expect(long.getByLabel('未读')).toBeHidden()
  expect(place(page)).toBe('/notifications')

  await card(page, '打卡活动开始了').click()
  await expect(page.getByText('该页面暂未开放')).toBeVisible()
  expect(place(page)).toBe('/notifications')

  await card(page, '考核已改期').click()
  await expect.poll(() => place(page)).toBe('/my-assessments')
})

test('an assessment that is over is not entered', async ({ page, as }) => {
  await as(LIN)
  const said: string[] = []
  // A page listener must accept the dialog itself, or the page would hang on it. The messages are
  // kept to show later that exactly one came.
  page.on('dialog', (dialog) => {
    said.push(dialog.message())
    void dialog.accept()
  })
  await page.goto('/notifications')
  await page.getByRole('button', { name: '加载更多' }).click()
  await card(page, '新考核通知: 呼吸系统疾病理论考核').click()
  await expect.poll(() => said).toEqual(['考核已结束，无法进入'])
  await page.getByRole('button', { name: '加载更多' }).click()
  // it has been called off, as another card of the list tells
  await expect(card(page, '新考核通知: 急诊技能抽考')).toContainText('已取消')
  await card(page, '新考核通知: 急诊技能抽考').click()
  expect(place(page)).toBe('/notifications')
})

test('a type that is switched off is no longer sent', async ({ page, as, control }) => {
  await as(LIN)
  const said: string[] = []
  page.on('dialog', (dialog) => {
    said.push(dialog.message())
    void dialog.accept()
  })
  await page.goto('/notification-settings')
  const save = page.getByRole('button', { name: '保存设置' })
  const choice = page.getByRole('switch', { name: 'AI 评价' })
  // Two clicks bring the switch back to the saved state, so there is nothing to save; the third
  // switches it off.
  await choice.click()
  await choice.click()
  await expect(save).toBeDisabled()
  await choice.click()
  // Fails only the first save. The choice has to survive that, so that pressing the button again
  // sends it.
  await control.fault({
    path: '/notification-settings',
    method: 'PUT',
    times: 1,
    status: 400,
    body: { detail: '请稍后再试' },
  })
  await save.click()
  await expect(page.getByText('请稍后再试')).toBeVisible()
  await expect(choice).not.toBeChecked()
  await save.click()
  await expect.poll(() => said).toEqual(['通知设置已保存'])
  await expect(save).toBeDisabled()
  expect((await control.notify(LIN_ID, evaluated)).notification).toBeNull()
  await page.reload()
  await expect(choice).not.toBeChecked()
})

test('a sign-in elsewhere ends this one', async ({ page, as, control }) => {
  await as(LIN)
  // Runs before the app on each load and moves the stored sign-in a minute back, so that the
  // second session is clearly the newer one. With nobody signed in, the 'null' fallback parses to
  // null and nothing is written.
  await page.addInitScript(() => {
    const user = JSON.parse(localStorage.getItem('user') ?? 'null') as { loginTime: number } | null
    if (user) localStorage.setItem('user', JSON.stringify({ ...user, loginTime: user.loginTime - 60_000 }))
  })
  await page.goto('/home')
  await expect(badge(page, 12)).toBeVisible()
  await control.session({ phone: LIN })
  await expect(page.getByText('您的账号已在其他设备登录')).toBeVisible()
  await page.getByRole('button', { name: '重新登录' }).click()
  await expect.poll(() => place(page)).toBe('/login')
})

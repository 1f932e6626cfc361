/*
 * Checks how calls to the backend behave when tokens expire, quotas run out, answers are slow or
 * another tab changes the user. Most tests run on /dev/net, where a button starts a kind of call
 * and a status element of the same name shows its outcome. That text, the dialogs and the requests
 * logged by the backend together tell what was sent and how often.
 */
import type { Page } from '@playwright/test'
import { expect, LIN, pathOf, STUDENT, test } from './fixtures'

const result = (page: Page, name: string) => page.getByRole('status', { name })
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

test('a call that a login has overtaken is sent again under the new token', async ({ page, as, control }) => {
  await as(LIN)
  await page.goto('/dev/net')
  const { loginToken } = await control.session({ phone: LIN })
  // The first call is held for 300 ms; in that time the new token is stored, after the call has
  // left with the old one.
  await control.fault({ path: '/dev/echo', times: 1, delayMs: 300 })
  const sent = page.waitForRequest('**/dev/echo')
  await press(page, '普通请求')
  await sent
  await page.evaluate((token) => localStorage.setItem('loginToken', token), loginToken)
  await expect(result(page, '普通请求')).toContainText('林知远')
  const calls = await control.requests('/dev/echo')
  // Refused under the old token, accepted under the new one. One request id for both shows that it
  // is the same call sent again, not a new one.
  expect(calls.map((call) => call.status)).toEqual([403, 200])
  expect(new Set(calls.map((call) => call.headers['x-request-id'])).size).toBe(1)
  expect(calls[1]?.headers['x-login-token']).toBe(loginToken)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('ten refused calls end the login once', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/dev/net')
  await press(page, '登录已失效')
  await expect(result(page, '登录已失效')).toContainText('401')
  const dialog = page.getByRole('dialog', { name: '登录已失效' })
  await expect(dialog).toContainText('登录已过期，请重新登录')
  expect(await page.evaluate(() => [localStorage.user, localStorage.loginToken])).toEqual([
    undefined,
    undefined,
  ])
  // The refused calls only open the dialog; the page changes when the user presses the button.
  expect(pathOf(page)).toBe('/dev/net')
  await dialog.getByRole('button', { name: '重新登录' }).click()
  await expect(page).toHaveURL(/\/login$/)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a guest never hears of an ended login', async ({ page, as }) => {
  await as('guest')
  await page.goto('/dev/net')
  await press(page, '登录已失效')
  await expect(result(page, '登录已失效')).toContainText('401')
  await page.waitForTimeout(300)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('five used-up quotas make one offer, which leads to the membership', async ({ page, as, control }) => {
  await control.fault({ path: '/membership/*', status: 200, body: { success: true } })
  await as(STUDENT)
  await page.goto('/dev/net')
  await press(page, '次数用完')
  await expect(result(page, '次数用完')).toHaveText(JSON.stringify(Array(5).fill('403 次数已提示')))
  const dialog = page.getByRole('dialog', { name: '今日次数已用完' })
  await expect(dialog).toBeVisible()
  await dialog.getByRole('button', { name: '去开通' }).click()
  await expect(page).toHaveURL('/membership?from=consultation')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // toMatchObject also compares the length of an array, so this proves that five refusals reported
  // a single event.
  expect(await control.requests('/membership/funnel-event')).toMatchObject([
    { body: { stage: 'trigger', feature: 'consultation' } },
  ])
})

test('an answer streams in, and a crafted id stays one part of the path', async ({ page, as, control }) => {
  await as(LIN)
  await control.reply({ text: '我胸口闷了三天', pieces: 7, everyMs: 5 })
  await control.fault({ path: '/consultation/detail/*', status: 404 })
  await page.goto('/dev/net')
  await press(page, '流式回答')
  await expect(result(page, '流式回答')).toHaveText('{"ok":true,"text":"我胸口闷了三天"}')
  const request = page.waitForRequest('**/api/consultation/**')
  await press(page, '特殊编号')
  expect(new URL((await request).url()).pathname).toBe('/api/consultation/detail/..%2F..%2Fuser%2Fx')
  await press(page, '上级目录')
  // Once the placeholder is gone this call has ended. The crafted id accounts for the one request
  // below /consultation, so the parent directory must have sent nothing there.
  await expect(result(page, '上级目录')).not.toHaveText('…')
  const asked = (await control.requests()).filter(({ path }) => path.startsWith('/consultation'))
  expect(asked).toHaveLength(1)
})

test('a captcha that never came makes room for the next one', async ({ page, as, control }) => {
  await as('nobody')
  await control.fault({ path: '/captcha/generate', times: 1, delayMs: 60_000 })
  await page.clock.install()
  await page.goto('/login')
  // given up before it has arrived, it would leave the delay to the next one
  await expect.poll(() => control.requests('/captcha/generate')).toHaveLength(1)
  const box = page.getByRole('button', { name: '点击刷新验证码' })
  // The page gives up within 30 s of its own clock, while the backend still holds the first answer
  // for 60 s. The 3 s allowed below can therefore only be met by a second request.
  await page.clock.fastForward(30_000)
  await expect(box).toHaveText('加载失败，点击重试')
  await box.click()
  await expect(page.getByRole('img', { name: '验证码', exact: true })).toBeVisible({ timeout: 3000 })
})

test('a tab starts anew when somebody else has signed in in another one', async ({ page, as, control }) => {
  await as(LIN)
  await page.goto('/mine')
  await expect(page.getByText('林知远')).toBeVisible()
  const { user, loginToken } = await control.session({ phone: STUDENT })
  const stored = Object.entries({ user: JSON.stringify(user), loginToken })
  const other = await page.context().newPage()
  // A storage event reaches only the other tabs of the same origin, so the write needs a second
  // page. version.json gives one there without starting the app.
  await other.goto('/version.json')
  await other.evaluate((pairs) => pairs.forEach(([key, text]) => localStorage.setItem(key, text)), stored)
  await expect(page.getByText(String(user.display_name)).first()).toBeVisible()
  await expect(page.getByText('林知远')).toHaveCount(0)
})

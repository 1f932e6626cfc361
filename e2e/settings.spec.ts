/*
 * Covers the pages around an account: deletion, the hidden developer page, feedback and proof of
 * the phone number. The tests go through the visible controls and then check the lasting effect
 * elsewhere, such as a refused login, a redirect or an entry in a list. Where a page depends on
 * the phone's shell, `playShell` is installed before the first `goto`, because init scripts act on
 * documents loaded after they were added.
 */
import { playShell } from '../src/features/dev/shell/playShell'
import { feedback } from '../backend/seed/feedback'
import { expect, LIN, pathOf, STUDENT, test } from './fixtures'

test('only the whole word deletes an account, and the login is gone with it', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await page.goto('/settings/account')
  await expect(page.getByText('已认证')).toBeVisible()
  await page.getByRole('button', { name: '注销账号' }).click()
  const confirm = page.getByRole('button', { name: '确认注销' })
  // Near misses in case and with a space at the end: the word is compared as typed, neither
  // trimmed nor changed in case.
  for (const word of ['delete', 'Delete', 'DELETE ']) {
    await page.getByPlaceholder('请输入 DELETE').fill(word)
    await expect(confirm).toBeDisabled()
  }
  await page.getByPlaceholder('请输入 DELETE').fill('DELETE')
  const said: string[] = []
  // In place before the click, so that the farewell is recorded. A dialog holds up the page until
  // it is answered.
  page.on('dialog', (dialog) => {
    said.push(dialog.message())
    void dialog.accept()
  })
  await confirm.click()
  await expect.poll(() => pathOf(page)).toBe('/')
  expect(said).toEqual(['账号已注销，感谢您的使用'])
  // Being led to the start page would also fit a plain logout. That no new session can be had for
  // the number shows that the account is gone.
  await expect(control.session({ phone: LIN })).rejects.toThrow()
})

test('seven taps on the version open the developer page, seven more close it', async ({ page, as }) => {
  await page.addInitScript(playShell, 'android')
  await as(LIN)
  await page.goto('/settings/system')
  const version = page.getByText('Android 版本')
  const tap = async (times: number) => {
    for (let count = 0; count < times; count++) await version.click()
  }
  // Four of seven taps leave three, which is the number the hint must name.
  await tap(4)
  await expect(page.getByText('再点 3 次开启开发者模式')).toBeVisible()
  await tap(3)
  await page.getByText('文字传输测试').click()
  await expect.poll(() => pathOf(page)).toBe('/dev/ble-text')
  await page.goBack()
  // The same seven taps switch the mode off again, counted afresh after the way back.
  await tap(7)
  await expect(page.getByText('文字传输测试')).toBeHidden()
  // Hiding the entry isn't enough: the page's own address must lead back to the settings as well.
  await page.goto('/dev/ble-text')
  await expect.poll(() => pathOf(page)).toBe('/settings/system')
})

test('a feedback that failed keeps its text, and the next one joins the list', async ({
  page,
  as,
  control,
}) => {
  await control.world({ feedback: [feedback({ id: 'old', status: 'resolved', reply: '已修复' })] })
  await as(LIN)
  await page.goto('/feedback')
  // Fails once, so the second click on the same button goes through without a `heal`.
  await control.fault({ path: '/feedback/submit', times: 1, status: 500, body: {} })
  const field = page.getByPlaceholder('请描述您遇到的问题')
  await field.fill('化验单打不开')
  const send = page.getByRole('button', { name: '提交反馈' }).last()
  await send.click()
  await expect(page.getByRole('alert')).toContainText('提交失败，请重试')
  // The text must still stand in the field, as the second click sends it without typing again.
  await expect(field).toHaveValue('化验单打不开')
  await send.click()
  await expect(page.getByText('提交成功')).toBeVisible()
  await page.getByRole('button', { name: '知道了' }).click()
  await page.getByRole('tab', { name: '我的反馈' }).click()
  // A list of texts is matched in order, so the new feedback has to stand before the older one.
  await expect(page.getByRole('article')).toContainText(['化验单打不开', '已修复'])
})

test('a number is proved by the operator, or by a texted code that can only be asked for once a minute', async ({
  page,
  as,
  control,
}) => {
  await page.addInitScript(playShell, 'android')
  await as(STUDENT)
  await page.goto('/phone-verify')
  await page.getByRole('button', { name: '改用短信验证码认证' }).click()
  await page.getByRole('button', { name: '获取验证码' }).click()
  // The pattern takes whatever number of seconds is left, since the countdown moves on while the
  // test looks.
  await expect(page.getByRole('button', { name: /^\d+s 后重发$/ })).toBeDisabled()
  // The reload gives the button back, so a second request can be made within the minute. It is
  // refused, and the countdown has to appear again after the refusal.
  await page.reload()
  await page.getByRole('button', { name: '改用短信验证码认证' }).click()
  await page.getByRole('button', { name: '获取验证码' }).click()
  await expect(page.getByRole('alert')).toContainText('发送太频繁了')
  await expect(page.getByRole('button', { name: /^\d+s 后重发$/ })).toBeDisabled()
  // The second request was refused, so the code is the one sent for the first.
  await page.getByLabel('短信验证码').fill(await control.sms(STUDENT))
  await page.getByRole('button', { name: '完成认证' }).click()
  await expect(page.getByText('认证成功')).toBeVisible()

  // The same number is now proved the other way, by the operator, which needs the played shell.
  await page.reload()
  await page.getByRole('button', { name: '重新认证' }).click()
  await page.getByRole('button', { name: '本机号码一键认证' }).click()
  await page.getByRole('button', { name: '完成' }).click()
  await expect.poll(() => pathOf(page)).toBe('/settings/account')
  await expect(page.getByText('已认证')).toBeVisible()
})

/*
 * Opens exam pages by addresses whose query asks for something: a comment under a question, a
 * paper, a tab. Where this brings up a dialog, the test also checks that the address has dropped
 * the parameter that asked for it. One test goes on to pay for a paper through the backend and
 * asks again with the same address.
 */
import { expect, LIN, STUDENT, STUDENT_ID, test } from './fixtures'

test('a notice leads to the comment under its question', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/exam?tab=my-comments&questionId=q101&commentId=qt-q101-0')
  const sheet = page.getByRole('dialog', { name: '题目讨论' })
  await expect(sheet.locator('[aria-current]')).toContainText('先把电极贴上')
  await expect(page).toHaveURL(/\/exam\?tab=my-comments$/)
  await sheet.getByRole('button', { name: '关闭' }).click()
  await expect(page.getByText('评论', { exact: true }).first()).toBeVisible()
})

test('whoever has bought a paper finds it open', async ({ page, as, control }) => {
  await as(STUDENT)
  await page.goto('/exam?openExam=paid-5')
  const gate = page.getByRole('dialog', { name: '试卷权限' })
  await expect(gate).toContainText('为付费试卷')
  await expect(page).toHaveURL(/\/exam$/)
  await gate.getByRole('button', { name: '单次购买本卷 · ¥6' }).click()
  await expect(page).toHaveURL(/\/exam\/pay\/ep/)
  // The last segment of the pay page's address names the order, so the test can pay it over the
  // API.
  const order = page.url().split('/').pop()!
  const wallet = { id: STUDENT_ID, balance: 10 }
  // This replaces the whole wallet table, so it has to come before the payment that draws on it.
  await control.world({ wallets: [wallet] })
  await control.as(STUDENT).post(`/exams/purchases/${order}/pay/wallet`)
  await page.evaluate(() => window.appRouter.push('/exam?openExam=paid-5'))
  await expect(page.getByRole('dialog', { name: '心电图读图专项' })).toBeVisible()
  await expect(page).toHaveURL(/\/exam$/)
})

test('the kept hub leaves the addresses of other pages alone', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/exam?tab=notes')
  await expect(page.getByText('笔记', { exact: true }).first()).toBeVisible()
  await page.evaluate(() => window.appRouter.push('/medical-case?tab=history'))
  // The address is right immediately after the push; only a pause gives a late rewrite by the hub
  // time to show.
  await page.waitForTimeout(300)
  await expect(page).toHaveURL(/\/medical-case\?tab=history$/)
  await page.goBack()
  await expect(page.getByText('笔记', { exact: true }).first()).toBeVisible()
})

test('a list that is shown keeps its page when a paper is opened by its address', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/exams/list?openExam=e103')
  await expect(page.getByRole('dialog').getByText('临床综合练习卷（一）').first()).toBeVisible()
  await expect(page).toHaveURL(/\/exams\/list$/)
})

/*
 * Drives two forms opened from the toolbar of a text chat, a scoring scale and a sheet of orders,
 * and checks what each leaves in the chat log. Both tests start from the same chat, opened as the
 * same user with no assessments in the world.
 */
import type { Page } from '@playwright/test'
import { expect, LIN, test } from './fixtures'

const sheet = (page: Page) => page.getByRole('dialog')
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test.beforeEach(async ({ as, control, page }) => {
  await as(LIN)
  await control.world({ assessments: [] })
  await page.goto('/text-chat/c125')
  await expect(page.getByRole('log')).toBeVisible()
})

test('the running score of a scale follows every tap, and the talk keeps the result', async ({ page }) => {
  await page.getByRole('toolbar').getByText('量表').click()
  await sheet(page).getByText('下肢深静脉血栓 Wells 评分').click()
  // The order matters, as each score builds on the taps before it: 1, then 2 within the same
  // question, 1 when the first option is tapped off, 2 with the next question, 0 because 是 takes
  // two off, and 2 once 否 replaces it.
  const taps = [
    ['活动性肿瘤', '当前得分 1 / 9 （已答 1/3）'],
    ['既往深静脉血栓', '当前得分 2 / 9 （已答 1/3）'],
    ['活动性肿瘤', '当前得分 1 / 9 （已答 1/3）'],
    ['全下肢肿胀', '当前得分 2 / 9 （已答 2/3）'],
    ['是', '当前得分 0 / 9 （已答 3/3）'],
    ['否', '当前得分 2 / 9 （已答 3/3）'],
  ] as const
  for (const [option, score] of taps) {
    await button(page, option).click()
    await expect(sheet(page).locator('footer')).toContainText(score)
  }
  await button(page, '提交计分').click()
  await expect(sheet(page)).toBeHidden()
  await expect(page.getByRole('log')).toContainText('中度可能')
  await page.reload()
  await expect(page.getByRole('log')).toContainText('中度可能')
})

test('orders that fail stay in their form, and rows without a name are not sent', async ({
  page,
  control,
}) => {
  await page.getByRole('toolbar').getByText('医嘱').click()
  await expect(button(page, '提交医嘱')).toBeDisabled()
  await page.getByLabel('药名 1').fill('布洛芬')
  await page.getByLabel('剂量 1').fill('0.3 g')
  await button(page, '＋ 添加用药').click()
  await page.getByLabel('剂量 2').fill('1 片')
  await page.getByLabel('处置/其他医嘱').fill('卧床休息\n  \n 低盐饮食')
  await expect(sheet(page)).toContainText('用药 1 项')
  // Only the first submission fails. Nothing is filled in again before the second, so it succeeds
  // only if the form kept its values.
  await control.fault({ path: '/consultation/orders', times: 1, status: 500 })
  await button(page, '提交医嘱').click()
  await expect(page.getByText('服务暂时不可用')).toBeVisible()
  await button(page, '提交医嘱').click()
  await expect(page.getByRole('log')).toContainText('布洛芬 0.3 g')
  await expect(page.getByRole('log')).toContainText('低盐饮食')
  await expect(page.getByRole('log')).not.toContainText('1 片')
})

import { creditRecord } from '../backend/seed/credits'
import { expect, LIN, LIN_ID, test } from './fixtures'

// its announcement would lie over the page
test.beforeEach(({ control }) => control.world({ assessments: [], notifications: [] }))

test('a talk that went well earns credits on every page that shows them', async ({ page, as, control }) => {
  const lin = control.as(LIN)
  const { data } = await lin.get<{ data: object }>('/consultation/detail/c101')
  const talk = {
    ...data,
    id: 'fresh',
    status: 'in_progress',
    end_time: null,
    ai_score: null,
    evaluation: null,
  }
  await control.world({ consultations: [talk] })

  await as(LIN)
  await page.goto('/credits')
  const bar = page.getByRole('progressbar', { name: '段位进度' })
  await expect(page.getByText('1268 学分')).toBeVisible()
  await expect(bar).toHaveAttribute('aria-valuenow', '39')
  await lin.post('/consultation/end', { consultationId: 'fresh' })
  await expect(page.getByText('接诊的 AI 评价已完成')).toBeVisible({ timeout: 15_000 })

  await page.reload()
  await expect(page.getByText('1293 学分')).toBeVisible()
  await expect(bar).toHaveAttribute('aria-valuenow', '41')
  await page.goto('/notifications')
  await expect(page.getByRole('article').filter({ hasText: '学分 +25' })).toBeVisible()
})

test('a late page of all records changes nothing under another module', async ({ page, as, control }) => {
  const rows = Array.from({ length: 45 }, (_, index) =>
    creditRecord({ id: `cr${index}`, description: `第 ${index + 1} 次`, module: index ? 'exam' : 'other' }),
  )
  await control.world({ creditRecords: rows })
  await as(LIN)
  await page.goto('/credits')
  const records = page.getByRole('listitem').filter({ hasText: '基础学分' })
  await expect(records).toHaveCount(20)
  await control.fault({ path: `/credits/records/${LIN_ID}`, delayMs: 1500, times: 1 })
  await page.getByRole('button', { name: '加载更多' }).click()
  await page.getByRole('button', { name: '其他' }).click()
  await expect(records).toHaveText([/第 1 次/])
  await page.waitForTimeout(1800)
  await expect(records).toHaveText([/第 1 次/])
  await expect(page.getByRole('button', { name: '加载更多' })).toBeHidden()
})

test('two taps exchange once', async ({ page, as, control }) => {
  await as(LIN)
  await page.goto('/credits')
  await page.getByRole('tab', { name: '学分兑换' }).click()
  await page.getByLabel('兑换省级继教学分的学分数量').fill('1269')
  const exchange = page.getByRole('button', { name: '兑换', exact: true }).last()
  await exchange.click()
  await expect(page.getByText('学分余额不足')).toBeVisible()
  await page.getByLabel('兑换省级继教学分的学分数量').fill('125')
  await control.fault({ path: '/credits/exchange', delayMs: 500, times: 1 })
  await exchange.dblclick()
  await expect(page.getByText('兑换成功！获得 1 继教学分')).toBeVisible()
  await expect(page.getByText('1168 学分')).toBeVisible()
  const sent = await control.requests('/credits/exchange')
  expect(sent.map(({ body }) => body)).toEqual([{ user_id: LIN_ID, exchange_type: 'province', amount: 125 }])
})

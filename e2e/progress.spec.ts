/*
 * Follows one user's credits through the pages that show them: balance and records, exchange,
 * rank, ranking board, honours and competence profile. The tests shape the backend through the
 * control fixture, by replacing its data or by adding a fault that delays or fails a path, and
 * then look at the page. A fault must be set before the request it is meant for. Where a late or
 * repeated request matters, the recorded requests or a fixed wait longer than the delay settle it.
 */
import { creditRecord } from '../backend/seed/credits'
import { expect, LIN, LIN_ID, pathOf, test } from './fixtures'

// its announcement would lie over the page
test.beforeEach(({ control }) => control.world({ assessments: [], notifications: [] }))

test('a talk that went well earns credits on every page that shows them', async ({ page, as, control }) => {
  const lin = control.as(LIN)
  const { data } = await lin.get<{ data: object }>('/consultation/detail/c101')
  // A finished talk serves as the pattern, and whatever its ending filled in is blanked, so that
  // ending it below runs the evaluation anew.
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
  // The 25 credits named in the notification at the end raise 1268 to 1293.
  await expect(page.getByText('1293 学分')).toBeVisible()
  await expect(bar).toHaveAttribute('aria-valuenow', '41')
  await page.goto('/rank')
  await expect(page.getByText('当前学分: 1293')).toBeVisible()
  await page.goto('/ranking')
  await expect(page.locator('[aria-current]').filter({ hasText: '林知远' })).toContainText('1293')
  await page.goto('/notifications')
  await expect(page.getByRole('article').filter({ hasText: '学分 +25' })).toBeVisible()
})

test('a late page of all records changes nothing under another module', async ({ page, as, control }) => {
  // Only the first of the 45 rows belongs to the other module, so that filter leaves exactly one
  // while the full list shows 20 and offers more.
  const rows = Array.from({ length: 45 }, (_, index) =>
    creditRecord({ id: `cr${index}`, description: `第 ${index + 1} 次`, module: index ? 'exam' : 'other' }),
  )
  await control.world({ creditRecords: rows })
  await as(LIN)
  await page.goto('/credits')
  const records = page.getByRole('listitem').filter({ hasText: '基础学分' })
  await expect(records).toHaveCount(20)
  // Used up by the next page of the full list, so the filtered request overtakes it. The wait of
  // 1800 ms outlasts the delay, and the late rows have arrived by the check after it.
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
  // 125 buys one point and costs 100, as the balance afterwards is 1168. The request still carries
  // the number typed.
  await page.getByLabel('兑换省级继教学分的学分数量').fill('125')
  // Holds the first request open long enough for the second tap to fall within it.
  await control.fault({ path: '/credits/exchange', delayMs: 500, times: 1 })
  await exchange.dblclick()
  await expect(page.getByText('兑换成功！获得 1 继教学分')).toBeVisible()
  await expect(page.getByText('1168 学分')).toBeVisible()
  const sent = await control.requests('/credits/exchange')
  expect(sent.map(({ body }) => body)).toEqual([{ user_id: LIN_ID, exchange_type: 'province', amount: 125 }])
})

test('a late national board changes nothing under the organisation’s', async ({ page, as, control }) => {
  await as(LIN)
  // Set before the page opens, because its first request for the national board has to be the
  // delayed one.
  await control.fault({ path: '/rankings/national', delayMs: 1500, times: 1 })
  await page.goto('/ranking')
  await page.getByRole('tab', { name: '机构榜' }).click()
  const entries = page.getByRole('main').getByRole('listitem')
  await expect(page.getByText('机构榜排名')).toBeVisible()
  await expect(entries.filter({ hasText: '林知远' })).toBeVisible()
  const before = await entries.allTextContents()
  await page.waitForTimeout(1800)
  expect(await entries.allTextContents()).toEqual(before)
  await page.getByRole('tab', { name: '全国榜' }).click()
  await expect(entries).not.toHaveCount(before.length)
})

test('whoever chose to stay anonymous finds that again', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/ranking')
  await page.getByRole('button', { name: '隐私设置' }).click()
  await page.getByRole('button', { name: '匿名展示' }).click()
  await expect(page.getByText('设置已更新')).toBeVisible()
  await page.reload()
  await expect(page.locator('[aria-current]').filter({ hasText: '匿名医师' })).toBeVisible()
  await page.getByRole('button', { name: '隐私设置' }).click()
  await expect(page.getByRole('button', { name: '匿名展示' })).toHaveAttribute('aria-pressed', 'true')
})

test('a promotion opens its report once, and nothing leads back to it', async ({ page, as, control }) => {
  const created_at = new Date().toISOString()
  const up = { id: 'up', user_id: LIN_ID, from: 'yi_gong', to: 'yi_shi', created_at, told: false }
  await control.world({ promotions: [up] })
  await as(LIN)
  await page.goto('/credits')
  await expect(page.getByText('恭喜晋升')).toBeVisible()
  await expect(page.getByText('兑换省级继教学分')).toBeVisible()
  await page.getByRole('main').getByRole('button', { name: '返回' }).click()
  await expect(page.getByText('1268 学分')).toBeVisible()
  // One check comes with the first visit and one with the return. Going back before the second was
  // sent would leave out the case where it opens the report again.
  await expect.poll(async () => (await control.requests(`/ranks/check-promotion/${LIN_ID}`)).length).toBe(2)
  await page.goBack()
  await expect.poll(() => pathOf(page)).toBe('/credits')
  await expect(page.getByText('恭喜晋升')).toBeHidden()
})

test('what could not be had is not called nothing', async ({ page, as, control }) => {
  await as(LIN)
  for (const path of ['/credits/*', '/ranks/*', '/honors/*', '/rankings/*'])
    await control.fault({ path, status: 500 })
  for (const path of ['/credits', '/rank', '/honors', '/ranking']) {
    await page.goto(path)
    await expect(page.getByRole('button', { name: '重新加载' }).first()).toBeVisible()
    // A failed load must not read as a zero or an empty list. The retry button is awaited first,
    // since these words are also absent while the page loads.
    await expect(page.getByText(/医徒|^0 学分|已获得 0|暂无/)).toHaveCount(0)
  }
  await control.heal()
  await page.goto('/rank')
  await expect(page.getByText('当前学分: 1268')).toBeVisible()
})

test('the profile is there while the AI still thinks, and full scores reach the rim', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  // The answer is held for 20 s, so the radar seen below cannot depend on it.
  await control.fault({ path: '/competence/profile/ensure-ai', delayMs: 20_000, times: 1 })
  await page.goto('/competence')
  await expect(page.getByText('AI 正在分析你的训练数据')).toBeVisible()
  await expect(page.getByRole('img', { name: '能力雷达图' })).toBeVisible()
  await expect(page.getByText('依据：').first()).toBeVisible({ timeout: 30_000 })

  const radar = ['问诊', '协作', '书写', '知识', '质控'].map((label) => ({ label, score: 100 }))
  const data = { overall_score: 100, legacy: { radar } }
  // A fault with status 200 simply replaces the answer. With each score at 100 the first circle
  // has to sit at 130, 36, where the scale ends.
  await control.fault({ path: '/competence/profile/v2', status: 200, body: { success: true, data } })
  await page.reload()
  const first = page.getByRole('img', { name: '能力雷达图' }).locator('circle').first()
  await expect(first).toHaveAttribute('cx', '130')
  await expect(first).toHaveAttribute('cy', '36')
})

test('only whoever is no member gets the offer instead of the profile', async ({ page, as, control }) => {
  await as(LIN)
  // Membership is unknown from here on and the profile fails once. A retry must still bring the
  // profile, because only the 403 with VIP_REQUIRED below counts as not being a member.
  await control.fault({ path: '/membership/status', status: 500 })
  await control.fault({ path: '/competence/profile/v2', status: 500, times: 1 })
  await page.goto('/competence')
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(page.getByText('综合能力分')).toBeVisible()
  const body = { detail: { code: 'VIP_REQUIRED', message: '会员专享' } }
  await control.fault({ path: '/competence/profile/v2', status: 403, body })
  await page.reload()
  await expect(page.getByRole('link', { name: '立即开通会员' })).toBeVisible()
})

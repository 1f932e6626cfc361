/*
 * Plays the replay of one ended consultation to its end, through a broken stream, a retry, a pause
 * and a reload. The turns on the page are the measure: their number has to survive the reload, and
 * the doctor has to appear once for each of the five rounds.
 */
import { newConsultation } from '../backend/seed/consultations'
import { expect, LIN, test } from './fixtures'

test('the replay plays on after a broken turn without losing or repeating one, to its end', async ({
  page,
  as,
  control,
}) => {
  // Triples the time limit, since the two long waits below may take 40 and 30 seconds.
  test.slow()
  const ended = { status: 'ended', end_time: new Date().toISOString(), duration: 60 } as const
  await control.world({
    consultations: [newConsultation({ id: 'done', ...ended, patient_info: { difficulty: 'easy' } })],
    demoReplays: [],
  })
  // Only the first stream is cut. The retry finds an unbroken one and has to carry on from what
  // was already shown.
  await control.fault({ path: '/consultation/demo-replay/next/stream', times: 1, cutAfter: 2 })
  await as(LIN)
  await page.goto('/demo-replay/done')
  await expect(page.getByRole('alert')).toContainText('网络异常，请重试')
  await page.getByRole('button', { name: '重试' }).click()
  await page.getByRole('button', { name: '暂停' }).click()
  await expect(page.getByText('已暂停')).toBeVisible()
  await page.getByRole('button', { name: '播放' }).click()

  // Progress follows the rounds: 4 of 5 gives the 80 that the bar must show.
  await expect(page.getByText('第 4 / 5 轮')).toBeVisible({ timeout: 40_000 })
  await expect(page.getByRole('progressbar')).toHaveAttribute('aria-valuenow', '80')
  await expect(page.getByText('示教完成', { exact: true })).toBeVisible({ timeout: 30_000 })
  await expect(page.getByRole('progressbar')).toHaveAttribute('aria-valuenow', '100')
  const turns = page.locator('ol > li')
  const shown = await turns.count()
  // After the reload the list is built anew. A lost or doubled turn would change the count.
  await page.reload()
  await expect(turns).toHaveCount(shown)
  await expect(page.getByText('AI 示范 · 门诊医师')).toHaveCount(5)
})

/*
 * Follows a member from making a patient through starting a chat to deleting it, and checks that a
 * visitor without membership gets an offer instead. The first test is one chain: the patient made
 * by the form is the one opened and deleted later.
 */
import { expect, LIN, pathOf, STUDENT, test } from './fixtures'

test('a member makes a patient, talks with them and deletes them', async ({ page, as, control }) => {
  await as(LIN)
  await page.goto('/member/custom-patient')
  await page.getByLabel('病种名称').fill('  自发性气胸 ')
  await page.getByLabel('科室').fill('呼吸内科')
  await page.getByRole('button', { name: '困难' }).click()
  await page.getByRole('button', { name: '生成病人并加入病人库' }).click()
  const patient = page.getByRole('article').filter({ hasText: '自发性气胸' })
  await expect(patient).toBeVisible()
  await expect(page.getByLabel('病种名称')).toHaveValue('')
  await expect(page.getByLabel('科室')).toHaveValue('呼吸内科')
  const [sent] = await control.requests('/consultation/member/custom-patient')
  // The blanks typed around the name are gone, and 困难 is sent as atypical.
  expect(sent?.body).toMatchObject({
    disease_name: '自发性气胸',
    typicality: 'atypical',
    guided_enabled: false,
    guided_rounds: 0,
  })

  await patient.getByRole('button', { name: '开始对话' }).click()
  await expect.poll(() => pathOf(page)).toBe('/mode')
  await page.getByRole('button', { name: '确认开始' }).click()
  await expect.poll(() => pathOf(page)).toBe('/text-chat')

  await page.goto('/member/custom-patient')
  // Playwright dismisses a dialog nobody listens for, which would call the deletion off.
  page.once('dialog', (dialog) => dialog.accept())
  await patient.getByRole('button', { name: '删除' }).click()
  await expect(patient).toHaveCount(0)
  await page.reload()
  // Waits for some patient to show, as the count of 0 below would also hold for a list not yet
  // loaded.
  await expect(page.getByRole('article').first()).toBeVisible()
  await expect(patient).toHaveCount(0)
})

test('who is no member is offered a membership, and nothing else is asked for', async ({
  page,
  as,
  control,
}) => {
  await as(STUDENT)
  await page.goto('/member/custom-patient')
  await expect(page.getByRole('link', { name: '开通会员，立即解锁' })).toBeVisible()
  expect(await control.requests('/consultation/member/custom-patients')).toEqual([])
})

/*
 * Follows a medical record from the choice of an encounter through draft, submission and
 * evaluation to its deletion, and covers refusals and guests on the way. The tests start from two
 * ended encounters that differ in department and from an empty list of records, unless they set up
 * their own. Most open the writing page, choose a type of record and fill in the complaint, then
 * disturb that state and look whether the text is still there. Browser dialogs are part of the
 * flow, so their listeners have to be in place before the step that raises them.
 */
import type { Page } from '@playwright/test'
import { newConsultation } from '../backend/seed/consultations'
import { newRecord } from '../backend/seed/medicalRecords'
import { expect, GUEST_ID, LIN, pathOf, test } from './fixtures'

/**
 * The given fields are spread last and win over the defaults: `visit({ id: 'second', department:
 * '外科' })` changes the department and is still an ended encounter of the same patient.
 */
const visit = (fields: Parameters<typeof newConsultation>[0]) =>
  newConsultation({
    status: 'ended',
    end_time: '2026-01-05T08:10:00Z',
    patient_info: { id: 'p1', gender: '女', age: 40 },
    ...fields,
  })
const VISITS = [visit({ id: 'first' }), visit({ id: 'second', department: '外科' })]

// its announcement would lie over the page
test.beforeEach(({ control }) =>
  control.world({ assessments: [], consultations: VISITS, medicalRecords: [] }),
)

/**
 * Finds an encounter by its department, which works because the two in `VISITS` differ in it.
 */
const card = (page: Page, department: string) => page.getByRole('article').filter({ hasText: department })
/**
 * Leads from the choice of a type to the form. The form opens with the second click, so
 * `complaint` has nothing to find before this is done.
 */
async function choose(page: Page, type: string) {
  await page.getByRole('button', { name: type }).click()
  await page.getByRole('button', { name: '下一步' }).click()
}
const complaint = (page: Page) => page.getByLabel('主诉')

test('a record that was begun outlives another page, the step back, another encounter and a reload', async ({
  page,
  as,
}) => {
  await as(LIN)
  await page.goto('/medical-case')
  await card(page, '内科').getByRole('button', { name: '写病历' }).click()
  await choose(page, '门诊初诊病历')
  await complaint(page).fill('发热3天')

  // Moves inside the running app, without loading the document anew as `goto` and `reload` do
  // further down. Both ways of leaving have to keep the draft.
  await page.evaluate(() => window.appRouter.push('/exam'))
  // Makes sure the form is gone before the way back, so that the value checked afterwards belongs
  // to a form that was opened again.
  await expect(complaint(page)).toBeHidden()
  await page.evaluate(() => window.appRouter.push('/medical-case'))
  await expect(page.getByRole('heading', { name: '门诊初诊病历' })).toBeVisible()
  await expect(complaint(page)).toHaveValue('发热3天')

  await page.getByRole('button', { name: '上一步' }).click()
  await page.getByRole('button', { name: '下一步' }).click()
  await expect(complaint(page)).toHaveValue('发热3天')

  // A draft belongs to its encounter: the same type of record, chosen for the second one, starts
  // empty.
  await page.goto('/medical-case?tab=write&cid=second')
  await choose(page, '门诊初诊病历')
  await expect(complaint(page)).toHaveValue('')

  await page.reload()
  await card(page, '内科').getByRole('button', { name: '写病历' }).click()
  // The mark on the type shows that the draft is known before the form is opened. The text itself
  // is checked one step later.
  await expect(page.getByRole('button', { name: '门诊初诊病历' })).toContainText('有草稿')
  await choose(page, '门诊初诊病历')
  await expect(complaint(page)).toHaveValue('发热3天')
})

test('after handing in, the notice comes, the list follows, and the notice opens the evaluation', async ({
  page,
  as,
}) => {
  await as(LIN)
  await page.goto('/medical-case?tab=write&cid=first')
  await choose(page, '主诉 + 现病史')
  await complaint(page).fill('发热3天')
  // Once the complaint counts as covered, 现病史 is what the question before handing in must name as
  // unwritten.
  await expect(page.getByText(/1\/\d+ 已覆盖/)).toBeVisible()
  const asked: string[] = []
  // Registered before the click, because Playwright dismisses dialogs by itself when nobody
  // listens, and that would call off the submission. The messages are kept in order, so `asked[0]`
  // is the question about the missing part.
  page.on('dialog', (dialog) => {
    asked.push(dialog.message())
    // writes no further document about this encounter
    void (dialog.message().includes('已提交') ? dialog.dismiss() : dialog.accept())
  })
  await page.getByRole('button', { name: '提交病历' }).click()
  await expect.poll(() => page.url()).toContain('tab=history')
  expect(asked[0]).toContain('以下必备要素还没写：现病史')

  // The dashes stand where the score will be. The record is listed before its evaluation is done,
  // and the number replaces them afterwards.
  await expect(page.getByRole('button', { name: 'AI 评价 --' })).toBeVisible()
  const notice = page.getByText('病历的 AI 评价已完成')
  // The evaluation runs on after the submission, so the notice gets more time than the other
  // checks.
  await expect(notice).toBeVisible({ timeout: 15_000 })
  await expect(page.getByRole('button', { name: /AI 评价 \d+分/ })).toBeVisible()
  await notice.click()
  await expect.poll(() => pathOf(page)).toContain('/medical-case-detail/')
  await expect(page.getByRole('dialog', { name: 'AI智能评价' })).toContainText('必备项目缺少现病史')

  await page.getByRole('button', { name: '关闭' }).last().click()
  // The dialog listener from above is still active and accepts a question that doesn't contain
  // 已提交.
  await page.getByRole('button', { name: '删除此记录' }).click()
  await expect.poll(() => page.url()).toContain('/medical-case?tab=history')
  await expect(page.getByText('暂无病历记录')).toBeVisible()
})

test('a draft of the AI finds its encounter, asks before it replaces typed text, and survives a failed load', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await page.goto('/medical-case?tab=write&cid=first')
  await choose(page, '主诉 + 现病史')
  // Typed text has to exist first, otherwise there would be nothing for the AI's draft to replace
  // and no reason to ask.
  await complaint(page).fill('自己写的')

  await page.goto('/structured-emr/first')
  const bring = page.getByRole('button', { name: '填入手写病历草稿' })
  await expect(bring).toBeVisible()
  // neither the list nor the encounter itself can be had
  for (const path of ['/consultation/history/*', '/consultation/detail/*'])
    await control.fault({ path, status: 500 })
  // Both calls fail by now, so the page can't tell which encounter the draft belongs to and has to
  // hold on to it until a load succeeds.
  await bring.click()
  await expect(page.getByText('没能加载出来，网络恢复后会再试')).toBeVisible()
  await control.heal()
  // Waiting starts before the event is sent. Begun afterwards, it could miss the dialog, which
  // Playwright would then dismiss unseen.
  const question = page.waitForEvent('dialog')
  // Healing the backend alone doesn't tell the page anything. The browser's `online` event is what
  // makes it try again.
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  const dialog = await question
  expect(dialog.message()).toContain('要用 AI 草稿替换吗')
  // Declining must leave the typed text as it was.
  await dialog.dismiss()
  await expect(complaint(page)).toHaveValue('自己写的')
})

test('a refused record says why and stays', async ({ page, as, control }) => {
  await as(LIN)
  await page.goto('/medical-case?tab=write&cid=first')
  await choose(page, '主诉 + 现病史')
  await complaint(page).fill('发热3天')
  page.on('dialog', (dialog) => void dialog.accept())
  // The refusal comes with status 200, so the page has to read `success` in the body and can't go
  // by the status alone.
  const refusal = { success: false, message: '今天的病历已经写满' }
  await control.fault({ path: '/medical/records', method: 'POST', status: 200, body: refusal })
  await page.getByRole('button', { name: '提交病历' }).click()
  await expect(page.getByText(refusal.message)).toBeVisible()
  await expect(complaint(page)).toHaveValue('发热3天')
})

test('an expert’s opinion shows whichever way its record is opened', async ({ page, as, control }) => {
  const judged = newRecord({
    id: 'judged',
    heading: '肺炎',
    status: 'manual_completed',
    manual_score: 88,
    manual_comment: '时间线清楚',
    read_by: 'expert',
  })
  await control.world({ medicalRecords: [judged] })
  await as(LIN)
  const opinion = page.getByRole('dialog', { name: '人工评价' })
  // The same record is reached through the list and through its own page. The button must carry
  // the score of 88 in both places.
  for (const path of ['/medical-case?tab=history', '/medical-case-detail/judged']) {
    await page.goto(path)
    await page.getByRole('button', { name: /人工评价.*88/ }).click()
    await expect(opinion).toContainText('时间线清楚')
  }
  // With `showEval=expert` in the address the opinion opens without a click, as it would from a
  // notice.
  await page.goto('/medical-case-detail/judged?showEval=expert')
  await expect(opinion).toContainText('时间线清楚')
})

test('guests hear why the AI’s record stays closed', async ({ page, as, control }) => {
  // The encounter belongs to the guest, so the refusal is about the AI's record and not about an
  // empty list.
  await control.world({ consultations: [visit({ id: 'tried', doctor_id: GUEST_ID })] })
  await as('guest')
  await page.goto('/medical-case')
  await page.getByRole('button', { name: 'AI病历' }).click()
  await expect(page.getByText('登录后即可使用 AI病历')).toBeVisible()
  expect(pathOf(page)).toBe('/medical-case')
})

/*
 * Checks the page of past evaluations, where each talk has a card that can open a detailed review.
 * The first test holds back the membership status to act before it is known, then looks at
 * closing, reopening and a failed renewal. The second shows that a visitor without membership is
 * asked first and causes no review request.
 */
import type { Page } from '@playwright/test'
import { newConsultation } from '../backend/seed/consultations'
import { expect, LIN, pathOf, STUDENT, STUDENT_ID, test } from './fixtures'

const REVIEW = '/consultation/member/deep-review'
/**
 * The given fields override the rest, which is how the second test hands a talk to the student
 * through doctor_id.
 */
const talk = (id: string, total_score: number, fields: object = {}) =>
  newConsultation({
    id,
    status: 'ended',
    patient_info: {},
    evaluation: { total_score, dimensions_meta: [], strengths: [], key_issues: [] },
    chat_history: [{ sender: 'doctor', content: '什么时候开始的？', timestamp: '' }],
    ...fields,
  })
const card = (page: Page, department: string) => page.getByRole('article').filter({ hasText: department })

test('a member opens a review before the membership is known, closes it and has it made again', async ({
  page,
  as,
  control,
}) => {
  await control.world({
    assessments: [],
    consultations: [talk('one', 0.82, { department: '甲科' }), talk('two', 90, { department: '乙科' })],
  })
  await as(LIN)
  let answer = () => {}
  const asked = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/api/membership/status', async (route) => {
    await asked
    await route.continue()
  })
  const said: string[] = []
  page.on('dialog', (dialog) => {
    said.push(dialog.message())
    void dialog.accept()
  })
  await page.goto('/consultation-eval-detail')
  // The score 0.82 counts as 82, so the average with 90 is (82 + 90) / 2 = 86.
  await expect(page.getByText('平均分').locator('..')).toContainText('86')
  const one = card(page, '甲科')
  await expect(one).toContainText('82')
  await one.getByRole('button', { name: '逐句复盘' }).click()
  // Comes after the click on purpose: the review must open from that one click once the membership
  // is known.
  answer()
  const review = one.getByRole('region', { name: '深度复盘' })
  await expect(review).toContainText('Q：什么时候开始的？')
  await one.getByRole('button', { name: '收起' }).click()
  await expect(review).toHaveCount(0)
  await one.getByRole('button', { name: '逐句复盘' }).click()
  await expect(review).toBeVisible()
  // Closing and reopening reused the review already fetched.
  expect(await control.requests(REVIEW)).toHaveLength(1)
  expect(said).toEqual([])

  // The renewal fails once: a single dialog reports it, and the earlier review must stay in place.
  await control.fault({ path: REVIEW, times: 1, status: 500 })
  await review.getByRole('button', { name: '重新生成' }).click()
  await expect.poll(() => said.length).toBe(1)
  await expect(review).toContainText('Q：什么时候开始的？')
})

test('who is no member is asked first, and no review is requested', async ({ page, as, control }) => {
  await as(STUDENT)
  await control.world({ assessments: [], consultations: [talk('one', 70, { doctor_id: STUDENT_ID })] })
  await page.goto('/consultation-eval-detail')
  const button = page.getByRole('button', { name: '逐句复盘' })
  page.once('dialog', (dialog) => void dialog.dismiss())
  await button.click()
  await expect(button).toBeEnabled()
  expect(pathOf(page)).toBe('/consultation-eval-detail')
  page.once('dialog', (dialog) => void dialog.accept())
  await button.click()
  await expect.poll(() => pathOf(page)).toBe('/membership')
  expect(await control.requests(REVIEW)).toEqual([])
})

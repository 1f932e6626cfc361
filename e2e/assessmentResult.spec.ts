/*
 * Follows one exam from the open list of assessments to its graded answers. The list is opened
 * first and the exam is then taken over the API alone, so the page has to learn of the grade
 * without a reload. After that the test reads the total, the section and single questions through
 * the page.
 */
import type { JoinReply } from '../src/api/assessment'
import { assessment } from '../backend/seed/assessments'
import { expect, LIN, test } from './fixtures'

test('what was handed in is graded, announced and can be read again', async ({ page, as, control }) => {
  const paper = {
    id: 's1',
    type: 'exam',
    title: '理论',
    weight: 100,
    duration: 30,
    paper: 'cardiology',
  } as const
  await control.world({
    assessments: [assessment({ id: 'T', name: '心内科考核', sections: [paper] })],
    assessmentRecords: [],
  })
  await as(LIN)
  await page.goto('/my-assessments')
  await expect(page.getByRole('button', { name: /进入考核/ })).toBeVisible()

  const { record } = await control.as(LIN).post<JoinReply>('/assessment/T/join', {})
  // Joining hands out the session token, and the save and the submission carry it as a header, so
  // join has to come first.
  const candidate = control.as(LIN, { 'X-Exam-Session': record!.exam_session_token! })
  const answers = { ca1: 'B', ca2: ['C'], ca4: ['CHA2DS2-VASc', 'Warfarin'] }
  await candidate.put('/assessment/T/save', {
    sections_data: { s1: { type: 'exam', completed: true, answers } },
  })
  await candidate.post('/assessment/T/submit', {})

  // the open list hears of the grade by itself
  await expect(page.getByText('我的成绩')).toBeVisible({ timeout: 20_000 })
  await page.getByRole('button', { name: '心内科考核', exact: true }).click()
  await expect(page.getByText('✗ 未通过').first()).toBeVisible()
  await page.getByRole('button', { name: /理论 20 \/100/ }).click()

  await expect(page.getByRole('heading', { name: '理论', level: 1 })).toBeVisible()
  // Places count from 1 as on the paper, while nth counts from 0: question(4) is nth(3).
  const question = (place: number) => page.getByRole('article').nth(place - 1)
  await expect(question(1)).toContainText('✓ 正确')
  await expect(question(2)).toContainText('正确答案： A、B、D、E')
  await expect(question(4)).toContainText('我的作答： CHA2DS2-VASc、Warfarin')
  await page.getByRole('button', { name: '返回' }).click()
  await expect(page.getByText('各环节得分')).toBeVisible()
})

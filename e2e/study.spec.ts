/*
 * Covers learning from mistakes and notes: the book of wrong questions, a timed paper, the notes
 * and the evaluation of an attempt. Most tests replace just the part of the world they need and
 * then sign in, so that counts such as one question or one note can be checked exactly. Failures
 * are set for a single call or healed by hand, and the same page must then finish the work without
 * losing what was entered.
 */
import type { OwnPaper } from '../backend/model/ownPapers'
import { wrongQuestion } from '../backend/seed/questionBank'
import { expect, LIN, LIN_ID, test } from './fixtures'

test('a wrong question that is answered right leaves the book', async ({ page, as, control }) => {
  await control.world({
    wrongQuestions: [wrongQuestion({ question_id: 'q101' })],
    ownPapers: [],
  })
  await as(LIN)
  await page.goto('/exam?tab=wrong')
  await page.getByRole('button', { name: '重新作答' }).click()
  const sheet = page.getByRole('dialog', { name: '错题重做' })
  // The right answer is asked from the backend, so the test doesn't depend on what the seeded
  // question holds.
  const right = (
    await control.as(LIN).get<{ items: { correct_answer: string[] }[] }>(`/exams/wrong-questions/${LIN_ID}`)
  ).items[0]!.correct_answer[0]!
  const options = sheet.getByRole('group', { name: '选项' }).getByRole('button')
  // Turns the letter into a position: A is 65 and gives 0, C is 67 and gives 2.
  const place = right.charCodeAt(0) - 65
  // Picks a wrong option on purpose: the first, unless that is the right one, then the second. A
  // wrong answer must leave the question open for another try.
  await options.nth(place ? 0 : 1).click()
  await sheet.getByRole('button', { name: '提交答案' }).click()
  await expect(sheet.getByText('很遗憾，回答错误，继续加油！')).toBeVisible()
  await sheet.getByRole('button', { name: '再来一次' }).click()
  await options.nth(place).click()
  await sheet.getByRole('button', { name: '提交答案' }).click()
  await expect(sheet.getByText('回答正确！')).toBeVisible()
  await sheet.getByRole('button', { name: '关闭' }).last().click()
  // The book held this single question, so the right answer leaves it empty.
  await expect(page.getByText('没有匹配的错题')).toBeVisible()
})

test('the book of wrong questions shows no numbers while it fails, and all of them once it loads', async ({
  page,
  as,
  control,
}) => {
  await control.world({ wrongQuestions: [wrongQuestion({ question_id: 'q101' })], ownPapers: [] })
  await control.fault({ path: '/exams/wrong-questions/*', status: 500 })
  await as(LIN)
  await page.goto('/exam?tab=wrong')
  await expect(page.getByText('加载错题集失败')).toBeVisible()
  // Matched exactly, so a label with a number, even `待复习(0)`, would fail here. Nothing is known
  // about the count until the list has loaded.
  await expect(page.getByText('待复习', { exact: true })).toBeVisible()
  await control.heal()
  await page.getByRole('button', { name: '重新加载' }).click()
  await expect(page.getByText('待复习(1)')).toBeVisible()
  await expect(page.getByRole('button', { name: '重新作答' })).toBeVisible()
})

test('a timed practice paper is handed in by the clock, also after a failure', async ({
  page,
  as,
  control,
}) => {
  const paper: OwnPaper = {
    id: 'p1',
    doctor_id: LIN_ID,
    kind: 'practice',
    title: '限时练习',
    question_ids: ['q101', 'q102'],
    created_at: new Date().toISOString(),
    time_limit_seconds: 60,
  }
  await control.world({ ownPapers: [paper] })
  await as(LIN)
  // Has to come before the page is opened, so that the countdown of the paper follows the test's
  // clock.
  await page.clock.install()
  await page.goto('/exam?tab=wrong')
  await page.getByRole('button', { name: '开始作答' }).click()
  const shown = page.getByRole('dialog', { name: '练习卷' })
  // Answers one of the two questions, so the paper is still incomplete when the time runs out.
  await shown.getByRole('group', { name: '选项' }).getByRole('button').first().click()
  await expect(shown.getByText('已答 1/2')).toBeVisible()
  await control.fault({ path: '/exams/personal/detail/p1/submit', times: 1, status: 500, body: {} })
  // One second more than the limit of 60, so the paper is handed in without a click. This first
  // attempt meets the fault.
  await page.clock.fastForward(61_000)
  await expect(page.getByText('提交失败')).toBeVisible()
  // Nobody presses anything here: within these six seconds the page has to try again by itself.
  await page.clock.fastForward(6000)
  await expect(page.getByText('答题时间已到，已自动交卷')).toBeVisible()
  const sent = (await control.requests('/exams/personal/detail/p1/submit')).map(({ body }) => body)
  // Both attempts must be marked as timed out. The second still carries the answer to `q101`; the
  // empty object stands for the other question and leaves its content open.
  expect(sent).toMatchObject([
    { timed_out: true },
    { timed_out: true, answers: [{ question_id: 'q101' }, {}] },
  ])
})

test('a note survives a failed save', async ({ page, as, control }) => {
  await control.world({ studyNotes: [] })
  await as(LIN)
  await page.goto('/exam?tab=notes')
  await page.getByRole('button', { name: '新建第一条笔记' }).click()
  await page.getByLabel('内容').fill('预激合并房颤：不碰维拉帕米')
  // Limited to POST, so that loading the notes isn't hit, and to one call, so that the second save
  // succeeds.
  await control.fault({ path: '/exams/notes', method: 'POST', times: 1, status: 500, body: {} })
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await expect(page.getByText('保存失败，请重试')).toBeVisible()
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await expect(page.getByRole('article').getByText('预激合并房颤')).toBeVisible()
  // Exactly one note: the failed save must not have left another behind.
  await expect(page.getByText('共 1 条')).toBeVisible()
})

test('a notice opens the evaluation of an attempt', async ({ page, as }) => {
  await as(LIN)
  // `showEval=ai` opens the evaluation with the page, without a click.
  await page.goto('/exam-submission-detail/es101?showEval=ai')
  const dialog = page.getByRole('dialog', { name: 'AI智能评价' })
  await expect(dialog.getByText('知识点掌握')).toBeVisible()
  await dialog.getByRole('button', { name: '关闭' }).last().click()
  await page.getByRole('button', { name: /展开剩余/ }).click()
  // Counting starts at 0, so this is the sixth explanation, looked for after the remaining
  // questions were unfolded.
  await expect(page.getByText('💡 解析').nth(5)).toBeVisible()
})

/*
 * Drives the question bank in a browser: practising with buttons and swipes, learning by
 * scrolling, and practising by tag. The helpers share one order: a question is answered and graded
 * before the page lets one go on. Which account signs in decides how far a test gets: STUDENT
 * stops after ten questions and is sent from a tag to the membership, while LIN goes beyond the
 * tenth question and opens the tag. Faults set on the backend are lifted within the same test, so
 * that its second half shows how the page recovers.
 */
import type { Page } from '@playwright/test'
import { expect, LIN, pathOf, STUDENT, swipe, test } from './fixtures'

// its announcement would lie over the page
test.beforeEach(({ control }) => control.world({ assessments: [], bankProgress: [] }))

/**
 * `resume` counts the questions already behind one, so the page opens one place higher: 8 opens
 * question 9, and 0 opens question 1.
 */
const practise = (page: Page, resume: number) =>
  page.goto(`/exams/practice?cid=A&cname=内科学&resume=${resume}`)
const number = (page: Page, place: number) => page.getByText(`第${place}题`, { exact: true })
const next = (page: Page) => page.getByRole('button', { name: '下一题' })

/** Beside all controls. */
const stroke = (page: Page, dx: number) => swipe(page, 215, dx, 0, 300)

/** Answers whatever is asked. */
async function answer(page: Page) {
  // A question is either written or chosen, and which one comes isn't known beforehand, so both
  // are looked for.
  const field = page.getByRole('article').getByRole('textbox').first()
  const choice = page.getByRole('group', { name: /选项|判断/ }).first()
  // `isVisible` on the next line answers at once without waiting. Without this wait a choice
  // question that is still loading would be taken for a written one.
  await field.or(choice).first().waitFor()
  // The first option may be right or wrong. The callers need a graded answer, not a correct one.
  if (await choice.isVisible()) await choice.getByRole('button').first().click()
  else await field.fill('阿司匹林')
  await page.getByRole('button', { name: '提交' }).click()
  // Callers move on as soon as this returns, and a swipe before the grading would be refused.
  await expect(page.getByLabel('判分结果')).toBeVisible()
}

test('the free questions end at the wall, and the bank knows where one stopped', async ({ page, as }) => {
  await as(STUDENT)
  await practise(page, 8)
  await answer(page)
  await next(page).click()
  await expect(number(page, 10)).toBeVisible()

  // Question 9 is answered and 10 is merely open, so going on later must lead to 10 and not back
  // to 9.
  await page.getByRole('button', { name: '返回分类' }).click()
  await expect.poll(() => pathOf(page)).toBe('/exam')
  await page.getByRole('button', { name: '继续上次刷题' }).click()
  await expect(number(page, 10)).toBeVisible()
  await answer(page)
  // The tenth answer uses up the free questions: the same button that led from 9 to 10 now shows
  // the wall instead of question 11.
  await next(page).click()
  await expect(page.getByText('前 10 道题已完成')).toBeVisible()
  await expect(page.getByLabel('已刷')).toHaveText('10 / 10')
  await expect(page.getByText('🔒20')).toBeVisible()
})

test('a swipe leads on only after the answer was graded, and back to it', async ({ page, as }) => {
  await as(LIN)
  await practise(page, 0)
  await expect(number(page, 1)).toBeVisible()
  // A negative stroke asks for the next question, a positive one for the question before. This one
  // comes too early and must leave question 1 in place.
  await stroke(page, -100)
  await expect(page.getByText('提交后可进入下一题')).toBeVisible()
  await expect(number(page, 1)).toBeVisible()

  await answer(page)
  await stroke(page, -100)
  await expect(number(page, 2)).toBeVisible()
  await stroke(page, 100)
  await expect(number(page, 1)).toBeVisible()
  // Going back shows the grading that was given, not an empty form.
  await expect(page.getByLabel('判分结果')).toBeVisible()
})

test('a lost connection is neither the end of a category nor the wall', async ({ page, as, control }) => {
  await as(LIN)
  await practise(page, 4)
  await expect(number(page, 5)).toBeVisible()
  // Set only after question 5 is shown, so that the first load succeeds and further loads fail.
  await control.fault({ path: '/exams/question-bank/questions', status: 500 })
  // Questions up to 10 are reached although loading fails, so they must have come with the first
  // load. The last round answers 9 and arrives at 10.
  for (const place of [5, 6, 7, 8, 9]) {
    await answer(page)
    await next(page).click()
    await expect(number(page, place + 1)).toBeVisible()
  }
  // Behind question 10 nothing is at hand, so this step depends on the failing call. The page must
  // name the failure and stay at 10.
  await answer(page)
  await next(page).click()
  await expect(page.getByText('加载题目失败，请重试')).toBeVisible()
  await expect(number(page, 10)).toBeVisible()
  await control.heal()
  // Question 10 is already graded, so the button alone is enough to try the load again.
  await next(page).click()
  await expect(number(page, 11)).toBeVisible()
})

test('questions to learn come as one scrolls, and wait for a tap after a failure', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await page.goto('/exams/memorize')
  await page.getByRole('button', { name: '全部题目' }).click()
  await expect(page.getByRole('article')).toHaveCount(10)
  // The first ten are there by now, so the fault hits the load that scrolling sets off.
  await control.fault({ path: '/exams/question-bank/memorize', status: 500 })
  const toEnd = () => page.evaluate(() => window.scrollTo(0, document.body.scrollHeight))
  await toEnd()
  await expect(page.getByText('没能加载更多内容')).toBeVisible()
  const asked = async () => (await control.requests('/exams/question-bank/memorize')).length
  // Counted after the failure has shown, so the failed call is included and a further one would
  // stand out.
  const before = await asked()
  await toEnd()
  // That no call is made can't be polled for, so the test gives the page half a second to make
  // one.
  await page.waitForTimeout(500)
  expect(await asked()).toBe(before)
  await control.heal()
  await page.getByRole('button', { name: '重试' }).click()
  // The ten that were shown stay, and the retry adds the next ten.
  await expect(page.getByRole('article')).toHaveCount(20)
})

test('a member practises a tag, which is then remembered', async ({ page, as }) => {
  await as(LIN)
  await page.goto('/exams/tags')
  await page.getByPlaceholder('搜索标签').fill('易错')
  await page.getByRole('button', { name: '#易错题' }).click()
  await expect(page.getByRole('heading', { name: '#易错题' })).toBeVisible()
  await expect(number(page, 1)).toBeVisible()
  // The count of practised tags stands on the list, so the test returns there after the first
  // question has appeared.
  await page.goBack()
  await expect(page.getByText('已刷标签 1')).toBeVisible()
})

test('a tag leads others to the membership', async ({ page, as }) => {
  await as(STUDENT)
  await page.goto('/exams/tags')
  await page.getByRole('button', { name: '#易错题' }).click()
  await expect.poll(() => pathOf(page)).toBe('/membership')
  await page.goBack()
  await expect(page.getByText('已刷标签')).toBeHidden()
})

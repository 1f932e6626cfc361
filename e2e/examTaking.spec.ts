/*
 * Takes papers from their card to the result: an untimed one across reloads, a timed one until its
 * time runs out, a paid one opened by tap, and a personal one made and deleted. The helpers find
 * cards, dialogs and options by their visible names. What was handed in is read from the recorded
 * requests, so both the screen and the data sent are checked.
 */
import type { Page } from '@playwright/test'
import { expect, LIN, LIN_ID, STUDENT, test } from './fixtures'

// its announcement would lie over the page
test.beforeEach(({ control }) => control.world({ assessments: [] }))

const card = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title })
const sheet = (page: Page, name: string) => page.getByRole('dialog', { name })
const option = (page: Page, letter: string) =>
  page.getByRole('group', { name: '选项' }).getByRole('button', { name: new RegExp(`^${letter}`) })
const next = (page: Page) => page.getByRole('button', { name: '下一题' }).click()

/**
 * The part of a submitted body that the tests read. In the timed test an answer is a list of
 * letters, and an empty list stands for a question left open.
 */
interface Sheet {
  answers: { question_id: string; answer: unknown }[]
  timed_out: boolean
}

test('an untimed paper waits with its answers, and is handed in with an entry for each sub-question', async ({
  page,
  as,
  control,
}) => {
  const title = '“三基”训练：内科'
  await as(LIN)
  await page.goto('/exams/list')
  await card(page, title).getByRole('button', { name: '开始答题' }).click()
  await option(page, 'A').click()
  await next(page)
  await option(page, 'B').click()
  // One step was made above, so three more lead from question 2 to question 5.
  for (let place = 2; place < 5; place++) await next(page)
  await expect(sheet(page, title).getByText('5/15')).toBeVisible()

  const offer = sheet(page, '继续上次作答')
  // The first round leaves the offer unanswered and reloads, so the second shows that merely
  // seeing it loses nothing.
  for (const _ of ['once', 'and again']) {
    await page.reload()
    await expect(card(page, title)).toContainText('已答 2 题 · 可从第 5 题继续')
    await card(page, title).getByRole('button', { name: '继续作答' }).click()
    await expect(offer).toContainText('上次已答 2 题')
  }
  await offer.getByRole('button', { name: '从上次位置继续（第 5 题）' }).click()
  await expect(sheet(page, title).getByText('5/15')).toBeVisible()
  for (let place = 5; place > 2; place--) await page.getByRole('button', { name: '上一题' }).click()
  await expect(option(page, 'B')).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('button', { name: '上一题' }).click()
  await expect(option(page, 'A')).toHaveAttribute('aria-pressed', 'true')

  // The paper stands at question 1 again, so fourteen steps reach the last of 15, where it can be
  // handed in.
  for (let place = 1; place < 15; place++) await next(page)
  await page.getByRole('button', { name: '提交试卷' }).click()
  await expect(sheet(page, title)).toContainText('答题分析')
  const [sent] = await control.requests('/exams/available/basic-1/submit')
  const ids = (sent!.body as Sheet).answers.map(({ question_id }) => question_id)
  // A sub-question's id is the question's id, a colon and its own part, as in "x:sq2". The
  // question's bare id must not be sent beside them.
  const parts = ids.filter((id) => id.includes(':'))
  expect(parts.length).toBeGreaterThan(1)
  expect(parts).toContain(`${parts[0]!.split(':')[0]}:sq2`)
  expect(ids).not.toContain(parts[0]!.split(':')[0])

  await expect(page.getByText('AI评价已完成', { exact: true })).toBeVisible({ timeout: 15_000 })
  await page.getByRole('button', { name: '再做一份' }).click()
  await expect(card(page, title)).toContainText('已答 1 次')
  await expect(card(page, title).getByRole('button', { name: '开始答题' })).toBeVisible()
  await card(page, title)
    .getByRole('button', { name: /答题记录/ })
    .click()
  await expect(card(page, title).getByRole('button', { name: /^AI 评价 \d+分/ })).toBeEnabled()
  page.once('dialog', (dialog) => void dialog.accept())
  await card(page, title).getByRole('button', { name: '删除记录' }).click()
  await expect(card(page, title)).toContainText('已答 0 次')
})

test('a timed paper asks before it is thrown away, and hands itself in while another tab is shown', async ({
  page,
  as,
  control,
}) => {
  const title = '心血管 10 分钟测验'
  const sent = () => control.requests('/exams/available/timed-10/submit')
  await as(LIN)
  // Has to come before the goto, so that the page's timers run on the clock the test moves
  // forward.
  await page.clock.install()
  await page.goto('/exams/timed')
  await card(page, title).getByRole('button', { name: '开始答题' }).click()
  const timer = page.getByRole('timer')
  await expect(timer).toContainText('剩余时间')
  await option(page, 'C').click()
  // Dismissing keeps the paper open, and the rest of the test depends on that.
  page.once('dialog', (dialog) => {
    expect(dialog.message()).toBe('试卷尚未提交，确定退出吗？')
    void dialog.dismiss()
  })
  await page.getByRole('button', { name: '返回' }).last().click()

  // Of 600 seconds about 70 are left here, too many for the warning. Another 15 bring it to about
  // 55, and the warning shows.
  await page.clock.fastForward(530_000)
  await expect(timer).not.toContainText('时间到将自动交卷')
  await page.clock.fastForward(15_000)
  await expect(timer).toContainText('· 时间到将自动交卷')
  // Moves within the running app; a page.goto would load it anew and end the timer this test is
  // about.
  await page.evaluate(() => window.appRouter.push('/home'))
  await expect(timer).toBeHidden()
  expect(await sent()).toEqual([])
  // 530 + 15 + 60 makes 605 seconds, just past the ten minutes, so the paper is handed in though
  // its page is not shown.
  await page.clock.fastForward(60_000)
  await expect.poll(async () => (await sent()).length).toBe(1)
  // A further minute gives a second submission the chance to happen; others must still be empty
  // below.
  await page.clock.fastForward(60_000)
  await page.goBack()
  await expect(page.getByText('答题时间已到，已自动交卷')).toBeVisible()
  await expect(sheet(page, title)).toContainText('答题分析')
  const [{ body } = { body: null }, ...others] = await sent()
  const { answers, timed_out } = body as Sheet
  expect([timed_out, answers[0]?.answer, answers[1]?.answer, others]).toEqual([true, ['C'], [], []])
})

test('a tap on a card opens its paper once; the star and a drag open nothing', async ({
  page,
  as,
  control,
}) => {
  const title = '执业医师冲刺卷 A'
  const fetched = async () => (await control.requests('/exams/exam/paid-1')).length
  await as(LIN)
  await page.goto('/exams/paid')
  const text = card(page, title).getByRole('heading')
  await card(page, title).getByRole('button', { name: '收藏试卷' }).click()
  await expect(card(page, title).getByRole('button', { name: '取消收藏' })).toBeVisible()
  const { x, y } = (await text.boundingBox())!
  await page.mouse.move(x + 20, y + 20)
  await page.mouse.down()
  // Eleven pixels between press and release make this a drag. The browser still reports a click
  // when both fall on the same element, so the card has to tell them apart.
  await page.mouse.move(x + 31, y + 20)
  await page.mouse.up()
  // Leaves time for a wrongly started fetch to be recorded before the count is read.
  await page.waitForTimeout(300)
  expect(await fetched()).toBe(0)
  await text.tap()
  await expect(sheet(page, title).getByText('1/25')).toBeVisible()
  expect(await fetched()).toBe(1)
})

test('a paper of one’s own is made, opens by itself and can be deleted', async ({ page, as, control }) => {
  // Starts with no papers, as the button for the first one and the later count of 1 both depend on
  // it.
  await control.world({ ownPapers: [] })
  await as(LIN)
  await page.goto('/exams/personalized')
  await page.getByRole('button', { name: '生成我的第一份试卷' }).click()
  const paper = page.getByRole('dialog', { name: /^个性化试卷/ })
  await expect(paper.getByText(/^1\/\d+$/)).toBeVisible()
  await paper.getByRole('button', { name: '返回' }).click()
  await expect(page.getByText('共 1 份')).toBeVisible()
  page.once('dialog', (dialog) => void dialog.accept())
  await page.getByRole('button', { name: '删除', exact: true }).click()
  await expect(page.getByText('还没有生成过个性化试卷')).toBeVisible()
  expect((await control.requests('/exams')).at(-1)?.query.doctor_id).toBe(LIN_ID)
})

test('whoever is no member hears why papers of their own stay closed', async ({ page, as }) => {
  await as(STUDENT)
  await page.goto('/exams/personalized')
  await expect(sheet(page, '试卷权限')).toContainText('AI 个性化试卷为会员专属功能')
})

/*
 * Takes an assessment in the browser as one candidate and checks both what the page shows and what
 * the server holds. Each test calls plan() to put assessment T into the server's world before
 * signing in, then walks through the sections with join(), openPaper() or its own clicks and
 * mostly reads the result back over the API with saved() or saves(). Faults, delays and a fake
 * clock are set at chosen moments in between, so the order of steps within a test matters.
 */
import type { Page } from '@playwright/test'
import type { Assessment as ShownAssessment, SectionData } from '../src/api/assessment'
import { assessment, assessmentRecord, type AssessmentSection } from '../backend/seed/assessments'
import { expect, LIN, LIN_ID, pathOf, test, type Control } from './fixtures'

const MINUTE = 60_000
const inMs = (ms: number) => new Date(Date.now() + ms).toISOString()

const TALK = { id: 's1', type: 'consultation', title: '胸痛接诊', weight: 25, duration: 20 } as const
const NOTE = { id: 's2', type: 'medical_case', title: '首程', weight: 25, duration: 30 } as const
const PAPER = {
  id: 's3',
  type: 'exam',
  title: '理论',
  weight: 25,
  duration: 30,
  paper: 'cardiology',
} as const
const talk = (fields: Partial<AssessmentSection> = {}): AssessmentSection => ({
  ...TALK,
  patient_id: 'd301s2',
  scenario_type: 'outpatient_visit',
  ...fields,
})

interface Planned {
  sections: AssessmentSection[]
  /**
   * Left out, there is no attempt and the page begins with the notice that join() accepts. An
   * empty object already gives an attempt with the defaults of plan().
   */
  record?: Partial<Parameters<typeof assessmentRecord>[0]>
  endsIn?: number
}

/** An assessment that is open, with an attempt under way if one is given. */
async function plan(control: Control, { sections, record, endsIn = 60 * MINUTE }: Planned) {
  // The given record is spread last, so a test can replace any default of the attempt. The ids T
  // and R recur in paths such as /assessment/T/save and in the storage key assessmentUnsaved:R, so
  // they must change together.
  await control.world({
    assessments: [assessment({ id: 'T', sections, end_time: inMs(endsIn), remark_enabled: false })],
    assessmentRecords: record
      ? [
          assessmentRecord({
            id: 'R',
            assessment_id: 'T',
            user_id: LIN_ID,
            joined_at: inMs(-MINUTE),
            ...record,
          }),
        ]
      : [],
  })
}

const saved = async (control: Control) => {
  const { user_record } = await control.as(LIN).get<ShownAssessment>('/assessment/T')
  return { status: user_record?.status, answers: user_record?.sections_data ?? {} }
}
/**
 * Gives one pair of section id and data for each save request. Only the first section of a body is
 * looked at, and the ! counts on every save holding at least one.
 */
const saves = async (control: Control) =>
  (await control.requests('/assessment/T/save')).map(
    ({ body }) => Object.entries((body as { sections_data: Record<string, SectionData> }).sections_data)[0]!,
  )

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
async function join(page: Page) {
  await page.goto('/assessment/T/take')
  await page.getByText('我已阅读并了解以上考核须知').click()
  await button(page, '开始考核').click()
}
async function openPaper(page: Page) {
  await button(page, /开始理论/).click()
  await button(page, '开始答题').click()
}

test('goes on after a reload where it was left, with the answers and the clock', async ({
  page,
  as,
  control,
}) => {
  const done = (type: SectionData['type']): SectionData => ({ type, completed: true })
  // Two of the four sections are completed, hence 2/4. The paper lasts 30 minutes and was entered
  // 20 minutes ago, so about 10 minutes must be left although the page has only just been opened.
  await plan(control, {
    sections: [talk(), NOTE, PAPER, { ...NOTE, id: 's4' }],
    record: {
      sections_data: {
        s1: done('consultation'),
        s2: done('medical_case'),
        s3: { type: 'exam', completed: false, answers: { ca1: 'B' } },
      },
      entered: { s3: inMs(-20 * MINUTE) },
    },
  })
  await as(LIN)
  await page.goto('/assessment/T/take')
  await expect(page.getByText('已完成 2/4')).toBeVisible()
  await openPaper(page)
  await expect(button(page, /急性前壁/)).toHaveAttribute('aria-pressed', 'true')
  // Accepts 09:50 to 10:09, which leaves some seconds for loading the page and opening the paper.
  await expect(page.getByText(/00:(09:5|10:0)\d/)).toBeVisible()
})

test('ten quick changes are one save, and the one that completes comes last', async ({
  page,
  as,
  control,
}) => {
  await plan(control, { sections: [PAPER, NOTE] })
  await as(LIN)
  await join(page)
  await openPaper(page)
  // tap % 4 goes round the first four options. The tenth tap gives 9 % 4 = 1, the second option,
  // so the single save has to hold B.
  for (let tap = 0; tap < 10; tap++)
    await page
      .getByRole('group', { name: '选项' })
      .getByRole('button')
      .nth(tap % 4)
      .click()
  // Polling could stop at the first of several saves, but extra ones would then turn up in
  // slice(1) below, where exactly two more are expected: the change to C and the completion.
  await expect.poll(async () => (await saves(control)).length).toBe(1)
  expect((await saves(control))[0]).toMatchObject(['s3', { answers: { ca1: 'B' }, completed: false }])

  await button(page, /急性心包炎/).click()
  await button(page, '9').click()
  await button(page, '提交试卷').click()
  await expect(page.getByText('已完成 1/2')).toBeVisible()
  const sent = (await saves(control)).slice(1)
  expect(sent.map(([, { completed }]) => completed)).toEqual([false, true])
  expect(sent.at(-1)![1].answers).toEqual({ ca1: 'C' })
})

test('what was typed when the page is closed has arrived', async ({ page, as, control }) => {
  await plan(control, { sections: [NOTE] })
  await as(LIN)
  await join(page)
  await button(page, /开始首程/).click()
  await button(page, '开始书写病历').click()
  await page.getByLabel('主诉').fill('胸痛2小时')
  // Going to another address takes the app down, so the text must be sent by then; no later timer
  // of the page can do it. The server is asked because the form is gone.
  await page.goto('/version.json')
  await expect.poll(async () => (await saved(control)).answers.s2?.chief_complaint).toBe('胸痛2小时')
})

test('a section ends once, whether by hand or by the clock', async ({ page, as, control }) => {
  await plan(control, { sections: [{ ...NOTE, duration: 5 }, PAPER, { ...PAPER, id: 's4' }] })
  await page.clock.install()
  await as(LIN)
  await join(page)
  // Taken before the section is entered, so its 5 minutes end no earlier than before + 5 minutes,
  // and the pause below stops at least 100 ms short of that.
  const before = Date.now()
  await button(page, /开始首程/).click()
  await button(page, '开始书写病历').click()
  await page.getByLabel('主诉').fill('胸痛')
  await page.getByLabel('现病史').fill('2 小时前')
  await page.clock.pauseAt(before + 5 * MINUTE - 100)
  // The save is held up for 300 ms of real time while runFor moves the page's clock on by 3
  // seconds, so time can run out with the handing in still under way. A section ended twice could
  // show as 2/3.
  await control.fault({ path: '/assessment/T/save', delayMs: 300 })
  await button(page, /提交病历/).click()
  await page.clock.runFor(3000)
  await expect(page.getByText('已完成 1/3')).toBeVisible()
  await page.clock.runFor(10_000)
  await expect(page.getByText('已完成 1/3')).toBeVisible()
})

test('hands in at the end of the window, until the server has taken it', async ({ page, as, control }) => {
  await plan(control, { sections: [NOTE], endsIn: 20_000 })
  await as(LIN)
  page.on('dialog', (dialog) => void dialog.accept())
  await join(page)
  await button(page, /开始首程/).click()
  await button(page, '开始书写病历').click()
  await page.getByLabel('主诉').fill('一')
  await control.fault({ path: '/assessment/T/*', status: 503 })
  // Waits until one second before the end that the server reports. Math.max covers a slow start,
  // when that moment has already passed and the difference is negative.
  await page.waitForTimeout(
    Math.max(
      0,
      Date.parse((await control.as(LIN).get<ShownAssessment>('/assessment/T')).end_time!) - Date.now() - 1000,
    ),
  )
  await page.getByLabel('主诉').fill('最后一秒写下的')
  await page.waitForTimeout(5000)
  expect((await saved(control)).status).toBe('in_progress')
  // Nothing is pressed after this, so the page has to keep trying by itself, and with the text
  // written during the fault rather than the earlier 一.
  await control.heal()
  await expect(page.getByText('交卷成功')).toBeVisible({ timeout: 30_000 })
  const record = await saved(control)
  expect(record.answers.s2?.chief_complaint).toBe('最后一秒写下的')
})

test('one device at a time, and no pasting before it is over', async ({ page, as, control, browser }) => {
  await plan(control, { sections: [NOTE, PAPER] })
  await as(LIN)
  const said: string[] = []
  page.on('dialog', (dialog) => {
    said.push(dialog.message())
    void dialog.accept()
  })
  await join(page)
  await button(page, /开始首程/).click()
  await button(page, '开始书写病历').click()

  // dispatchEvent returns false when a listener has cancelled the event, so false means that
  // pasting is blocked and true that it is let through. Without cancelable it would return true in
  // both cases.
  const paste = () =>
    page.evaluate(() => {
      const event = new ClipboardEvent('paste', {
        cancelable: true,
        bubbles: true,
        clipboardData: new DataTransfer(),
      })
      return document.body.dispatchEvent(event)
    })
  expect(await paste()).toBe(false)
  await expect(page.getByText('已禁止粘贴外部内容到考核中')).toBeVisible()
  await expect
    .poll(async () =>
      JSON.stringify((await control.requests('/assessment/T/events')).map(({ body }) => body)),
    )
    .toContain('"paste"')

  const other = await browser.newContext({ baseURL: control.base })
  const stored = await page.context().storageState()
  // The second browser gets everything from local storage except the device id, so the same
  // account appears on another device. An init script runs before the page's own scripts, which
  // find these values at their first start.
  await other.addInitScript(
    (pairs) =>
      pairs.forEach(({ name, value }) => name !== 'yunqizhouDeviceId' && localStorage.setItem(name, value)),
    stored.origins[0]!.localStorage,
  )
  const second = await other.newPage()
  const refused = second.waitForEvent('dialog')
  await second.goto('/assessment/T/take')
  const dialog = await refused
  expect(dialog.message()).toBe('您的账号已在其他设备进入本场考核，本端无法继续。')
  await dialog.accept()
  await expect.poll(() => pathOf(second)).toBe('/my-assessments')
  await other.close()

  await button(page, '返回').click()
  await expect.poll(() => pathOf(page)).toBe('/my-assessments')
  expect(said.at(-1)).toContain('确定要退出考核吗？')
  expect(await paste()).toBe(true)
})

test('answers that waited on the phone go out once the server has let it in again', async ({
  page,
  as,
  control,
}) => {
  // The empty record is enough for an attempt under way. Its id R is the one in the storage key
  // planted below, which ties the waiting answer to this attempt.
  await plan(control, { sections: [NOTE], record: {} })
  await as(LIN)
  const said: string[] = []
  page.on('dialog', (dialog) => {
    said.push(dialog.message())
    void dialog.accept()
  })
  await page.addInitScript(() => {
    const data = { type: 'medical_case', completed: false, chief_complaint: '断网时写下的' }
    localStorage.setItem('assessmentUnsaved:R', JSON.stringify([{ key: 's2', data }]))
  })
  // Joining is held up for 4 seconds, so the waiting answer needs a longer poll, and the page must
  // get through this time without any dialog.
  await control.fault({ path: '/assessment/T/join', delayMs: 4000 })
  await page.goto('/assessment/T/take')
  await expect
    .poll(async () => (await saved(control)).answers.s2?.chief_complaint, { timeout: 15_000 })
    .toBe('断网时写下的')
  await expect(button(page, /开始首程/)).toBeVisible()
  expect(said).toEqual([])
})

test('nobody goes on writing into an attempt that was handed in elsewhere', async ({ page, as, control }) => {
  await plan(control, { sections: [NOTE] })
  await as(LIN)
  await join(page)
  await button(page, /开始首程/).click()
  await button(page, '开始书写病历').click()
  // With the token of the page's own session, the submission below closes the attempt while the
  // page still shows it as open.
  const { token } = await page.evaluate(
    () => JSON.parse(sessionStorage.getItem('examSession')!) as { token: string },
  )
  await control.as(LIN, { 'X-Exam-Session': token }).post('/assessment/T/submit', {})
  const told = page.waitForEvent('dialog')
  await page.getByLabel('主诉').fill('胸痛')
  const dialog = await told
  expect(dialog.message()).toContain('本场考核已交卷')
  await dialog.accept()
  await expect.poll(() => pathOf(page)).toBe('/my-assessments')
})

test('two talks never mix, also with an answer under way', async ({ page, as, control }) => {
  const second = talk({ id: 's2', title: '腹痛接诊', patient_id: 'd201s2' })
  await plan(control, { sections: [talk(), second] })
  await as(LIN)
  await join(page)
  await button(page, /开始胸痛/).click()
  await button(page, '开始对话').click()
  // Four pieces 1.5 seconds apart keep the answer going for about 6 seconds, so the talk is ended
  // and diagnosed while it is still arriving.
  await control.reply({ text: '这句话属于第一位病人', pieces: 4, everyMs: 1500 })
  await page.getByLabel('对话内容').fill('哪里不舒服？')
  await button(page, '发送').click()
  await button(page, '结束对话').click()
  await page.getByPlaceholder('请输入疾病名称').fill('心肌梗死')
  await button(page, '提交诊断').click()
  await button(page, /开始腹痛/).click()
  await button(page, '开始对话').click()
  // Outlasts the first patient's answer, so its remaining pieces fall due while the second talk is
  // open.
  await page.waitForTimeout(6500)
  await page.getByLabel('对话内容').fill('您好')
  await button(page, '发送').click()
  await expect(page.getByRole('log').locator('.bg-card')).toHaveCount(2)
  await expect(page.getByText('这句话属于第一位病人')).toHaveCount(0)
  const { answers } = await saved(control)
  expect(answers.s1?.diagnosis).toEqual({ disease: '心肌梗死' })
  expect(JSON.stringify(answers.s2?.messages)).not.toContain('哪里不舒服')
})

test('a paper of all types saves each answer in its form', async ({ page, as, control }) => {
  await plan(control, { sections: [PAPER] })
  await as(LIN)
  await join(page)
  await openPaper(page)
  const next = () => button(page, '下一题').click()
  const option = (name: RegExp) => button(page, name).click()
  await option(/急性前壁/)
  await next()
  await option(/螺内酯/)
  await option(/β受体/)
  await next()
  await option(/错误/)
  await next()
  // The first blank is left out on purpose: it is saved as an empty string, which keeps 华法林 in
  // second place.
  await page.getByLabel('第2空').fill('华法林')
  await next()
  await option(/急性左心衰竭/)
  await option(/硝普钠/)
  await next()
  for (const text of ['简答', '论述', '看图', '分析']) {
    await page.getByLabel('您的答案').fill(text)
    if (text !== '分析') await next()
  }
  await button(page, '提交试卷').click()
  await expect(page.getByRole('heading', { name: '确认交卷' }).first()).toBeVisible()
  // Read once without polling, so the completed save must have arrived before the heading shows.
  // toEqual minds the order in lists: ca2 has E before A, so a sorted list would fail. A question
  // with parts has a key for each part, such as ca5:a.
  expect((await saved(control)).answers.s3).toEqual({
    type: 'exam',
    completed: true,
    answers: {
      ca1: 'B',
      ca2: ['E', 'A'],
      ca3: ['B'],
      ca4: ['', '华法林'],
      'ca5:a': 'B',
      'ca5:b': ['C'],
      ca6: '简答',
      ca7: '论述',
      ca8: '看图',
      ca9: '分析',
    },
  })
})

test('every answer survives a storm', async ({ page, as, control }) => {
  test.setTimeout(150_000)
  await plan(control, { sections: [talk(), NOTE, PAPER] })
  await as(LIN)
  page.on('dialog', (dialog) => void dialog.accept())
  await control.fault({ path: '/assessment/T/*', share: 0.2, status: 502 })
  await control.fault({ path: '/assessment/T/*', share: 0.3, delayMs: 3000 })
  await page.goto('/assessment/T/take')
  const start = button(page, /开始考核|开始胸痛/).first()
  await page.getByText('我已阅读并了解以上考核须知').click()
  // One locator covers two steps. A pass that presses 开始考核 only reaches the sections and fails on
  // 开始对话; the next pass then finds 开始胸痛 and gets there. A join that failed just takes another
  // pass.
  await expect(async () => {
    await start.click({ timeout: 4000 })
    await expect(button(page, '开始对话')).toBeVisible({ timeout: 6000 })
  }).toPass({ timeout: 60_000 })
  await button(page, '开始对话').click()
  await page.getByLabel('对话内容').fill('疼了多久？')
  await button(page, '发送').click()
  await expect(page.getByRole('log').getByText('疼了多久？')).toBeVisible()
  await button(page, '结束对话').click()
  await page.getByPlaceholder('请输入疾病名称').fill('急性心肌梗死')
  await button(page, '提交诊断').click()
  await button(page, /开始首程/).click({ timeout: 20_000 })
  await button(page, '开始书写病历').click({ timeout: 20_000 })
  await page.getByLabel('主诉').fill('胸痛2小时')
  await page.getByLabel('现病史').fill('压榨样疼痛')
  await button(page, /提交病历/).click()
  await button(page, /开始理论/).click({ timeout: 20_000 })
  await expect(async () => {
    const retry = button(page, '重新加载')
    if (await retry.isVisible()) await retry.click()
    await button(page, '开始答题').click({ timeout: 4000 })
  }).toPass({ timeout: 40_000 })
  await button(page, /急性前壁/).click()
  await button(page, '9').click()
  await button(page, '提交试卷').click()
  // An earlier submission may have gone through after its pass gave up waiting, so the button is
  // pressed only while success isn't shown.
  await expect(async () => {
    if (!(await page.getByText('交卷成功').isVisible()))
      await button(page, '确认交卷').click({ timeout: 3000 })
    await expect(page.getByText('交卷成功')).toBeVisible({ timeout: 6000 })
  }).toPass({ timeout: 60_000 })
  const { answers } = await saved(control)
  expect(answers).toMatchObject({
    s1: { completed: true, diagnosis: { disease: '急性心肌梗死' } },
    s2: { completed: true, chief_complaint: '胸痛2小时', present_illness: '压榨样疼痛' },
    s3: { completed: true, answers: { ca1: 'B' } },
  })
})

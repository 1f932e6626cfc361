/*
 * Walks through the steps that lead to a consultation: department, disease mode, disease, patient
 * and chat mode. The open helpers build on one another, each going some steps further and polling
 * the path before it returns, so a test can start at the step it is about. The tests then compare
 * what the pages show with the requests the server recorded. Failures and delays are set through
 * control.fault, which has to come before the step that sends the request, and control.heal ends
 * them.
 */
import type { Page } from '@playwright/test'
import { expect, LIN, pathOf, test } from './fixtures'

const next = (page: Page) => page.getByRole('button', { name: '下一步' }).click()
/**
 * A name matches as part of a button's label, so 2型糖尿病 finds a card that carries more text. The
 * search stays inside main, and the first match wins.
 */
const choice = (page: Page, name: string) => page.getByRole('main').getByRole('button', { name }).first()
const department = (page: Page, name: string) => choice(page, name).click()

/**
 * Without a scenario the way leads through 选择病种; with one, a dialog asks which, and its button is
 * matched by the given name.
 */
async function openDepartments(page: Page, scenario?: string) {
  await page.goto('/consultation')
  await page.getByText(scenario ? '选择场景' : '选择病种', { exact: true }).click()
  if (scenario) await page.getByRole('dialog').getByRole('button', { name: scenario }).click()
  await expect.poll(() => pathOf(page)).toBe('/department')
}

/** The step of the patient, for a disease that was chosen by name. */
async function openPatients(page: Page, disease = '2型糖尿病') {
  await openDepartments(page)
  await department(page, '内科')
  await next(page)
  await choice(page, '指定模式').click()
  await next(page)
  await choice(page, disease).click()
  await next(page)
  await expect.poll(() => pathOf(page)).toBe('/patient-type')
}

/** The last step, with a patient who was just generated. */
async function openStart(page: Page) {
  await openPatients(page)
  await next(page)
  // The click waits for the button to appear, and with it for the patient to be generated.
  await page.getByRole('button', { name: '开始对话' }).click()
  await expect.poll(() => pathOf(page)).toBe('/mode')
}

test('a difficulty sets the whole style, and a closed panel still sends it', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await openPatients(page)
  await page.getByRole('button', { name: '困难' }).click()
  const fields = page.getByRole('combobox')
  // Reads the fields in document order, so the expected list below depends on their order on the
  // page.
  const values = () => fields.evaluateAll((all) => all.map((field) => (field as HTMLSelectElement).value))
  expect(await values()).toEqual([
    'atypical',
    'progressive',
    'multiple',
    'reluctant',
    'anxious',
    'differential',
  ])
  // Overrides one of the six values that the difficulty set. The counter shows 1, and the request
  // below carries calm in place of anxious beside five untouched values.
  await page.getByLabel('情绪状态').selectOption({ label: '平静' })
  await expect(page.getByText('已自定义 1')).toBeVisible()
  await page.getByRole('button', { name: '高级病例风格' }).click()
  // The closed panel takes its fields out of the page, so what is sent cannot be read from them
  // and has to be kept elsewhere.
  await expect(fields).toHaveCount(0)
  await next(page)
  await expect(page.getByRole('heading', { name: '患者信息' })).toBeVisible()
  const [sent] = await control.requests('/consultation/patient/ai-random')
  expect(sent?.body).toMatchObject({
    symptom: '2型糖尿病',
    department: '内科',
    difficulty: 'hard',
    typicality: 'atypical',
    stage: 'progressive',
    comorbidity: 'multiple',
    comm_style: 'reluctant',
    emotion: 'calm',
    teaching_focus: 'differential',
  })
})

test('a hidden disease is named on no page up to the chat', async ({ page, as, control }) => {
  await as(LIN)
  const seen: string[] = []
  const look = async (path: string) => {
    await expect.poll(() => pathOf(page)).toBe(path)
    await expect(page.getByRole('main')).toBeVisible()
    // Keeps title, address and markup together, since the name could slip out through any of them,
    // even where it is not visible.
    seen.push(`${await page.title()} ${page.url()} ${await page.content()}`)
  }
  await openDepartments(page, '入院接诊')
  await department(page, '外科')
  await next(page)
  await choice(page, '盲盒模式').click()
  await look('/disease-mode')
  await next(page)
  await look('/patient-type')
  await page.getByRole('tab', { name: '标准病人' }).click()
  await choice(page, '难度').click()
  await look('/patient-type')
  await next(page)
  await look('/patient-info')
  await page.getByRole('button', { name: '开始对话' }).click()
  // The reader is told that the disease is secret, and 教学查房 is not on offer in this mode.
  await expect(page.getByText('盲盒模式下病种保密')).toBeVisible()
  await expect(page.getByRole('button', { name: '教学查房' })).toHaveCount(0)
  await look('/mode')
  await page.getByRole('button', { name: '确认开始' }).click()
  await expect(page.getByRole('log')).toBeVisible()
  await look('/text-chat')

  const [start] = await control.requests('/consultation/start')
  // The test learns the hidden name only from the start request. That is why the pages are
  // collected first and searched afterwards.
  const body = start?.body as { symptom: string }
  expect(body).toMatchObject({
    diseaseMode: 'blind',
    scenarioType: 'admission_intake',
    department: '外科',
  })
  // Without a name the search below would prove nothing: includes(undefined) looks for the word
  // "undefined".
  expect(body.symptom).toBeTruthy()
  // Compares one false per visited page, so a failure shows by its position which page gave the
  // name away.
  expect(seen.map((text) => text.includes(body.symptom))).toEqual(seen.map(() => false))
})

test('a star tapped while the favourites cannot be loaded costs none of them', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  const path = '/user/favorite-departments/u1001'
  // The same path serves loading and saving; only the bodies of PUT requests count as saved.
  const saved = async () =>
    (await control.requests(path)).flatMap(({ method, body }) => (method === 'PUT' ? [body] : []))
  // Only loading fails. A save would get through, and the test would see it.
  await control.fault({ path, method: 'GET', status: 500 })
  await openDepartments(page)
  const { departments } = await control.as(LIN).get<{ departments: unknown[] }>('/disease/departments')
  const stars = page.getByRole('button', { name: '收藏科室' })
  const starred = page.getByRole('button', { name: '取消收藏' })
  await expect(stars).toHaveCount(departments.length)
  await stars.nth(1).click()
  await expect(page.getByText('收藏没有加载出来')).toBeVisible()
  await expect(starred).toHaveCount(0)
  // A save carries the whole list, as the one below shows. Sent now, it would replace the stored
  // favourites with the single tapped one.
  expect(await saved()).toEqual([])

  await control.heal()
  await stars.nth(1).click()
  // One tap leads to four stars: the three stored favourites are loaded first and 外科 is added
  // behind them.
  await expect(starred).toHaveCount(4)
  await expect.poll(saved).toEqual([{ departments: ['内科', '心内科', '急诊科', '外科'] }])
  // Tapping a star does not choose the department, so there is nothing to go on with yet.
  await expect(page.getByRole('button', { name: '下一步' })).toBeDisabled()
})

test('a start that answers after the page was left counts and is kept, but calls nobody back', async ({
  page,
  as,
  control,
}) => {
  await as('guest')
  await openStart(page)
  // Holds the answer back for 1.5 seconds, enough to go back while the start is still under way.
  await control.fault({ path: '/consultation/start', delayMs: 1500, times: 1 })
  await page.getByRole('button', { name: '确认开始' }).click()
  await expect(page.getByText('正在创建「门诊接诊」')).toBeVisible()
  await page.goBack()
  const counted = () => page.evaluate(() => localStorage.getItem('guestConsultationCount'))
  // The count reaches 1 although the page that asked is gone. The wait after it leaves time for a
  // wrong jump to the chat, which the path would reveal.
  await expect.poll(counted).toBe('1')
  await page.waitForTimeout(800)
  expect(pathOf(page)).toBe('/patient-info')
  const tabs = page.getByRole('navigation', { name: '主导航' })
  // Moves by the tabs, without reloading, to the page that lists the conversation as in progress.
  for (const name of ['首页', '训练']) await tabs.getByRole('button', { name }).click()
  await expect(page.getByText('进行中的对话').first()).toBeVisible()
})

test('a list that fails to load says so and comes on request', async ({ page, as, control }) => {
  await as(LIN)
  // Expects a fault to be in force already. It lifts the fault, asks again and checks the last
  // recorded request, as the failed ones stay in the list before it.
  const again = async (path: string) => {
    await expect(page.getByRole('alert')).toContainText('没能加载出来')
    await control.heal()
    await page.getByRole('button', { name: '重新加载' }).click()
    await expect(page.getByRole('alert')).toHaveCount(0)
    await expect.poll(async () => (await control.requests(path)).at(-1)?.status).toBe(200)
  }
  await control.fault({ path: '/disease/departments', status: 500 })
  await openDepartments(page)
  await again('/disease/departments')

  // An answer with status 200 but success false has to count as a failure too.
  await control.fault({ path: '/disease/diseases', status: 200, body: { success: false } })
  await department(page, '内科')
  await next(page)
  const told = page.waitForEvent('dialog')
  await choice(page, '盲盒模式').click()
  // Not awaited, because the dialog that the click leads to holds it up until accepted. In blind
  // mode the failure is told by this dialog; in the named mode the next step opens and shows the
  // alert with its reload button.
  void next(page)
  const dialog = await told
  expect(dialog.message()).toBe('加载病种失败，请重试')
  await dialog.accept()
  await choice(page, '指定模式').click()
  await next(page)
  await again('/disease/diseases')

  await control.fault({ path: '/consultation/patient/expert/list', status: 500 })
  await choice(page, '2型糖尿病').click()
  await next(page)
  await page.getByRole('tab', { name: '标准病人' }).click()
  await again('/consultation/patient/expert/list')
  await expect(choice(page, '难度')).toBeVisible()
})

test('a guest tries two departments, three diseases and text, three times', async ({ page, as, control }) => {
  await as('guest')
  // Runs on every full load and would set the count back to 2. After the one goto in
  // openDepartments the test therefore moves only within the app.
  await page.addInitScript(() => localStorage.setItem('guestConsultationCount', '2'))
  await openDepartments(page)
  await expect(page.getByRole('button', { name: '收藏科室' })).toHaveCount(2)
  await department(page, '内科')
  await next(page)
  await choice(page, '指定模式').click()
  await next(page)
  await expect(page.getByText('3 个可用')).toBeVisible()
  await expect(page.getByRole('searchbox')).toHaveCount(0)
  await choice(page, '2型糖尿病').click()
  await next(page)
  await page.getByRole('tab', { name: '标准病人' }).click()
  await expect(page.getByRole('dialog')).toContainText('注册解锁标准病人')
  await page.getByRole('button', { name: '继续体验' }).click()
  await next(page)
  await page.getByRole('button', { name: '开始对话' }).click()
  await page.getByRole('tab', { name: '语音对话' }).click()
  await expect(page.getByRole('dialog')).toContainText('注册解锁语音对话')
  await page.getByRole('button', { name: '继续体验' }).click()
  await page.getByRole('button', { name: '确认开始' }).click()
  await expect(page.getByRole('log')).toBeVisible()
  // Goes back through the router, since a reload would undo the third try. With the count at 3 the
  // next start is turned down.
  await page.evaluate(() => window.appRouter.push('/mode'))
  await page.getByRole('button', { name: '确认开始' }).click()
  await expect(page.getByRole('dialog')).toContainText('体验次数已用完')
  const starts = await control.requests('/consultation/start')
  // One start in all, by text: neither the locked voice tab nor the try beyond the limit reached
  // the server.
  expect(starts.map(({ body }) => (body as { mode: string }).mode)).toEqual(['text'])
})

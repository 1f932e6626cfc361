/*
 * Holds text consultations in the browser and compares what the page shows with the requests the
 * server received. Talks are seeded, started over the API or set up through the wizard; the
 * helpers then type lines and order examinations while the control shapes replies and faults.
 * Moving with window.appRouter keeps the running app and whatever it still has under way, whereas
 * goto and reload start it anew, and the tests on leftovers and drafts depend on that difference.
 */
import type { Page } from '@playwright/test'
import { newConsultation } from '../backend/seed/consultations'
import { expect, LIN, LIN_ID, pathOf, test, type Control } from './fixtures'

const DISEASE = '社区获得性肺炎'

/** A consultation as the wizard would have started it. */
async function started(control: Control, choices: object = {}) {
  // The choices are spread last and replace the defaults, as when a test asks for another symptom
  // or adds a guided opening.
  const { consultationId } = await control.as(LIN).post<{ consultationId: string }>('/consultation/start', {
    doctorId: LIN_ID,
    department: '内科',
    symptom: DISEASE,
    mode: 'text',
    diseaseMode: 'specified',
    ...choices,
  })
  return consultationId
}

const log = (page: Page) => page.getByRole('log')
const field = (page: Page) => page.getByLabel('对话内容')
const growing = (page: Page) => page.getByText('正在回复…')
const sheet = (page: Page) => page.getByRole('dialog')
const button = (page: Page, name: string) => page.getByRole('button', { name })
/**
 * Matches the whole name with an optional 已开 after it, so 胸部 doesn't also find 胸部X线, and an item
 * is still found once it has been ordered. The name goes into the pattern as it is, so it must
 * hold no characters special to regular expressions.
 */
const item = (page: Page, name: string) =>
  sheet(page).getByRole('button', { name: new RegExp(`^${name}(\\s*已开)?$`) })

async function open(page: Page, id: string) {
  await page.goto(`/text-chat/${id}`)
  await expect(log(page)).toBeVisible()
}

async function say(page: Page, line: string) {
  await field(page).fill(line)
  await field(page).press('Enter')
}

/**
 * Waits for the sheet to close, so it suits only orders that go through. A repeated order that is
 * declined leaves the sheet open and has to be clicked step by step.
 */
async function order(page: Page, action: string, ...names: string[]) {
  await button(page, action).click()
  for (const name of names) await item(page, name).click()
  await button(page, '提交开单').click()
  await expect(sheet(page)).toBeHidden()
}

const heard = async (control: Control) =>
  (await control.requests('/consultation/reply/stream')).map(
    ({ body }) => (body as { message: string }).message,
  )

test.beforeEach(async ({ as, control }) => {
  await as(LIN)
  // its announcement would lie over the page
  await control.world({ assessments: [] })
})

test('an answer grows on the page and stays in place', async ({ page, control }) => {
  await open(page, 'c125')
  await control.reply({ text: '昨晚**十点多**开始疼，疼得睡不着。', pieces: 9, everyMs: 120 })
  await say(page, '什么时候开始疼的？')
  await expect(field(page)).toHaveValue('')
  const seen = new Set<string | null>()
  // isVisible doesn't wait, so the loop reads the log again and again while the answer comes in.
  // Nine pieces 120 ms apart take about a second; more than three different texts show that it
  // grew in steps.
  while (await growing(page).isVisible()) seen.add(await log(page).textContent())
  expect(seen.size).toBeGreaterThan(3)
  await expect(log(page).getByText('昨晚十点多开始疼，疼得睡不着。')).toBeVisible()
  await expect(log(page).locator('strong', { hasText: '十点多' })).toBeVisible()
})

test('the answer comes whole when it cannot stream', async ({ page, control }) => {
  await open(page, 'c125')
  // Counts the elements that hold nothing but a time such as 09:41. The question and its answer
  // add one each, hence before + 2, whatever the answer says.
  const lines = log(page).getByText(/^\s*\d\d:\d\d\s*$/)
  const before = await lines.count()
  await control.fault({ path: '/consultation/reply/stream', status: 500, times: 1 })
  await say(page, '有没有发烧？')
  await expect(lines).toHaveCount(before + 2)
  expect(await control.requests('/consultation/reply')).toHaveLength(1)
})

test('an answer that breaks off is fetched without asking twice', async ({ page, control }) => {
  await open(page, 'c125')
  await control.reply({ text: '没有发烧，就是肚子疼得厉害。', pieces: 7, everyMs: 20 })
  await control.fault({ path: '/consultation/reply/stream', times: 1, cutAfter: 3 })
  await say(page, '有没有发烧？')
  await expect(page.getByText('回复中断了')).toBeVisible()
  await expect(page.getByText('网络异常，请重试')).toBeVisible()
  // The log must change after fetching again, while heard() still lists the question once: the
  // rest of the answer has to come without a second request to the stream.
  const half = await log(page).textContent()
  await button(page, '重新获取').click()
  await expect(page.getByText('回复中断了')).toBeHidden()
  expect(await log(page).textContent()).not.toBe(half)
  expect(await heard(control)).toEqual(['有没有发烧？'])
})

test('what was typed outlives refusals and reloads', async ({ page, control }) => {
  await open(page, 'c125')
  // The star covers the stream and the plain reply alike, so falling back from one to the other
  // doesn't help and the line stays unanswered.
  await control.fault({ path: '/consultation/reply*', status: 500 })
  await say(page, '吐过没有？')
  await expect(button(page, '重新发送')).toBeVisible()
  await field(page).fill('大便')
  await page.reload()
  // The refused line and the later draft come back as one text, joined by a space, so neither is
  // lost or overwrites the other.
  await expect(field(page)).toHaveValue('吐过没有？ 大便')
  await control.heal()
  await field(page).press('Enter')
  await expect(growing(page)).toBeVisible()
  await expect(growing(page)).toBeHidden()
  await page.reload()
  await expect(log(page).getByText('吐过没有？ 大便')).toBeVisible()
  await expect(field(page)).toHaveValue('')
})

test('a line that got no answer goes before the next one', async ({ page, control }) => {
  await open(page, 'c125')
  await control.fault({ path: '/consultation/reply*', status: 500 })
  await say(page, '疼了多久了？')
  await expect(button(page, '重新发送')).toBeVisible()
  await say(page, '发烧吗？')
  await expect(growing(page)).toBeHidden()
  await expect(field(page)).toHaveValue('发烧吗？')
  await control.heal()
  // Requests that failed are in the list too, so only those after this point count. One press of
  // Enter must send the unanswered line first and then the one in the field.
  const before = (await heard(control)).length
  await field(page).press('Enter')
  await expect(field(page)).toHaveValue('')
  await expect(growing(page)).toBeHidden()
  expect((await heard(control)).slice(before)).toEqual(['疼了多久了？', '发烧吗？'])
  await expect(page.getByText('没有收到回复')).toBeHidden()
})

test('a talk that has ended in another tab gives way to its record', async ({ page, control }) => {
  await open(page, 'c125')
  await control.as(LIN).post('/consultation/end', { consultationId: 'c125' })
  await say(page, '现在还疼吗？')
  await expect(page.getByText('对话已经结束')).toBeVisible()
  await expect.poll(() => pathOf(page)).toBe('/consultation-detail/c125')
})

test('an examination whose answer got lost is shown and not repeated', async ({ page, control }) => {
  await open(page, 'c125')
  // route.fetch lets the server carry out the order, and abort then hides its reply from the page.
  // The page sees a failure and has to find the result in another way, since a second order would
  // show in the count below.
  await page.route('**/api/consultation/exam', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await order(page, '开检验', 'C反应蛋白')
  await expect(log(page).getByRole('row', { name: 'C反应蛋白' })).toHaveCount(1)
  expect(await control.requests('/consultation/exam')).toHaveLength(1)
})

test('a conversation left in mid-answer leaves nothing in the next one', async ({ page, control }) => {
  await open(page, 'c125')
  await control.reply({ text: '这句话来晚了。', pieces: 7, everyMs: 150 })
  await say(page, '还有别的不舒服吗？')
  await expect(log(page).getByText('这句')).toBeVisible()
  page.once('dialog', (dialog) => dialog.accept())
  await button(page, '返回').click()
  await expect.poll(() => pathOf(page)).toBe('/consultation')
  const next = await started(control, { symptom: '2型糖尿病' })
  // Moves within the running app. A goto would load it anew and end the old answer by itself,
  // which would prove nothing about leftovers.
  await page.evaluate((id) => window.appRouter.push(`/text-chat/${id}?resume=true`), next)
  await expect(log(page)).toBeVisible()
  const opening = await log(page).textContent()
  // Seven pieces 150 ms apart take about a second, so the old answer would be over by the end of
  // this wait.
  await page.waitForTimeout(1200)
  expect(await log(page).textContent()).toBe(opening)
  await expect(page.getByText('这句话')).toHaveCount(0)
})

test('a reader is not pulled away from what he reads', async ({ page, control }) => {
  await open(page, 'c125')
  await control.reply({ text: '疼。\n\n'.repeat(40), pieces: 40, everyMs: 40 })
  await say(page, '请您从头说说')
  // Pixels between the visible part and the end of the scrolling box, which is the log's parent. A
  // missing box gives NaN, and NaN is not less than 3, so the check fails instead of passing by
  // accident.
  const distance = () =>
    log(page).evaluate(({ parentElement: box }) =>
      box ? Math.round(box.scrollHeight - box.clientHeight - box.scrollTop) : NaN,
    )
  await expect(log(page).getByText('疼。').nth(12)).toBeVisible()
  expect(await distance()).toBeLessThan(3)
  // Scrolls up in the middle of the answer and keeps the position; the paragraphs still to come
  // must leave it exactly there.
  const top = await log(page).evaluate(({ parentElement: box }) => {
    box?.scrollBy(0, -200)
    return box?.scrollTop
  })
  await expect(growing(page)).toBeHidden()
  expect(await log(page).evaluate(({ parentElement: box }) => box?.scrollTop)).toBe(top)
  await button(page, '回到最新消息').click()
  expect(await distance()).toBeLessThan(3)
})

test('the chest takes all its examinations and gives exactly those back', async ({ page }) => {
  await open(page, 'c125')
  await button(page, '查体').click()
  const chosen = sheet(page).locator('section [aria-pressed=true]')
  await item(page, '体温').click()
  // One click on the figure picks several examinations along with 胸部. 体温 was picked before on its
  // own, so it has to remain when 胸部 is taken back.
  await sheet(page).locator('svg rect[height="40"]').first().click()
  await expect(item(page, '胸部')).toHaveAttribute('aria-pressed', 'true')
  expect(await chosen.count()).toBeGreaterThan(3)
  await expect(sheet(page).getByText(`已选 ${await chosen.count()} 项`)).toBeVisible()
  await item(page, '胸部').click()
  await expect(chosen).toHaveText(['体温'])
})

test('an order is marked in its own sheet and asked about before it is repeated', async ({
  page,
  control,
}) => {
  await open(page, 'c125')
  await order(page, '开检验', 'C反应蛋白')
  await button(page, '开检验').click()
  await expect(item(page, 'C反应蛋白')).toContainText('已开')
  await item(page, 'C反应蛋白').click()
  await item(page, '降钙素原').click()
  // Registered before the click, because the dialog opens during it. Declining must keep both
  // picks and send nothing, so the count stays at the one request of the first order.
  page.once('dialog', (dialog) => {
    expect(dialog.message()).toBe('以下项目本次已开具过，确定要重复开单吗？\nC反应蛋白')
    void dialog.dismiss()
  })
  await button(page, '提交开单').click()
  await expect(sheet(page).getByText('已选 2 项')).toBeVisible()
  expect(await control.requests('/consultation/exam')).toHaveLength(1)
  await sheet(page).getByRole('button', { name: '关闭' }).click()
  await button(page, '查体').click()
  await expect(item(page, '体温')).toBeVisible()
  await expect(sheet(page).getByText('已开', { exact: true })).toHaveCount(0)
})

test('a late catalogue never comes into another sheet', async ({ page, control }) => {
  await open(page, 'c125')
  // Only the first catalogue is held up, for 900 ms. Its sheet is closed by then and another is
  // open, and the wait of 1000 ms below lets the late reply arrive there.
  await control.fault({ path: '/consultation/exam-catalog', times: 1, delayMs: 900 })
  await button(page, '查体').click()
  await expect(sheet(page).getByText('加载项目中…')).toBeVisible()
  await sheet(page).getByRole('button', { name: '关闭' }).click()
  await button(page, '开检验').click()
  await expect(item(page, '血常规')).toBeVisible()
  await page.waitForTimeout(1000)
  await expect(item(page, '体温')).toHaveCount(0)
  await sheet(page).getByRole('button', { name: '关闭' }).click()
  await button(page, '查体').click()
  await expect(item(page, '体温')).toBeVisible()
})

test('a report tells what is wrong and shows each picture once', async ({ page, control }) => {
  const picture = '/icon.svg'
  // The blood smear names the same picture three times, once with spaces around it and once in
  // image_url, yet only one button may appear. It has no value, which shows as a dash.
  const items = [
    { name: '肌钙蛋白I', value: '2.31', unit: 'ng/mL', ref_range: '0～0.04', abnormal: 'high' },
    { name: '血钾', value: '4.1', unit: 'mmol/L', ref_range: '3.5～5.3', abnormal: 'normal' },
    { name: '血涂片', images: [picture, ` ${picture} `], image_url: picture },
  ]
  const message = { sender: 'system', kind: 'lab', content: '', payload: { type: 'lab', items } }
  await control.fault({ path: '/consultation/exam', status: 200, body: { success: true, message } })
  await open(page, 'c125')
  await order(page, '开检验', '肌钙蛋白')
  const row = log(page).getByRole('row', { name: '肌钙蛋白I' })
  const value = row.getByText('2.31 ng/mL ↑')
  // The high value is compared with the colour of the 异常 label instead of a fixed one, so a change
  // of theme doesn't break the test.
  await expect(value).toHaveCSS('color', await log(page).getByText('异常', { exact: true }).evaluate(colorOf))
  await expect(row).toContainText('0～0.04')
  expect(await log(page).getByText('4.1 mmol/L').evaluate(colorOf)).not.toBe(await value.evaluate(colorOf))
  await expect(log(page).getByRole('row', { name: '血涂片 —' })).toBeVisible()
  await expect(log(page).getByRole('img')).toHaveCount(0)
  await expect(button(page, '查看血涂片图片')).toHaveCount(1)
})

/**
 * Runs inside the browser when handed to evaluate, so it can use nothing from this module.
 */
const colorOf = (element: Element) => getComputedStyle(element).color

test('a hidden disease stays hidden until it has been named', async ({ page, control }) => {
  // Looks at the text after every change of the document and leaves a lasting mark, so a name that
  // shows for a moment between two checks is caught as well. The script starts before there is a
  // body, hence the ?. on it. A reload would lose the mark.
  await page.addInitScript((name) => {
    const look = () => {
      if (document.body?.textContent?.includes(name)) document.documentElement.dataset.told = ''
    }
    new MutationObserver(look).observe(document, { childList: true, subtree: true, characterData: true })
  }, DISEASE)
  const told = page.locator('html[data-told]')
  const diseases = [{ id: 'd101', name: DISEASE, department: '内科' }]
  await control.fault({ path: '/disease/diseases', status: 200, body: { success: true, diseases } })
  await page.goto('/department')
  await button(page, '内科').first().click()
  await button(page, '下一步').click()
  await expect.poll(() => pathOf(page)).toBe('/disease-mode')
  await button(page, '盲盒模式').click()
  await button(page, '下一步').click()
  await expect.poll(() => pathOf(page)).toBe('/patient-type')
  await button(page, '下一步').click()
  await button(page, '开始对话').click()
  await button(page, '确认开始').click()
  await expect(log(page)).toBeVisible()
  await say(page, '您好，哪里不舒服？')
  await expect(growing(page)).toBeHidden()
  await order(page, '开检查', '胸部X线', '胸部CT')
  await expect(log(page).getByText('印象：').first()).toBeVisible()
  page.once('dialog', (dialog) => dialog.accept())
  await button(page, '结束对话').click()
  await sheet(page).getByLabel('诊断').fill(' 肺炎 ')
  await expect(told).toHaveCount(0)
  await control.fault({ path: '/consultation/end', delayMs: 300 })
  const submit = button(page, '提交诊断')
  // Both clicks happen in one go inside the page, before it can react to a reply, and the delay of
  // 300 ms keeps the first request open. Only one request to end the talk may come of it.
  await submit.evaluate((element: HTMLElement) => [1, 2].forEach(() => element.click()))
  await expect(page.getByText('诊断正确！')).toBeVisible()
  await expect(told).toHaveCount(1)
  const [end, ...more] = await control.requests('/consultation/end')
  expect(end?.body).toMatchObject({ user_diagnosis: '肺炎' })
  expect(more).toEqual([])
  expect(await control.requests('/consultation/coach')).toEqual([])
  await page.keyboard.press('Escape')
  await expect.poll(() => pathOf(page)).toBe('/consultation')
  await page.goBack()
  await expect.poll(() => pathOf(page)).toBe('/mode')
})

test('the back key asks before it leaves, and leads to the records', async ({ page }) => {
  await page.goto('/consultation-detail/c125')
  await button(page, '继续对话').click()
  await expect(log(page)).toBeVisible()
  // The listener is set first and the evaluate isn't awaited, because the question can hold up the
  // page until it is answered. The answer is the name of the dialog's method to call.
  const goBack = async (answer: 'accept' | 'dismiss') => {
    const asked = page.waitForEvent('dialog')
    void page.evaluate(() => history.back())
    await (await asked)[answer]()
  }
  await goBack('dismiss')
  await expect.poll(() => pathOf(page)).toBe('/text-chat/c125')
  await say(page, '现在还疼吗？')
  await expect(log(page).getByText('现在还疼吗？')).toBeVisible()
  await goBack('accept')
  await expect.poll(() => pathOf(page)).toBe('/consultation')
})

test('a new version waits until the conversation is left', async ({ page, baseURL }) => {
  // The route reads this variable at each request, so setting it later makes a new version appear
  // to a running app.
  let served = ''
  await page.route('**/version.json?*', (route) => route.fulfill({ json: { v: served } }))
  // the app looks for new versions only on hosts that aren't local
  await page.goto(`${baseURL!.replace('localhost', 'app.localhost')}/text-chat/c125`)
  await expect(log(page)).toBeVisible()
  served = '9.9.9'
  const comeBack = async () => {
    const looked = page.waitForResponse('**/version.json?*')
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await looked
  }
  await comeBack()
  // Gives a wrong reload time to happen. An empty query means that the app has not moved to the
  // new version during the talk.
  await page.waitForTimeout(500)
  expect(new URL(page.url()).search).toBe('')
  page.once('dialog', (dialog) => dialog.accept())
  await button(page, '返回').click()
  await expect.poll(() => pathOf(page)).toBe('/consultation')
  await comeBack()
  await page.waitForURL('**/consultation?*_v=9.9.9')
})

test('a named disease ends at once, after a failure at the second try', async ({ page, control }) => {
  await open(page, 'c125')
  page.on('dialog', (dialog) => void dialog.accept())
  // Only the first try fails, so the same button must still work afterwards. No diagnosis is asked
  // for, because this disease was known from the start.
  await control.fault({ path: '/consultation/end', status: 500, times: 1 })
  await button(page, '结束对话').click()
  await expect(page.getByText('结束对话失败，请稍后重试')).toBeVisible()
  await button(page, '结束对话').click()
  await expect(page.getByText('对话已结束')).toBeVisible()
  await expect.poll(() => pathOf(page)).toBe('/consultation')
  await page.evaluate(() => window.appRouter.push('/text-chat/c125'))
  await expect.poll(() => pathOf(page)).toBe('/consultation-detail/c125')
})

const guidedTalk = (control: Control, rounds = 4) =>
  started(control, { patientInfo: { guided_config: { enabled: true, rounds } } })
/**
 * Counts the rounds a test has asked for itself along with those of the page. Two from the API and
 * two played on the page make the 4 expected below.
 */
const roundsAsked = async (control: Control) =>
  (await control.requests('/consultation/guided/next-round')).length

test('a guided opening plays the rounds that are left and hands over', async ({ page, control }) => {
  const id = await guidedTalk(control)
  for (const _ of [1, 2])
    await control.as(LIN).post('/consultation/guided/next-round', { consultationId: id })
  await open(page, id)
  await expect(page.getByText('第 3/4 轮')).toBeVisible()
  await expect(field(page)).toBeDisabled()
  await expect(page.getByText('第 4/4 轮')).toBeVisible()
  await expect(page.getByText('引导结束，接下来由你继续')).toBeVisible()
  await expect(field(page)).toBeFocused()
  await expect(log(page).getByText('🧭 AI 引导')).toHaveCount(4)
  expect(await roundsAsked(control)).toBe(4)
})

test('who takes over between two rounds asks on at once', async ({ page, control }) => {
  const id = await guidedTalk(control)
  await open(page, id)
  await expect(page.getByText('第 2/4 轮')).toBeVisible()
  await button(page, '我来接管').click()
  await expect(field(page)).toBeFocused()
  await expect(page.getByText('AI 引导中')).toHaveCount(0)
  // Taken after the handover, so any further round would raise it, be it during the next question
  // or after coming back to the talk.
  const asked = await roundsAsked(control)
  await say(page, '现在还发热吗？')
  await expect(growing(page)).toBeHidden()
  expect(await roundsAsked(control)).toBe(asked)
  page.once('dialog', (dialog) => dialog.accept())
  await button(page, '返回').click()
  await expect.poll(() => pathOf(page)).toBe('/consultation')
  await page.evaluate((to) => window.appRouter.push(to), `/text-chat/${id}?resume=true`)
  await expect(field(page)).toBeEnabled()
  expect(await roundsAsked(control)).toBe(asked)
})

test('who takes over in mid-round sees that round to its end', async ({ page, control }) => {
  await open(page, await guidedTalk(control))
  await button(page, '我来接管').click()
  await expect(field(page)).toBeFocused()
  // The round under way at the handover is still shown in full, but no second one is asked for.
  await expect(log(page).getByText('🧭 AI 引导')).toHaveCount(1)
  expect(await roundsAsked(control)).toBe(1)
})

test('a long talk opens at its end and grows above without moving what is read', async ({
  page,
  control,
}) => {
  const chat_history = Array.from({ length: 300 }, (_, index) => ({
    sender: index % 2 ? ('patient' as const) : ('doctor' as const),
    content: `第 ${index} 句`,
    timestamp: new Date().toISOString(),
  }))
  await control.world({ consultations: [newConsultation({ id: 'long', chat_history })] })
  await page.goto('/consultation')
  // Starts watching before the talk is opened and is awaited only later, so it sees the first
  // frames. The promise survives because the router changes the view without loading a new
  // document.
  const moved = page.evaluate(
    () =>
      new Promise<number>((done) => {
        let read: HTMLElement | undefined
        let stood = 0
        requestAnimationFrame(function look() {
          const lines = [...document.querySelectorAll<HTMLElement>('[role=log] > div')]
          const scroller = lines[0]?.parentElement?.parentElement
          // Waits until the view has gone down to the end of the talk; more than 150 pixels leave
          // room to scroll 120 up as a reader would.
          if (scroller && scroller.scrollTop > 150 && !read) {
            // a finger's scrolling is heard before the frame is laid out
            scroller.scrollTop -= 120
            scroller.dispatchEvent(new Event('scroll'))
            // Counted from the end, since lines added above shift every index from the top. The
            // distance to the upper edge of the view is what must not change.
            read = lines.at(-5)!
            stood = read.offsetTop - scroller.scrollTop
          }
          if (!read || lines.length < 300) return requestAnimationFrame(look)
          // Measured one frame after all 300 lines are there. If 5000 pixels are added above,
          // offsetTop grows by 5000 and scrollTop has to grow by the same for the difference to
          // stay near 0.
          requestAnimationFrame(() => done(Math.abs(read!.offsetTop - scroller!.scrollTop - stood)))
        })
      }),
  )
  await page.evaluate(() => void window.appRouter.push('/text-chat/long'))
  expect(await moved).toBeLessThan(2)
  await expect(log(page)).toContainText('第 0 句')
  await button(page, '回到最新消息').click()
  await expect(page.getByText('第 299 句')).toBeInViewport()
})

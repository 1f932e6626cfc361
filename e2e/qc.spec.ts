/*
 * Plays a user marking faults in a medical record by touch: a long press selects text, a tap takes
 * the whole paragraph, and a rule chosen in the dialog makes the mark. Long presses and drags are
 * raw touch events at screen positions computed from the text, so a position holds only until the
 * page scrolls. Later tests cover what becomes of marks on leaving, reloading, a failed save and
 * the end of the time limit. Some replies are altered on their way from the backend, which has to
 * be arranged before the record opens.
 */
import type { Locator, Page } from '@playwright/test'
import { expect, LIN, STUDENT, test } from './fixtures'

const SESSIONS = '/exams/medical-qc/sessions'
const SAMPLE = '患者3天前出现发热，体温最高39℃。咳嗽、咳痰。'

interface Marked {
  rule_code: string
  anchor: { level: string; quote: string; span: { start: number; end: number } | null }
}

// its announcement would lie over the page
test.beforeEach(({ control }) => control.world({ assessments: [] }))

/** One finger on the real road: the browser itself makes pointer events, scrolling and clicks of it. */
async function finger(page: Page) {
  const devtools = await page.context().newCDPSession(page)
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', x = 0, y = 0) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints: type === 'touchEnd' ? [] : [{ x, y }] })
  return {
    down: (at: Point) => send('touchStart', at.x, at.y),
    move: (at: Point) => send('touchMove', at.x, at.y),
    up: () => send('touchEnd'),
    // Returns with the finger still down, once the highlight shows that the press was long enough.
    // The caller then moves or lifts it.
    async hold(at: Point) {
      await send('touchStart', at.x, at.y)
      await page.locator('.bg-brand-200').first().waitFor()
    },
  }
}
interface Point {
  x: number
  y: number
}

/** The middle of a character on the screen; the words before it tell which one is meant. */
const placeOf = (paragraph: Locator, words: string) =>
  paragraph.evaluate((element, wanted) => {
    // Index of the last character of the words: 患者3天 at the start of the text gives 0 + 4 - 1 = 3,
    // the character 天.
    const at = (element.textContent ?? '').indexOf(wanted) + wanted.length - 1
    const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
    let before = 0
    // The paragraph may be split over several text nodes, and a range needs an offset within one.
    // With nodes of 5 and 10 characters, index 7 is offset 2 of the second.
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
      const { length } = node as Text
      if (at < before + length) {
        const range = document.createRange()
        range.setStart(node, at - before)
        range.setEnd(node, at - before + 1)
        const { x, y, width, height } = range.getBoundingClientRect()
        return { x: x + width / 2, y: y + height / 2 }
      }
      before += length
    }
    throw new Error(`no ${wanted}`)
  }, words)

const paragraph = (page: Page, words: string) => page.locator('article p').filter({ hasText: words })

async function openRecord(page: Page, title: RegExp) {
  await page.goto('/exams/medical-qc')
  await page.getByRole('button', { name: title }).tap()
  await expect(page.getByRole('button', { name: /提交质控/ })).toBeVisible()
}

async function choose(page: Page, rule: string) {
  const editor = page.getByRole('dialog', { name: '这里有什么问题？' })
  await editor.getByRole('button', { name: rule }).tap()
  await editor.getByRole('button', { name: '确认标注' }).tap()
  // Without this wait the dialog could still cover the text when the next press comes.
  await expect(editor).toHaveCount(0)
}

test('a long press selects the sentence under the finger, and each mark keeps its exact place', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await page.route(`**/api${SESSIONS}?*`, async (route) => {
    const reply = await route.fetch()
    const body = (await reply.json()) as { record: { documents: { blocks: { text: string }[] }[] } }
    // Only the second block's text changes, so the quotes and positions expected below are known
    // in full.
    body.record.documents[0]!.blocks[1]!.text = SAMPLE
    await route.fulfill({ response: reply, json: body })
  })
  await openRecord(page, /腰痛来诊/)
  const touch = await finger(page)
  const sample = paragraph(page, SAMPLE)
  const select = page.getByRole('button', { name: '标注选中文字' })
  const quote = page.getByRole('dialog').getByText('“')

  await touch.hold(await placeOf(sample, '患者3天'))
  await touch.up()
  await select.tap()
  await expect(quote).toHaveText('“患者3天前出现发热”')
  await choose(page, '主诉与现病史不符')

  // 体 comes right after the comma at index 9, so the press must take the part it begins,
  // characters 10 to 17 with the full stop, and not the part before.
  await touch.hold(await placeOf(sample, '体'))
  await touch.up()
  await select.tap()
  await expect(quote).toHaveText('“体温最高39℃。”')
  await choose(page, '现病史缺项')

  const drafts = async () => (await control.requests()).filter(({ method }) => method === 'PUT')
  // Reads the latest save, which has to hold both marks. It may lag behind the dialog, so the
  // count is polled.
  const marks = async () =>
    ((await drafts()).at(-1)?.body as { annotations: Marked[] } | undefined)?.annotations
  await expect.poll(async () => (await marks())?.length).toBe(2)
  for (const { anchor } of (await marks())!) {
    const { start, end } = anchor.span!
    expect(SAMPLE.slice(start, end).trim()).toBe(anchor.quote)
  }
})

test('a selection grows while the finger rests at the edge, and by its handles', async ({ page, as }) => {
  await as(LIN)
  await openRecord(page, /腰痛来诊/)
  const touch = await finger(page)
  const text = paragraph(page, '泌尿外科周启衡主治医师会诊')
  const body = page.locator('.overflow-y-auto').filter({ has: text })
  const top = () => body.evaluate((element) => element.scrollTop)
  const selected = async () => (await text.locator('.bg-brand-200').allTextContents()).join('')
  const room = (await body.boundingBox())!
  const edge = { x: room.x + room.width - 40, y: room.y + room.height - 20 }

  // only the paragraph's first lines are in view
  const start = (await text.boundingBox())!.y
  // Brings the paragraph's top to 30 px above the edge point. With the top at 900 and the edge at
  // 700 it scrolls by 230, which leaves the top at 670.
  await body.evaluate((element, by) => element.scrollBy(0, by), start - edge.y + 30)
  const began = await top()
  await touch.hold(await placeOf(text, '11:30泌尿'))
  expect(await selected()).toBe('11:30泌尿外科周启衡主治医师会诊：结石约6 mm')
  // A single move, after which the finger rests. Text further down can join the selection only if
  // the page goes on scrolling by itself.
  await touch.move(edge)
  await expect.poll(selected).toContain('可先行药物排石。')
  await expect.poll(selected).toContain('口服；每日饮水')
  await touch.up()
  const rest = await top()
  expect(rest).toBeGreaterThan(began + 50)
  await page.waitForTimeout(200)
  expect(await top()).toBe(rest)

  // the handle at the end goes back to an earlier word
  await body.evaluate((element) => element.scrollBy(0, 100))
  // The handles lie beside the paragraph in its parent, and the last is the one at the end.
  const handle = text.locator('xpath=..').locator('[data-keeps-selection]').last()
  const { x, y, width } = (await handle.boundingBox())!
  await touch.down({ x: x + width / 2, y: y + 8 })
  const target = await placeOf(text, '无感染征象')
  // The finger is 16 px under the middle of 象, as it holds the handle below the text, and the
  // selection still has to end with that character.
  await touch.move({ x: target.x + 4, y: target.y + 16 })
  await touch.up()
  await expect.poll(selected).toMatch(/^11:30泌尿.*无感染征象$/)
})

test('a finger that moves at once scrolls, and a tap marks the paragraph', async ({ page, as }) => {
  await as(LIN)
  await openRecord(page, /腰痛来诊/)
  const touch = await finger(page)
  const text = paragraph(page, '患者2小时前无明显诱因')
  const body = page.locator('.overflow-y-auto').filter({ has: text })
  const at = await placeOf(text, '患者2小')
  await touch.down(at)
  await touch.move({ ...at, y: at.y - 11 })
  await touch.move({ ...at, y: at.y - 60 })
  // Gives a long press time to show itself, had the movement not called it off.
  await page.waitForTimeout(400)
  await expect.poll(() => body.evaluate((element) => element.scrollTop)).toBeGreaterThan(20)
  await touch.up()
  await expect(page.getByRole('button', { name: '标注选中文字' })).toHaveCount(0)
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await text.tap()
  await expect(page.getByRole('dialog', { name: '这里有什么问题？' })).toContainText('急诊病历 · 现病史')
})

test('marks made just before the back key or a reload are there again, and the report names what was found and missed', async ({
  page,
  as,
}) => {
  await as(LIN)
  await page.goto('/home')
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()
  // Moves within the running app without loading a page, so the back key leaves the record while
  // the app lives on. It follows the mark with no wait for a save, as does the reload further
  // down, where the page itself goes.
  await page.evaluate(() => window.appRouter.push('/exams/medical-qc'))
  await page.getByRole('button', { name: /腰痛来诊/ }).tap()
  await paragraph(page, '双氯芬酸钠栓500 mg').tap()
  await choose(page, '药物剂量或用法错误')
  await page.goBack()
  await expect(page.getByRole('navigation', { name: '主导航' })).toBeVisible()

  await page.goto('/exams/medical-qc')
  await page.getByRole('button', { name: /腰痛来诊.*继续未完成/ }).tap()
  await expect(page.getByText('已恢复上次未完成的标注')).toBeVisible()
  await expect(page.getByRole('button', { name: '药物剂量或用法错误 ✎' })).toBeVisible()

  await paragraph(page, '按时服药，多饮水').tap()
  await choose(page, '出院（离院）医嘱不具体')
  await page.reload()
  await page.getByRole('button', { name: /腰痛来诊.*继续未完成/ }).tap()
  await page.getByRole('button', { name: '提交质控（已标注 2 处）' }).tap()

  const section = (title: string) =>
    page.locator('section').filter({ has: page.getByRole('heading', { name: title }) })
  await expect(section('你找对的缺陷').getByRole('listitem')).toHaveText([
    /药物剂量或用法错误/,
    /出院（离院）医嘱不具体/,
  ])
  const missed = section('你漏掉的缺陷').getByRole('listitem')
  await expect(missed).toHaveCount(4)
  await expect(missed.filter({ hasText: '使用过敏或禁忌药物' })).toContainText(
    '原文：「阿莫西林克拉维酸钾1.2 g，静脉滴注」',
  )
})

test('"later" never says saved when nothing was, and what was not saved is asked about', async ({
  page,
  as,
  control,
}) => {
  await as(LIN)
  await openRecord(page, /腰痛来诊/)
  await control.fault({ path: `${SESSIONS}/*`, method: 'PUT', status: 500 })
  await paragraph(page, '突发左侧腰痛2小时').first().tap()
  await choose(page, '主诉与现病史不符')
  const asked: string[] = []
  page.on('dialog', (dialog) => {
    asked.push(dialog.message())
    // The message is already counted, so the first question is refused and the user stays; a later
    // one would be accepted.
    void (asked.length > 1 ? dialog.accept() : dialog.dismiss())
  })
  await page.getByRole('button', { name: '稍后再做' }).tap()
  await expect.poll(() => asked).toEqual(['标注还没有保存，确定要离开吗？'])
  await expect(page.getByRole('button', { name: '提交质控（已标注 1 处）' })).toBeVisible()

  await control.heal()
  // With saving possible again, leaving stores the mark and asks nothing, so the count of
  // questions stays at one.
  await page.getByRole('button', { name: '返回' }).tap()
  await expect(page.getByText('已保存，可从列表继续')).toBeVisible()
  await expect(page.getByRole('button', { name: /腰痛来诊.*继续未完成/ })).toBeVisible()
  expect(asked).toHaveLength(1)
})

test('when the time is up the marks are handed in', async ({ page, as }) => {
  await as(LIN)
  await page.route(`**/api${SESSIONS}?*`, async (route) => {
    const reply = await route.fetch()
    const body = (await reply.json()) as { session: object }
    // 0.05 minutes is 3 seconds, so the timer starts within 00:0x and runs out during the test.
    await route.fulfill({
      response: reply,
      json: { ...body, session: { ...body.session, time_limit_minutes: 0.05 } },
    })
  })
  await openRecord(page, /腰痛来诊/)
  await expect(page.getByRole('timer')).toHaveText(/00:0\d/)
  await expect(page.getByText('练习时间到，已自动交卷')).toBeVisible()
  await expect(page.getByText('你漏掉的缺陷')).toBeVisible()
})

test('whoever may not begin another record can go on with the open one', async ({ page, as }) => {
  await as(STUDENT)
  await openRecord(page, /腰痛来诊/)
  await page.getByRole('button', { name: '稍后再做' }).tap()
  await expect(page.getByText('今日 1 次免费额度已用完')).toBeVisible()
  const prompt = page.waitForEvent('dialog')
  // Not awaited yet: the dialog holds the page still, and the tap could not finish before it is
  // dismissed.
  const tap = page.getByRole('button', { name: /发热咳嗽/ }).tap()
  expect((await prompt).message()).toContain('是否前往开通会员？')
  await (await prompt).dismiss()
  await tap
  // Going on with the open record must not need the free turn, which the first opening used up.
  await page.getByRole('button', { name: /腰痛来诊.*继续未完成/ }).tap()
  await expect(page.getByRole('button', { name: /提交质控/ })).toBeVisible()
})

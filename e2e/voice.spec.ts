/*
 * Tests the voice chat with a fake microphone: recording by holding a button, reading answers
 * aloud, and ending with a diagnosis. Before each test an init script wraps getUserMedia and play,
 * so that window.heard collects the tracks and players the page opens and lets a test delay the
 * one or refuse the other. The helpers read that record from the page, while the control fixture
 * shapes the server's replies and lists the requests it received.
 */
import type { Page } from '@playwright/test'
import { findChromium } from '../scripts/browser.mjs'
import { expect, LIN, pathOf, test } from './fixtures'

// The flags supply a synthetic microphone and answer the permission prompt. The executable is
// named again because these launchOptions take the place of the configured ones.
test.use({
  permissions: ['microphone'],
  launchOptions: {
    executablePath: findChromium() ?? undefined,
    args: ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
  },
})

declare global {
  interface Window {
    /** Every microphone track and every player that the page has opened. */
    heard: {
      tracks: MediaStreamTrack[]
      players: HTMLMediaElement[]
      /**
       * How long a microphone that is already open is kept from the page, in milliseconds.
       */
      microphoneAfterMs: number
      /**
       * How many of the next calls of play are turned down.
       */
      refuse: number
    }
  }
}

/** Takes a while to say. */
const LONG = '疼得一夜没睡着，到现在也没好。'.repeat(6)

const log = (page: Page) => page.getByRole('log')
/**
 * The match must be exact, or 播放 would also find 播放中.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Counts lines by the clock time they begin with, such as 09:30.
 */
const lines = (page: Page) => log(page).getByText(/^\s*\d\d:\d\d/)
const tooShort = (page: Page) => page.getByText('录音时间太短，请按住说话')

async function hold(page: Page, ms: number) {
  await button(page, '按住说话').hover()
  await page.mouse.down()
  await page.waitForTimeout(ms)
  await page.mouse.up()
}

/**
 * Stopped tracks stay in the list with readyState "ended", so this can fall back to 0 while opened
 * keeps counting them.
 */
const openTracks = (page: Page) =>
  page.evaluate(() => window.heard.tracks.filter(({ readyState }) => readyState === 'live').length)
const opened = (page: Page) => page.evaluate(() => window.heard.tracks.length)
const sounding = (page: Page) =>
  page.evaluate(() => window.heard.players.filter(({ paused }) => !paused).length)

async function say(page: Page, line: string) {
  await button(page, '键盘输入').click()
  await page.getByLabel('对话内容').fill(line)
  await page.getByLabel('对话内容').press('Enter')
}

async function leave(page: Page) {
  // Registered before the click, because the question whether to leave may open during it.
  page.once('dialog', (dialog) => dialog.accept())
  await button(page, '返回').click()
  await expect.poll(() => pathOf(page)).toBe('/consultation')
}

test.beforeEach(async ({ as, control, page }) => {
  await as(LIN)
  await control.world({ assessments: [] })
  // Must come before goto, so that the wrappers are in place when the app's own code runs. A full
  // reload would start with an empty record; moves within the app keep it.
  await page.addInitScript(() => {
    const heard = (window.heard = {
      tracks: [],
      players: [],
      microphoneAfterMs: 0,
      refuse: 0,
    } as Window['heard'])
    const open = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)
    navigator.mediaDevices.getUserMedia = async (wanted) => {
      const stream = await open(wanted)
      // Recorded before the delay, so a track counts as open while the page is still waiting for
      // it.
      heard.tracks.push(...stream.getTracks())
      await new Promise((done) => setTimeout(done, heard.microphoneAfterMs))
      return stream
    }
    const { play } = HTMLMediaElement.prototype
    HTMLMediaElement.prototype.play = async function () {
      // With refuse at 1 the first call is rejected and the second goes through. A refused player
      // is not recorded, so players holds only those whose play was passed on.
      if (heard.refuse-- > 0) throw new DOMException('', 'NotAllowedError')
      heard.players.push(this)
      return play.call(this)
    }
  })
  await page.goto('/voice-chat/c125')
  await expect(log(page)).toBeVisible()
})

test('what was said while the button was held becomes the next line', async ({ page, control }) => {
  const recognised = () => control.requests('/speech/recognize')
  // 400 ms is too short, whereas the 1000 ms below, counted from when the button has changed, is
  // enough.
  await hold(page, 400)
  await expect(tooShort(page)).toBeVisible()
  expect(await openTracks(page)).toBe(0)
  expect(await recognised()).toEqual([])

  const before = await lines(page).count()
  await button(page, '按住说话').hover()
  await page.mouse.down()
  await expect(button(page, '松开发送')).toBeVisible()
  await page.waitForTimeout(1000)
  await page.mouse.up()
  // Two more lines: the spoken one and the answer to it.
  await expect(lines(page)).toHaveCount(before + 2)
  expect(await openTracks(page)).toBe(0)
  const [clip, ...more] = await recognised()
  expect(more).toEqual([])
  expect(clip?.body).toMatchObject({ consultationId: 'c125' })
})

test('a microphone that opens too late is closed again, as is one whose page was left', async ({
  page,
  control,
}) => {
  // The button is released after 100 ms, long before the page receives its stream at 700 ms or
  // later.
  await page.evaluate(() => (window.heard.microphoneAfterMs = 700))
  await hold(page, 100)
  await expect(tooShort(page)).toBeVisible()
  // Read once, without polling: by the time the message shows, the late track must already have
  // been stopped.
  expect([await opened(page), await openTracks(page)]).toEqual([1, 0])

  await page.evaluate(() => (window.heard.microphoneAfterMs = 0))
  await button(page, '按住说话').hover()
  await page.mouse.down()
  await expect(button(page, '松开发送')).toBeVisible()
  await page.waitForTimeout(600)
  expect(await openTracks(page)).toBe(1)
  // Leaves through the router while the mouse is still down. The document stays the same, so
  // window.heard survives and can show that the track was closed.
  await page.evaluate(() => window.appRouter.push('/home'))
  await expect.poll(() => openTracks(page)).toBe(0)
  await page.mouse.up()
  await page.waitForTimeout(300)
  expect(await control.requests('/speech/recognize')).toEqual([])
})

test('an answer is read aloud until somebody stops it', async ({ page, control }) => {
  await control.reply({ text: `**昨晚**开始疼的，${LONG}`, pieces: 3, everyMs: 20 })
  await say(page, '什么时候开始疼的？')
  await expect(button(page, '播放中')).toBeVisible()
  expect(await sounding(page)).toBe(1)
  const [synthesis] = await control.requests('/speech/synthesize')
  // The bold marks of the reply must not reach the speech service.
  expect(synthesis?.body).toMatchObject({
    text: `昨晚开始疼的，${LONG}`,
    gender: '女',
    age: 54,
  })
  await button(page, '播放中').click()
  await expect(button(page, '播放')).toBeEnabled()
  expect(await sounding(page)).toBe(0)
})

test('a browser that refuses to play by itself plays at the next touch, once', async ({ page, control }) => {
  await control.reply({ text: LONG, pieces: 3, everyMs: 20 })
  await page.evaluate(() => (window.heard.refuse = 1))
  await say(page, '有没有发烧？')
  await expect(page.getByText('点击屏幕播放语音')).toBeVisible()
  // The first tap makes up for the refused play and the button then stops it. The second tap must
  // start nothing, so one player stays recorded.
  await log(page).tap()
  await button(page, '播放中').click()
  await log(page).tap()
  await page.waitForTimeout(300)
  expect(await page.evaluate(() => window.heard.players.length)).toBe(1)
})

test('nothing is heard from a page that was left', async ({ page }) => {
  let answer = () => {}
  const left = new Promise<void>((resolve) => (answer = resolve))
  // Holds the synthesis back until answer() is called, which happens after the page was left. By
  // then the request may have been aborted, and the error of continuing it is swallowed.
  await page.route('**/speech/synthesize', async (route) => {
    await left
    await route.continue().catch(() => undefined)
  })
  await say(page, '有没有发烧？')
  await expect(page.getByText('合成中')).toBeVisible()
  await leave(page)
  answer()
  await page.waitForTimeout(1000)
  expect(await page.evaluate(() => window.heard.players.length)).toBe(0)
})

test('only the server judges a diagnosis, and its question cannot be waved away', async ({
  page,
  control,
}) => {
  page.on('dialog', (dialog) => void dialog.accept())
  await page.goto('/voice-chat/c124')
  await button(page, '🔚 结束对话').click()
  const question = page.getByRole('dialog')
  // Two usual ways to dismiss a dialog, a key and a click outside it; the question must still be
  // there to be filled in below.
  await page.keyboard.press('Escape')
  await page.mouse.click(10, 10)
  await expect(button(page, '关闭')).toHaveCount(0)
  // The server's verdict is fixed to false, so the page has to show 继续加油！ whatever it might make
  // of the typed diagnosis.
  await control.fault({
    path: '/consultation/end',
    status: 200,
    body: { success: true, diagnosis_correct: false },
  })
  await question.getByLabel('诊断').fill('支气管哮喘')
  await button(page, '📤 提交诊断').click()
  await expect(question.getByText('继续加油！')).toBeVisible()
})

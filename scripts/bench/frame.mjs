/*
 * Walks a signed-in phone-sized page through 25 routes five times and compares what is still held
 * after the second walk with what is held after the fifth. The first two walks load and fill
 * whatever the app keeps, so growth beyond them points to something left behind. A script injected
 * before the app starts wraps timers and sockets to count the live ones, while heap and listener
 * figures come from the browser's debugging protocol.
 */
import { openBrowser } from '../browser.mjs'

const TABS = ['/home', '/consultation', '/my-assessments', '/community', '/mine']
const PAGES = [
  '/consultation-history',
  '/consultation-detail/c101',
  '/department',
  '/text-chat/c125',
  '/medical-case',
  '/exam',
  '/exams/list',
  '/exams/tags',
  '/ranking',
  '/credits',
  '/honors',
  '/profile',
  '/statistics',
  '/competence',
  '/notifications',
  '/notification-settings',
  '/settings/account',
  '/feedback',
  '/ai-assistant',
  '/my-wallet',
]
/** Long enough for a page to load and for whatever it starts. */
const STAY = 300

/** Counts the timers and sockets that the page still has. */
function countWhatRuns() {
  const timers = new Set()
  const sockets = new Set()
  for (const [start, stop, once] of [
    ['setTimeout', 'clearTimeout', true],
    ['setInterval', 'clearInterval', false],
  ]) {
    // The native functions are taken out before the wrappers replace them; looked up later, they
    // would be the wrappers and call themselves.
    const { [start]: begin, [stop]: end } = window
    window[start] = (action, ms, ...given) => {
      const id = begin(() => {
        // A timeout that has fired is gone without anyone clearing it, whereas an interval stays
        // until it is stopped.
        if (once) timers.delete(id)
        action(...given)
      }, ms)
      timers.add(id)
      return id
    }
    window[stop] = (id) => {
      timers.delete(id)
      end(id)
    }
  }
  // The extends clause is evaluated before the assignment, so the base is still the native class.
  window.WebSocket = class extends WebSocket {
    constructor(...given) {
      super(...given)
      sockets.add(this)
      this.addEventListener('close', () => sockets.delete(this))
    }
  }
  window.stillRunning = () => ({ timers: timers.size, sockets: sockets.size })
}

/** Whether a long day leaves anything behind: what the fifth walk through the app keeps more than the second. */
export default async function frame({ base, signIn }) {
  // compiled code would grow for as long as the browser optimises
  const browser = await openBrowser('--js-flags=--no-opt --no-maglev --no-sparkplug')
  const context = await browser.newContext({ baseURL: base, viewport: { width: 390, height: 844 } })
  await signIn(context, base, '13800000001')
  const page = await context.newPage()
  const client = await context.newCDPSession(page)
  // Has to be registered before the first navigation, or timers started while the app loads would
  // go uncounted.
  await page.addInitScript(countWhatRuns)
  await page.goto('/home')
  await client.send('Performance.enable')

  const visit = async (path) => {
    // The void drops the promise of push, so evaluate returns at once and STAY alone sets the
    // pace.
    await page.evaluate((to) => void window.appRouter.push(to), path)
    await page.waitForTimeout(STAY)
  }
  async function measure() {
    // Short timers run out first, then a forced collection leaves only what is still reachable.
    await page.waitForTimeout(6000)
    await client.send('HeapProfiler.collectGarbage')
    const { metrics } = await client.send('Performance.getMetrics')
    const of = (name) => metrics.find((metric) => metric.name === name).value
    const running = await page.evaluate(() => window.stillRunning())
    return { heap: of('JSHeapUsedSize'), listeners: of('JSEventListeners'), ...running }
  }

  const after = []
  for (let round = 1; round <= 5; round++) {
    // Ending on /home makes both measurements look at the same screen.
    for (const path of [...TABS, ...PAGES, '/home']) await visit(path)
    after[round] = round === 2 || round === 5 ? await measure() : null
  }
  await browser.close()
  // Rounds count from 1, so index 0 is a hole, and rounds 1, 3 and 4 hold null.
  const [, , second, , , fifth] = after
  const mib = ({ heap }) => (heap / 2 ** 20).toFixed(1)
  const more = (name) => `${fifth[name] - second[name]} ${name}`
  return [
    [
      'heap after two and after five walks through 25 pages',
      `${mib(second)} and ${mib(fifth)} MiB = ${(fifth.heap / second.heap).toFixed(2)} ×`,
    ],
    ['what the last three walks left over', ['listeners', 'timers', 'sockets'].map(more).join(', ')],
  ]
}

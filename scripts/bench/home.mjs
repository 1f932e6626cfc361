const VISITS = 7
const PHONE = { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true }

/** Hears every layout shift, and how long each tap waited for the picture that answers it. */
function listen() {
  const heard = { shift: 0, tap: 0 }
  const observe = (type, hear, more) =>
    new PerformanceObserver((list) => list.getEntries().forEach(hear)).observe({
      type,
      buffered: true,
      ...more,
    })
  observe('layout-shift', (entry) => (heard.shift += entry.hadRecentInput ? 0 : entry.value))
  const onTap = ({ duration }) => (heard.tap = Math.max(heard.tap, duration))
  observe('first-input', onTap)
  observe('event', (entry) => entry.interactionId && onTap(entry), { durationThreshold: 16 })
  Object.assign(window, { heard })
  // an assessment announced meanwhile would push the page down, the day's overview would cover it
  localStorage.setItem('dismissedAssessments', '["a101"]')
  localStorage.setItem('yqz_daily_overview_date', new Date().toLocaleDateString('sv'))
}

const FIRST_PAINTS = [
  ['bare', '/bare/index.html', 'nobody'],
  ['landing page', '/', 'nobody'],
  ['home, signed in', '/home', '13800000001'],
]

/**
 * The browser's own first contentful paint of each, the CPU slowed four times; on request on a slow phone network too.
 * They take turns, since a busy machine would favour one of them.
 */
async function firstPaints({ browser, base, signIn }, slow) {
  const times = FIRST_PAINTS.map(() => [])
  for (let visit = 0; visit < VISITS; visit++)
    for (const [index, [, path, who]] of FIRST_PAINTS.entries()) {
      const context = await browser.newContext({ baseURL: base, ...PHONE })
      await signIn(context, base, who)
      const page = await context.newPage()
      const client = await context.newCDPSession(page)
      await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
      // 1.6 Mbit/s, 150 ms
      const network = { offline: false, latency: 150, downloadThroughput: 200_000, uploadThroughput: 90_000 }
      if (slow) await client.send('Network.emulateNetworkConditions', network)
      await page.goto(path, { waitUntil: 'commit' })
      const paint = await page.waitForFunction(
        () => performance.getEntriesByName('first-contentful-paint')[0]?.startTime,
      )
      times[index].push(await paint.jsonValue())
      await context.close()
    }
  return times.map((all) => all.toSorted((one, other) => one - other)[VISITS >> 1])
}

/** Steadiness of the first screens, and how soon they answer a tap that comes as soon as they are painted. */
export default async function home(tools) {
  const { browser, base, signIn } = tools
  const rows = []
  for (const [where, slow] of [
    ['', false],
    [' on a slow network', true],
  ]) {
    const [bare, ...times] = await firstPaints(tools, slow)
    for (const [index, time] of times.entries())
      rows.push([
        `${FIRST_PAINTS[index + 1][0]}, first contentful paint${where}`,
        `${time.toFixed(0)} ms = ${(time / bare).toFixed(2)} × bare`,
      ])
  }
  for (const [label, path, who, target] of [
    ['landing page', '/', 'nobody', '登录进入'],
    ['home, signed in', '/home', '13800000001', '会员中心'],
  ]) {
    const visits = []
    for (let visit = 0; visit < VISITS; visit++) {
      const context = await browser.newContext({ baseURL: base, ...PHONE })
      await signIn(context, base, who)
      const page = await context.newPage()
      const client = await context.newCDPSession(page)
      await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
      await page.addInitScript(listen)
      await page.goto(path, { waitUntil: 'commit' })
      const button = page.getByRole('button', { name: target })
      await button.waitFor()
      await page.evaluate(() => new Promise((painted) => requestAnimationFrame(() => setTimeout(painted))))
      await button.tap()
      await page.waitForTimeout(1500)
      const { tap } = await page.evaluate(() => window.heard)
      await page.goto(path)
      await page.waitForTimeout(2500)
      const { shift } = await page.evaluate(() => window.heard)
      visits.push({ tap, shift })
      await context.close()
    }
    const taps = visits.map(({ tap }) => tap).toSorted((one, other) => one - other)
    rows.push(
      [`${label}, first tap answered after`, `${taps[VISITS >> 1]} ms, at worst ${taps.at(-1)} ms`],
      [`${label}, layout shift`, Math.max(...visits.map(({ shift }) => shift)).toFixed(3)],
    )
  }
  return rows
}

/**
 * Opens two pages with a short and a long list each and reports the middle of five visits, so the
 * two rows of a page can be set side by side. The server's real reply is caught on its way and its
 * items are repeated to the wanted count. Each visit gets a fresh context, loads home at full
 * speed, and is slowed only for the opening itself.
 */
const VISITS = 5

const LISTS = [
  {
    label: 'talk',
    path: '/text-chat/c125',
    call: /\/api\/consultation\/detail\/c125/,
    item: '[role=log] > div',
    lengthen: (reply, count) => (reply.data.chat_history = repeat(reply.data.chat_history, count)),
    counts: [12, 300],
  },
  {
    label: 'hub',
    path: '/consultation',
    call: /\/api\/consultation\/history\//,
    item: '#app article',
    // Repeated items would share their ids, so each gets one of its own: r0, r1 and on.
    lengthen(reply, count) {
      reply.data = repeat(reply.data, count).map((item, index) => ({ ...item, id: `r${index}` }))
    },
    counts: [8, 100],
  },
]

/**
 * Goes round the items: three of them stretched to 8 give 0, 1, 2, 0, 1, 2, 0, 1.
 */
const repeat = (items, count) => Array.from({ length: count }, (_, index) => items[index % items.length])
const middle = (values) => values.toSorted((one, other) => one - other)[values.length >> 1].toFixed(0)

/** Opens the page from home, and hears when its first item is painted and how long the page stood still. */
function open([path, item, count]) {
  const tasks = []
  new PerformanceObserver((list) => tasks.push(...list.getEntries())).observe({ type: 'longtask' })
  const from = performance.now()
  window.appRouter.push(path)
  return new Promise((done) => {
    let first
    const look = () => {
      const drawn = document.querySelectorAll(item).length
      // The timeout set in an animation frame fires after that frame's work, so it stands for the
      // paint; ??= keeps the first sighting.
      if (drawn) first ??= new Promise((seen) => setTimeout(() => seen(performance.now() - from)))
      // Goes on until every item is in the document, so a list that draws only a part would never
      // finish.
      if (drawn < count) return requestAnimationFrame(look)
      const longest = () => Math.max(0, ...tasks.map(({ duration }) => duration))
      // A further second lets late long tasks be reported; with none, the longest is 0.
      setTimeout(async () => done({ first: await first, longest: longest() }), 1000)
    }
    look()
  })
}

/** Whether a long list opens as fast as a short one. */
export default async function lists({ browser, base, signIn }) {
  const rows = []
  for (const { label, path, call, item, lengthen, counts } of LISTS) {
    const seen = counts.map(() => [])
    for (let visit = 0; visit < VISITS; visit++)
      for (const [index, count] of counts.entries()) {
        const context = await browser.newContext({
          baseURL: base,
          viewport: { width: 390, height: 844 },
          isMobile: true,
          hasTouch: true,
        })
        await signIn(context, base, '13800000001')
        const page = await context.newPage()
        await page.route(call, async (route) => {
          const response = await route.fetch()
          const reply = await response.json()
          lengthen(reply, count)
          await route.fulfill({ response, json: reply })
        })
        const client = await context.newCDPSession(page)
        await page.goto('/home')
        await page.waitForTimeout(2500)
        await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
        seen[index].push(await page.evaluate(open, [path, item, count]))
        await context.close()
      }
    for (const [index, count] of counts.entries()) {
      const of = (what) => middle(seen[index].map((one) => one[what]))
      rows.push([
        `${label} of ${count}: first of them painted after, longest task`,
        `${of('first')} ms, ${of('longest')} ms`,
      ])
    }
  }
  return rows
}

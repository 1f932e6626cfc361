const WAY = ['训练', '首页', '我的', '首页']
const ROUNDS = 7

/** Notes for each tapped tab how long after the finger's leaving it is painted lit, and its page. */
function listen() {
  addEventListener(
    'click',
    ({ target, timeStamp }) => {
      const tab = target.closest('[data-bottom-tab] button')
      if (!tab) return
      const leaving = document.querySelector('#app main')
      const seen = (window.tapped = {})
      const note = (what) => {
        if (seen[what] !== undefined) return
        seen[what] = null
        setTimeout(() => (seen[what] = performance.now() - timeStamp))
      }
      requestAnimationFrame(function look() {
        if (tab.ariaCurrent) note('lit')
        const page = document.querySelector('#app main')
        if (page && page !== leaving) note('page')
        else requestAnimationFrame(look)
      })
    },
    true,
  )
  // what would lie over the pages
  localStorage.setItem('dismissedAssessments', '["a101"]')
  localStorage.setItem('yqz_daily_overview_date', new Date().toLocaleDateString('sv'))
}

/** How soon a tap on a tab is answered whose page has been open before. */
export default async function tabs({ browser, base, signIn }) {
  const context = await browser.newContext({
    baseURL: base,
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
  })
  await signIn(context, base, '13800000001')
  const page = await context.newPage()
  const client = await context.newCDPSession(page)
  await page.addInitScript(listen)
  await page.goto('/home')
  await page.waitForTimeout(3000)
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })

  const times = { lit: [], page: [] }
  for (let round = 0; round <= ROUNDS; round++)
    for (const name of WAY) {
      await page.locator('[data-bottom-tab] button', { hasText: name }).tap()
      await page.waitForFunction(() => window.tapped?.lit && window.tapped.page, null, { polling: 100 })
      const seen = await page.evaluate(() => window.tapped)
      await page.waitForTimeout(500)
      // the first round loads the pages
      if (round) for (const what of ['lit', 'page']) times[what].push(seen[what])
    }
  await context.close()
  const middle = (values) => values.toSorted((one, other) => one - other)[values.length >> 1].toFixed(0)
  return [
    ['tapped tab, lit after', `${middle(times.lit)} ms, at worst ${Math.max(...times.lit).toFixed(0)} ms`],
    ['tapped tab, its page stands after', `${middle(times.page)} ms`],
  ]
}

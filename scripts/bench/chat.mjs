/**
 * Measures how smooth the chat stays while a long answer streams in. It prepares a reply on the
 * server, slows the CPU, sends a question and keeps typing and scrolling until the log is no
 * longer busy. Observers inside the page collect long tasks, event durations and frame gaps in
 * window.seen, which become the three returned rows.
 */
const PARAGRAPH = '我昨天晚上吃完饭就开始**不舒服**，一直熬到今天早上，左边胳膊也跟着酸，出了一身冷汗。'
const ANSWER = Array.from({ length: 1000 }, (_, index) => `${PARAGRAPH.repeat(1 + (index % 4))}\n\n`)
  .join('')
  .slice(0, 6000)

/** Whether a long answer in many small pieces lets the trainee go on typing and reading. */
export default async function chat({ browser, base, signIn }) {
  const context = await browser.newContext({
    baseURL: base,
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
  })
  await signIn(context, base, '13800000001')
  const page = await context.newPage()
  const client = await context.newCDPSession(page)
  await page.goto('/text-chat/c125')
  const field = page.getByLabel('对话内容')
  await field.fill('请您从头说说')
  // Lets the work of loading end before anything is measured.
  await page.waitForTimeout(3000)
  // Has to be set before Enter is pressed. 6000 characters in 1500 pieces are about 4 each, and at
  // 5 ms apiece the answer takes some 7.5 seconds.
  await fetch(`${base}/__control/reply`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ text: ANSWER, pieces: 1500, everyMs: 5 }),
  })
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await page.evaluate(() => {
    window.seen = { tasks: [], keys: [], frames: [] }
    new PerformanceObserver((list) =>
      window.seen.tasks.push(...list.getEntries().map(({ duration }) => duration)),
    ).observe({ type: 'longtask' })
    // Events shorter than 16 ms are not reported, so an empty list means that all were quick.
    new PerformanceObserver((list) =>
      window.seen.keys.push(...list.getEntries().map(({ duration }) => duration)),
    ).observe({ type: 'event', durationThreshold: 16 })
    let last = performance.now()
    requestAnimationFrame(function look(now) {
      window.seen.frames.push(now - last)
      last = now
      requestAnimationFrame(look)
    })
  })
  await page.keyboard.press('Enter')
  // looked at from inside the page: the test tool's own searches would count as its work
  const answering = () => page.evaluate(() => document.querySelector('[role=log]').ariaBusy === 'true')
  // Scrolls up by 200 in turns 0 to 3 and down by 300 in turns 4 to 7, so it reads back and
  // returns towards the end.
  for (let turn = 0; await answering(); turn++) {
    await page.keyboard.type('有没有')
    await page.evaluate(
      (up) => {
        document.querySelector('[role=log]').parentElement.scrollBy(0, up)
      },
      turn % 8 < 4 ? -200 : 300,
    )
    await page.waitForTimeout(50)
  }
  const { tasks, keys, frames } = await page.evaluate(() => window.seen)
  const text = await page.getByRole('log').textContent()
  // Guards against good numbers from an answer that never arrived. The bold marks are removed
  // because the page renders them.
  if (!text.includes(ANSWER.slice(-30).replaceAll('**', '').trim()))
    throw new Error('the answer is not there')
  await context.close()
  // The 0 keeps an empty list from giving -Infinity.
  const longest = (times) => Math.max(0, ...times).toFixed(0)
  // The mean gap between frames: 20 ms would be printed as 50 per second.
  const average = frames.reduce((sum, time) => sum + time, 0) / frames.length
  return [
    [
      'longest task during an answer of 1,500 pieces',
      tasks.length ? `${longest(tasks)} ms, ${tasks.length} over 50 ms` : 'under 50 ms',
    ],
    ['frames meanwhile', `${(1000 / average).toFixed(0)} per second, the longest ${longest(frames)} ms`],
    ['slowest key until painted', `${longest(keys)} ms`],
  ]
}

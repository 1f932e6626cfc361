/**
 * Times the question bank at 100 and at 10,000 questions, with its API answered here so that the
 * server's speed plays no part. For each size it opens a field again and again, enters practice
 * near the end of the bank, then grades and turns questions up to the last one. Times are taken
 * inside the page from the action to the frame that shows the expected text, and the middle one is
 * reported.
 */
const TAPS = 15
const OPTIONS = ['A. 立即溶栓', 'B. 硝酸甘油', 'C. 抬高下肢', 'D. 复查心电图']

/** Answers for a bank whose only category has `size` questions. */
function serve(page, size) {
  const category = { id: 'X', code: 'X', name: 'X 急诊', count: size, free_limit: -1, locked_count: 0 }
  // Places count from 0 over the whole bank, while the text shown counts from 1.
  const question = (place) => ({
    id: `x${place}`,
    type: 'single',
    content: `第 ${place + 1} 位患者突发胸痛，血压下降，首先应`,
    options: OPTIONS,
    tags: ['急诊'],
  })
  const questions = (query) => {
    // Pages count from 1: page 3 with a page_size of 20 holds places 40 to 59.
    const [number, length] = [Number(query.get('page')), Number(query.get('page_size'))]
    const items = Array.from({ length }, (_, place) => question((number - 1) * length + place))
    return { items, total: size, total_pages: size / length, free_limit: -1, locked_count: 0 }
  }
  const replies = {
    categories: () => ({
      categories: [category],
      uncategorized_count: 0,
      total: size,
      default_free_limit: -1,
    }),
    questions,
    // Whatever is chosen is graded as right, which is the text that the grading step waits for.
    grade: () => ({ is_correct: true, is_subjective: false, question_type: 'single', correct_answer: 'A' }),
    progress: () => ({ progress: {}, latest: null }),
  }
  return page.route('**/api/exams/question-bank/**', (route) => {
    const { pathname, searchParams } = new URL(route.request().url())
    // The last part of the path picks the reply; a call without one here goes on to the server.
    const reply = replies[pathname.split('/').pop()]
    return reply ? route.fulfill({ json: { success: true, ...reply(searchParams) } }) : route.continue()
  })
}

/** Milliseconds until `text` is painted after `path` was asked for, or else after a tap on `button`. */
const timed = (page, { path, button, text }) =>
  page.evaluate(
    ({ path, button, text }) =>
      new Promise((painted) => {
        // Both the clock and the click are in the page, so the driver's round trips aren't
        // counted.
        const start = performance.now()
        if (path) window.appRouter.push(path)
        else [...document.querySelectorAll('button')].find((one) => one.textContent.includes(button)).click()
        requestAnimationFrame(function look() {
          const there = document.querySelector('#app main')?.textContent.includes(text)
          if (there) setTimeout(() => painted(performance.now() - start))
          else requestAnimationFrame(look)
        })
      }),
    { path, button, text },
  )

/** Whether a category of 10,000 questions is as quick as one of 100. */
export default async function questionBank({ browser, base, signIn }) {
  const rows = []
  for (const size of [100, 10_000]) {
    const context = await browser.newContext({
      baseURL: base,
      viewport: { width: 390, height: 844 },
      isMobile: true,
      hasTouch: true,
    })
    await signIn(context, base, '13800000001')
    const page = await context.newPage()
    // The routes must stand before the page asks for its categories.
    await serve(page, size)
    await page.goto('/exam')
    await page.getByText(`${size} 题`).first().waitFor()
    await page.waitForTimeout(3000)
    const client = await context.newCDPSession(page)
    await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
    const middle = (times) => times.toSorted((one, other) => one - other)[times.length >> 1].toFixed(0)

    const opened = []
    for (let tap = 0; tap < TAPS; tap++) {
      opened.push(await timed(page, { button: '急诊', text: '全部「' }))
      // Closes the field again and waits until it is gone; otherwise the next round would find the
      // text already there.
      await page.getByRole('button', { name: /急诊.*个细分/ }).tap()
      await page.getByText('全部「').waitFor({ state: 'hidden' })
    }
    // Leaves exactly TAPS questions to turn to: for 100 it is place 84, shown as question 85, and
    // the turns lead to 86 up to 100.
    const begin = size - TAPS - 1
    const practice = `/exams/practice?cid=X&cname=X&resume=${begin}`
    const begun = []
    for (let visit = 0; visit < 5; visit++) {
      // Goes back to the overview first, so that each practice is entered anew; this step's time
      // is thrown away.
      await timed(page, { path: '/exam', text: '急诊' })
      begun.push(await timed(page, { path: practice, text: `第${begin + 1}题` }))
    }
    const graded = []
    const turned = []
    for (let place = begin + 1; place < size; place++) {
      // Choosing an option comes before the clock starts, so only the submitting is timed.
      await page.getByRole('group', { name: '选项' }).getByRole('button').first().tap()
      graded.push(await timed(page, { button: '提交', text: '回答正确' }))
      // The place is that of the question being left plus one, so its shown number is one higher
      // again.
      turned.push(await timed(page, { button: '下一题', text: `第${place + 1}题` }))
    }
    await context.close()
    const label = `question bank of ${size}`
    rows.push(
      [`${label}, a field opens after`, `${middle(opened)} ms`],
      [`${label}, practice begins after`, `${middle(begun)} ms`],
      [`${label}, an answer is graded after`, `${middle(graded)} ms`],
      [`${label}, the next question stands after`, `${middle(turned)} ms`],
    )
  }
  return rows
}

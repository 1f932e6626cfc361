/*
 * Visits the app's routes one after another while the backend is silent, and gathers the paths
 * that still show a loading mark or don't recover after a retry. For each route the page's code is
 * fetched first, then the calls are held back, the page's clock is moved on, and the backend is
 * healed before the retry. The routes are shared out over four tests.
 */
import type { Page } from '@playwright/test'
import { expect, go, LIN, test } from './fixtures'

/** A backend that takes every call and never answers: each page gives up within half a minute, and can try again. */

const PARTS = [0, 1, 2, 3]

/**
 * Calls the loader of the innermost matched route, so that its code is there before the backend
 * goes silent. A component that isn't a function needs no loading.
 */
const fetchPage = (page: Page, path: string) =>
  page.evaluate(async (to) => {
    const load = window.appRouter.resolve(to).matched.at(-1)?.components?.default
    if (typeof load === 'function') await load()
  }, path)

for (const part of PARTS) {
  test(`no page waits for ever, part ${part + 1}`, async ({ page, as, control }) => {
    test.setTimeout(120_000)
    page.on('dialog', (dialog) => void dialog.dismiss())
    await as(LIN)
    // Installed before the first page, so that the app's timers run on a clock the test can move.
    await page.clock.install()
    await page.goto('/privacy')
    await page.waitForFunction(() => Boolean(window.appRouter))
    const routes = await page.evaluate(() =>
      window.appRouter
        .getRoutes()
        .filter((route) => !route.redirect && !route.path.startsWith('/dev'))
        .map((route) => ({ name: String(route.name), pattern: route.path.replace('/:id?', '') })),
    )
    const examples = await control.examples()
    const waiting = page
      .locator('[aria-busy=true], .skeleton, .animate-pulse, .animate-spin')
      .filter({ visible: true })
    const retry = page.getByRole('button', { name: '重新加载' }).filter({ visible: true })
    const wrong: string[] = []
    // Every fourth route goes to the same part: the first takes the indexes 0, 4, 8 and so on.
    for (const { name, pattern } of routes.filter((_, index) => index % PARTS.length === part)) {
      // Fills each parameter from the examples for this route, or with 1 where there is none.
      const path = pattern.replaceAll(/:(\w+)/g, (_, key: string) => examples[name]?.[key] ?? '1')
      // only the backend is silent: six waiting calls would keep the page's own file from coming
      await fetchPage(page, path)
      await control.fault({ path: '*', delayMs: 100_000 })
      await go(page, path)
      // The short waits are real time, for calls and drawing. `runFor` and `fastForward` move the
      // page's clock by 32 seconds in total, past the half minute a page may take.
      await page.waitForTimeout(300)
      await page.clock.runFor(1000)
      await page.waitForTimeout(200)
      await page.clock.fastForward(30_000)
      await page.waitForTimeout(200)
      await page.clock.runFor(1000)
      if (await waiting.count()) wrong.push(`${path} still waits`)
      await control.heal()
      // A page without this button has nothing to try again, so the loop goes on.
      if (!(await retry.count())) continue
      await retry.first().click()
      // A failure is noted instead of thrown, so one run names the other paths as well.
      await expect(retry, path)
        .toHaveCount(0, { timeout: 5000 })
        .catch(() => wrong.push(`${path} doesn't come back`))
      await page.evaluate(() => void window.appRouter.push('/privacy'))
    }
    expect(wrong).toEqual([])
  })
}

import type { Page } from '@playwright/test'
import { expect, go, LIN, STUDENT, test } from './fixtures'

/** Every route for every visitor, with a healthy backend and with every call failing. */

/** Resolves once no call has been under way for a moment. */
function quiet(page: Page) {
  const running = new Set<unknown>()
  page.on('request', (request) => running.add(request))
  page.on('requestfinished', (request) => running.delete(request))
  page.on('requestfailed', (request) => running.delete(request))
  return async () => {
    let calm = 0
    for (let waited = 0; waited < 2500 && calm < 3; waited += 25) {
      calm = running.size ? 0 : calm + 1
      await page.waitForTimeout(25)
    }
  }
}

const visitors = { nobody: 'nobody', guest: 'guest', student: STUDENT, member: LIN }

/** Several tests for each visitor, so that a failure says where and a second try is short. */
const PARTS = [0, 1, 2, 3]

for (const [name, who] of Object.entries(visitors)) {
  for (const healthy of [true, false]) {
    for (const part of PARTS) {
      const title = `${name}, ${healthy ? 'healthy' : 'every call failing'}, part ${part + 1}`
      test(title, async ({ page, as, control }) => {
        test.slow()
        const settled = quiet(page)
        // the browser's own windows would hold the page
        page.on('dialog', (dialog) => void dialog.dismiss())
        await as(who)
        if (!healthy) await control.fault({ path: '*', status: 500, body: { detail: '服务暂时不可用' } })
        await page.goto('/')
        await page.waitForFunction(() => Boolean(window.appRouter))
        const paths = await page.evaluate(() =>
          window.appRouter
            .getRoutes()
            .filter((route) => !route.redirect)
            .map((route) => ({ name: String(route.name), pattern: route.path.replace('/:id?', '') })),
        )
        expect(paths.length).toBeGreaterThan(90)
        const examples = await control.examples()
        const wrong: string[] = []
        for (const { name, pattern } of paths.filter((_, index) => index % PARTS.length === part)) {
          const example = examples[name]
          const path = pattern.replaceAll(/:(\w+)/g, (_, key: string) => example?.[key] ?? '1')
          const exists = path === pattern || (example && who === LIN)
          await go(page, path)
          await settled()
          const { text, width, room, failure } = await page.evaluate(() => ({
            text: document.querySelector<HTMLElement>('#app')?.innerText.trim() ?? '',
            width: document.documentElement.scrollWidth,
            // the window itself grows with a page that is too wide
            room: document.documentElement.clientWidth,
            failure: document.querySelector('[role="alert"]')?.textContent?.trim(),
          }))
          if (text.length < 4) wrong.push(`${path} is blank`)
          if (width > room) wrong.push(`${path} is ${width} px wide`)
          // nobody has a record "1", others can't see 林知远's, and the kit shows its errors too
          if (healthy && failure && exists && path !== '/dev/kit') wrong.push(`${path} says "${failure}"`)
        }
        expect(wrong).toEqual([])
      })
    }
  }
}

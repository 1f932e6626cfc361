/*
 * Checks with the network cut that a tab whose code cannot load keeps the visitor on the current
 * page with a notice.
 */
import { expect, LIN, test } from './fixtures'

test('a page that does not load costs nothing, and opens once the network is back', async ({ page, as }) => {
  await as(LIN)
  const minePage = /\/assets\/MinePage-/
  await page.route(minePage, (route) => route.abort())
  await page.goto('/home')
  const mine = page.locator('[data-bottom-tab]').getByText('我的')
  const notice = page.getByText('页面没能加载，请检查网络后再点一次')
  await mine.tap()
  await expect(notice).toBeVisible()

  // the phone still believes in its network, but nothing answers
  await page.route('**/*', (route) => route.abort())
  // The notice has to go first, or the one left by the first tap would satisfy the next check.
  await expect(notice).toBeHidden()
  await mine.tap()
  await expect(notice).toBeVisible()
  await expect(page).toHaveURL('/home')

  await page.unrouteAll({ behavior: 'ignoreErrors' })
  await mine.tap()
  await expect(page).toHaveURL('/mine')
})

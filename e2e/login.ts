/*
 * Hands tests a set of helpers for the login form; answer() solves whichever captcha is on screen
 * by looking up its id, caught from the page's own responses, and asking the test backend for the
 * text.
 */
import { expect, type Page } from '@playwright/test'

/** Opens the login page and reads its captchas like a person. */
export async function openLogin(page: Page) {
  // From picture to captcha id, so that a refreshed picture finds its own id.
  const ids = new Map<string | null, string>()
  page.on('response', async (reply) => {
    if (!reply.url().endsWith('/captcha/generate')) return
    const { data } = (await reply.json().catch(() => ({}))) as {
      data?: { image: string; captcha_id: string }
    }
    if (data) ids.set(data.image, data.captcha_id)
  })
  await page.goto('/login')
  const picture = page.getByRole('img', { name: '验证码', exact: true })
  const field = page.getByLabel('图形验证码')
  return {
    picture,
    field,
    async answer() {
      const id = async () => ids.get(await picture.getAttribute('src'))
      // The picture may be drawn before its reply has been read here.
      await expect.poll(id).toBeDefined()
      const reply = await page.request.get(`/__control/captcha/${await id()}`)
      await field.fill(((await reply.json()) as { text: string }).text)
    },
    agree: () => page.getByText('我已阅读并同意').click({ position: { x: 5, y: 10 } }),
    /** The form's own button; the view tabs carry the same words. */
    send: (name: string) => page.getByRole('button', { name, exact: true }).click(),
    message: page.getByRole('status').locator('p'),
  }
}

/*
 * Presses the buttons of the network test page with secure transport switched on, and compares
 * three views of the same calls: what the page shows, what went over the wire, and what the
 * backend received.
 */
import { expect, LIN, test } from './fixtures'

test.use({ serverEnv: { SECURE_TRANSPORT: '1' } })

test('bodies travel unreadable, files and streams as they are', async ({ page, as, control }) => {
  const wire: string[] = []
  // Listens before the page is opened and keeps two entries for each matching response: the
  // request's body, or an empty text, and the answer's.
  page.on('response', async (response) => {
    const path = new URL(response.url()).pathname
    if (!path.startsWith('/api/dev/echo') && !path.startsWith('/api/dev/refuse')) return
    wire.push(response.request().postData() ?? '', await response.text())
  })
  await control.fault({ path: '/membership/funnel-event', status: 200 })
  await as(LIN)
  await page.goto('/dev/net')
  const expected = {
    普通请求: '{"caller":"林知远","body":{"complaint":"胸痛三小时"}}',
    次数用完: '次数已提示',
    上传文件: '{"size":24}',
    下载文件: '{"status":200,"text":"主诉：胸痛三小时"}',
    流式回答: '"ok":true',
  }
  for (const [name, text] of Object.entries(expected)) {
    await page.getByRole('button', { name, exact: true }).click()
    await expect(page.getByRole('status', { name })).toContainText(text)
    const offer = page.getByRole('button', { name: '先不开通' })
    // The offer lies over the page and has to be closed before the next button can be clicked.
    if (name === '次数用完') await offer.click()
  }
  // Two entries for each response, so twelve stand for six calls.
  expect(wire).toHaveLength(12)
  expect(wire.join()).not.toMatch(/胸痛|林知远|QUOTA/)
  // The backend sees the plain body again, although it wasn't readable on the wire.
  expect((await control.requests('/dev/echo')).map((call) => call.body)).toEqual([
    { complaint: '胸痛三小时' },
  ])
})

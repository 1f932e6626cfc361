/** What the HTTP client adds to a call, and whether a very fast answer keeps the page drawing. */
export default async function net({ browser, base, signIn }) {
  const context = await browser.newContext({ baseURL: base, viewport: { width: 390, height: 844 } })
  await signIn(context, base, '13800000001')
  const page = await context.newPage()
  const client = await context.newCDPSession(page)
  // Slowing the processor four times makes small costs of the client large enough to tell apart.
  await client.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  await page.goto('/dev/net')
  const measure = async (name) => {
    await page.getByRole('button', { name, exact: true }).click()
    // The status counts as finished once it holds a brace, the start of the JSON that is parsed
    // next.
    const output = page.getByRole('status', { name }).filter({ hasText: '{' })
    return JSON.parse(await output.textContent({ timeout: 60_000 }))
  }
  const calls = await measure('请求计时')
  // Only the avatar grows, to a million characters; the rest of the stored user stays, so the
  // session remains usable for the second run.
  await page.evaluate(() => {
    const user = { ...JSON.parse(localStorage.user), avatar: 'x'.repeat(1_000_000) }
    localStorage.user = JSON.stringify(user)
  })
  const heavy = await measure('请求计时')
  const frames = await measure('流式计时')
  await context.close()
  // With ours at 3 ms and alone at 2 ms this gives 1.00 ms more than 2.00 ms = 1.5 ×.
  const versus = ({ ours, alone }) =>
    `${(ours - alone).toFixed(2)} ms more than ${alone.toFixed(2)} ms = ${(ours / alone).toFixed(1)} × axios alone`
  return [
    ['client work of a call', versus(calls)],
    ['the same with a stored user of a million characters', versus(heavy)],
    [
      'frames drawn during an answer of 10,000 pieces',
      `${frames.streaming.toFixed(0)} per second = ${(frames.streaming / frames.atRest).toFixed(2)} × at rest`,
    ],
  ]
}

/*
 * Drives the page at /dev/kit to check how Markdown is rendered and how picture uploads recover
 * from a failure. The first test fills the source field again and again and compares the rendered
 * element's inner HTML; its hostile samples share one flag, window.harmed, which is read at the
 * very end. The second test chooses three files and follows the form's counter through refusal,
 * failure, retry and removal.
 */
import { expect, test } from './fixtures'

test('Markdown keeps its formats and loses whatever could do harm', async ({ page }) => {
  await page.goto('/dev/kit')
  const source = page.getByLabel('Markdown')
  const shown = page.getByTestId('rich-text')

  // What a link that leaves the site must carry. //evil.cn counts as outside although it starts
  // with a slash, so its own target and rel are replaced, while /exam keeps its _self.
  const out = 'target="_blank" rel="noopener noreferrer"'
  for (const [markdown, html] of [
    ['诊断为**“急性阑尾炎”**，~~胃炎~~', '<p>诊断为<strong>“急性阑尾炎”</strong>，<s>胃炎</s></p>'],
    ['***“重点”***见`a**b`', '<p><strong><em>“重点”</em></strong>见<code>a**b</code></p>'],
    ['第一行\n第二行<sub>2</sub>', '<p>第一行<br>\n第二行<sub>2</sub></p>'],
    ['见https://a.cn/x然后', `<p>见<a href="https://a.cn/x" ${out}>https://a.cn/x</a>然后</p>`],
    ['<a href="/exam" target="_self">考试</a>', '<p><a href="/exam" target="_self">考试</a></p>'],
    ['<a href="//evil.cn" target="x" rel="opener">x</a>', `<p><a href="//evil.cn" ${out}>x</a></p>`],
    ['甲<script>window.harmed = 1</script>乙', '<p>甲乙</p>'],
    ['<img src="/nothing.png" onerror="window.harmed = 1">', '<img src="/nothing.png">'],
    ['<a href="javascript:window.harmed = 1">乙</a>', '<p><a>乙</a></p>'],
    ['[乙](javascript:alert)', '<p>[乙](javascript:alert)</p>'],
    ['<b style="position: fixed; color: red" class="z-toast">丙</b>', '<p><b style="color: red;">丙</b></p>'],
    ['甲<svg><a href="https://evil.cn"><text>乙</text></a></svg>', '<p>甲</p>'],
    ['<form action="//evil.cn"><input name="password"></form>丁', '丁'],
  ]) {
    await source.fill(markdown!)
    // Compares what the browser serialises, so expected styles need its spelling: "color: red"
    // comes back as "color: red;".
    await expect.poll(async () => (await shown.innerHTML()).trim()).toBe(html)
  }

  // what somebody blows up stays in its own box
  await source.fill('<div style="transform: scale(40); background: red">大</div>')
  await expect(shown.locator('div')).toHaveText('大')
  const { x, y } = (await source.boundingBox())!
  // The point lies 5 pixels inside the source field. Were the enlarged div not clipped, it could
  // cover that point and be returned instead of the TEXTAREA.
  const above = await page.evaluate(([x, y]) => document.elementFromPoint(x!, y!)?.tagName, [x + 5, y + 5])
  expect(above).toBe('TEXTAREA')

  await source.fill('|项目|结果|\n|-|-|\n|血钾|3.1<br>偏低|')
  await expect(shown.getByRole('cell', { name: '3.1' })).toHaveText('3.1偏低')
  expect(await page.evaluate(() => 'harmed' in window)).toBe(false)
})

test('a picture that could not be sent stays and goes out with the next try', async ({ page }) => {
  await page.goto('/dev/kit')
  const form = page.locator('#Forms')
  const pixel = Buffer.from('R0lGODlhAQABAAAAACwAAAAAAQABAAA=', 'base64')
  const picture = (name: string, buffer = pixel) => ({ name, mimeType: 'image/gif', buffer })

  const refusal = page.waitForEvent('dialog')
  // Not awaited yet: the refusal opens a dialog, which holds up the page until it is accepted.
  const chosen = form
    .locator('input[type=file]')
    .setInputFiles([
      picture('a.gif'),
      picture('b.gif'),
      picture('大图.gif', Buffer.alloc(5 * 1024 * 1024 + 1)),
    ])
  const dialog = await refusal
  expect(dialog.message()).toBe('大图.gif 大小超过 5MB')
  await dialog.accept()
  await chosen

  await expect(form.getByText('上传中…').first()).toBeVisible()
  await expect(page.getByText('b.gif 上传失败')).toBeVisible()
  // a.gif was sent, b.gif failed and the oversized file never joined: one done, one open. The
  // retry makes it 2/9, the removal 1/9.
  await expect(form.getByText('1/9，未完成 1')).toBeVisible()
  await form.getByRole('button', { name: '上传失败，重试' }).click()
  await expect(form.getByText('2/9，未完成 0')).toBeVisible()
  await form.getByRole('button', { name: '删除' }).first().click()
  await expect(form.getByText('1/9，未完成 0')).toBeVisible()
})

/*
 * Pins down what copying and reading aloud get from a Markdown message, and how a message is cut
 * into text and picture parts.
 */
import { expect, it } from 'vitest'
import { markdownToPlainText, splitMarkdownImages } from './markdown'

// what the sanitiser does is proved in the browser: happy-dom reads markup too differently

it.each([
  [null, ''],
  [12, '12'],
  ['**要点**\n\n- 禁食\n- 补液', '要点\n\n• 禁食\n\n• 补液'],
  ['|项目|结果|\n|-|-|\n|白细胞|15.2|\n\n偏高', '项目\t结果\n白细胞\t15.2\n\n偏高'],
  ['第一行\n第二行\n\n\n\n第三行', '第一行\n第二行\n\n第三行'],
])('reads %j out as plain text', (markdown, plain) => {
  expect(markdownToPlainText(markdown)).toBe(plain)
})

it('cuts a message at its pictures', () => {
  const picture = (name: string) => `![${name}](https://a.cn/${name}.png)`
  const image = (name: string) => ({ type: 'image', alt: name, value: `https://a.cn/${name}.png` })
  const text = (value: string) => ({ type: 'text', value })
  // The line break between two pictures trims to an empty text part, while blanks after the last
  // picture leave none; a picture with an in-app address stays in the text.
  const cases: [string, unknown[]][] = [
    ['', []],
    [' 没有图片 ', [text(' 没有图片 ')]],
    [`${picture('a')}\n${picture('b')}  `, [image('a'), text(''), image('b')]],
    [`看 ${picture('a')} 这里 ![x](/x.png)`, [text('看'), image('a'), text('这里 ![x](/x.png)')]],
  ]
  for (const [message, parts] of cases) expect(splitMarkdownImages(message).parts).toEqual(parts)
})

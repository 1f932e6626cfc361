/*
 * Checks that cutting a Markdown text into blocks loses nothing: the plain text of the blocks,
 * joined by blank lines, equals that of the whole.
 */
import { expect, it } from 'vitest'
import { markdownToPlainText } from '@/lib/markdown'
import { markdownBlocks } from './markdownBlocks'

it.each([
  ['paragraphs', '第一段\n还是第一段\n\n**第二段**\n\n第三段', 3],
  ['a list with gaps', '带药：\n\n1. 阿司匹林\n\n2. 氯吡格雷\n\n   随餐\n\n按时复诊', 2],
  ['code with gaps', '```\n甲\n\n乙\n```\n\n说明\n\n```\n丙\n\n丁', 3],
  ['a table after a heading', '结果\n\n| 项目 | 值 |\n| - | - |\n| CRP | 88 |\n\n请复查', 3],
  ['a text that has only begun', '您', 1],
])('%s read the same in blocks and as a whole', (_, text, count) => {
  // In the code row the second fence never closes, so 丙 and 丁 stay one block.
  const blocks = markdownBlocks(text)
  expect(blocks).toHaveLength(count)
  expect(blocks.map(markdownToPlainText).join('\n\n')).toBe(markdownToPlainText(text))
})

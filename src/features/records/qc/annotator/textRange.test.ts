/*
 * Tests the offset arithmetic behind selecting and marking text: finding the sentence around a
 * place, widening a range and cutting a text into segments. Offsets are mostly searched for in the
 * text, and results are compared as the text they cut out, so a wrong boundary shows as a wrong
 * character.
 */
import { expect, test } from 'vitest'
import { buildTextSegments, findSentenceRange, mergeRange } from './textRange'

const TEXT = '患者3天前出现发热，体温最高39℃。咳嗽、咳痰。'

const picked = (text: string, offset: number) => {
  const range = findSentenceRange(text, offset)
  return range && text.slice(range.start, range.end)
}

// A comma ends a clause but is left out, while a full stop is kept. Offset 999 is clamped to the
// text's end, right behind the last full stop, where nothing is left to select.
test.each([
  ['inside a clause, without its comma', TEXT, TEXT.indexOf('天'), '患者3天前出现发热'],
  ['a sentence with its full stop', TEXT, TEXT.indexOf('体'), '体温最高39℃。'],
  ['behind an enumeration comma', TEXT, TEXT.lastIndexOf('咳'), '咳痰。'],
  ['a decimal point is no end', '体温 38.5℃，脉搏 96 次/分。', 5, '体温 38.5℃'],
  ['a full stop behind a figure is one', 'BP 120.\nP 80', 3, 'BP 120.'],
  ['without the blanks around it', '神清；  双肺呼吸音清  ；', 5, '双肺呼吸音清  ；'],
  ['between line breaks', '第一行\n第二行\n', 5, '第二行'],
  ['beyond the text', TEXT, 999, null],
  ['a line of blanks', '甲。\n   \n乙。', 4, null],
  ['no text', '', 0, null],
])('%s', (_, text, offset, expected) => expect(picked(text, offset)).toBe(expected))

test('a widened selection keeps its first sentence', () => {
  const first = { start: 10, end: 18 }
  expect(mergeRange(first, 3)).toEqual({ start: 3, end: 18 })
  expect(mergeRange(first, 14)).toEqual(first)
  expect(mergeRange(first, 25)).toEqual({ start: 10, end: 25 })
})

test('segments spell the text and name the marks that cover them', () => {
  const marks = [
    { id: 'a', start: 0, end: 9 },
    { id: 'b', start: 5, end: 900 },
  ]
  // The edges 0, 5, 9, 12 and 24 give four segments; the mark that ends at 900 is clamped to the
  // text's length.
  const segments = buildTextSegments(TEXT, marks, { start: 9, end: 12 })
  expect(segments.map(({ text }) => text).join('')).toBe(TEXT)
  expect(segments.map(({ ids, pending }) => ids.join('+') + (pending ? '!' : ''))).toEqual([
    'a',
    'a+b',
    'b!',
    'b',
  ])
  expect(buildTextSegments('', marks)).toEqual([{ text: '', ids: [], pending: false }])
})

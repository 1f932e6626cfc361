/*
 * Feeds phoneIn numbers with blanks, country prefixes and a label; the landline number has to give
 * null.
 */
import { expect, it } from 'vitest'
import { phoneIn } from './rules'

it.each([
  ['138 0000 0001', '13800000001'],
  ['+86 138-0000-0001', '13800000001'],
  ['0086 13800000001', '13800000001'],
  ['手机：13800000001', '13800000001'],
  ['186 0000 0001', '18600000001'],
  ['010-6500 0001', null],
])('finds the number in "%s"', (copied, number) => {
  expect(phoneIn(copied)).toBe(number)
})

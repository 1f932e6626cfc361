/*
 * Checks that a rank code in capitals, missing, empty or named like an inherited object property
 * falls back to the first rank.
 */
import { expect, test } from 'vitest'
import { RANK_GRADIENTS, RANK_ICONS, RANK_NAMES } from './ranks'

test('a code that nobody knows is the first rank, never an empty badge', () => {
  for (const code of ['constructor', '', null, undefined, 'YI_SHI'])
    expect([RANK_ICONS(code), RANK_NAMES(code)]).toEqual(['🌱', '医徒'])
  expect(RANK_GRADIENTS('constructor')).toBe(RANK_GRADIENTS('yi_tu'))
})

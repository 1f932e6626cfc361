/*
 * Checks the grouping of categories by letter and the count of locked questions on small lists
 * made by hand.
 */
import { expect, it } from 'vitest'
import { groupCategoriesByLetter, lockedCountOf, stripCodePrefix } from './categories'

const category = (code: string, name: string, count: number) => ({ id: `${code}-${name}`, code, name, count })

it('groups the parts of a field under its letter, and the rest at the end', () => {
  // `A` has no questions, so it lends its name but is no `domain`, and the 5 come from `A01`.
  // `A02` and `C` are empty and drop out. `B01` is read from the name, as its code is empty.
  const groups = groupCategoriesByLetter([
    category('', '1 综合', 3),
    category('A', 'A 内科学', 0),
    category('A01', 'A01、心血管', 5),
    category('A02', 'A02 呼吸', 0),
    category('', 'B01 普外科', 2),
    category('C', 'C', 0),
  ])
  expect(groups.map(({ letter, name, count, domain }) => [letter, name, count, domain])).toEqual([
    ['A', '内科学', 5, null],
    ['#', '其他分类', 3, null],
    ['B', 'B', 2, null],
  ])
  expect(groups[0]?.subs.map(({ displayName }) => displayName)).toEqual(['心血管'])
  expect(stripCodePrefix('A', 'A')).toBe('A')
})

it('locks what lies beyond the free questions', () => {
  // 30 less the usual 10 leaves 20.
  expect(lockedCountOf({ count: 30 })).toBe(20)
  expect(lockedCountOf({ count: 30, free_limit: -1 })).toBe(0)
  expect(lockedCountOf({ count: 3 })).toBe(0)
  expect(lockedCountOf({ count: 30, locked_count: 0 })).toBe(0)
})

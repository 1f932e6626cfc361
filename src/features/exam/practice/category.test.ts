/*
 * Checks how a saved position turns into the last question reached and whether the category is
 * finished.
 */
import { expect, it } from 'vitest'
import { stopOf } from './category'

/**
 * "A" is not among the categories, so the default limit of 10 applies to it: position 25 would be
 * question 26 but is capped at 10.
 */
const bank = {
  default_free_limit: 10,
  categories: [
    { id: 'free', name: '', count: 40, free_limit: -1 },
    { id: 'two', name: '', count: 40, free_limit: 2 },
  ],
}

it.each([
  ['inside the free part', 'A', 3, 40, { last: 4, finished: false }],
  ['beyond the free part, as after a membership', 'A', 25, 40, { last: 10, finished: true }],
  ['without a limit', 'free', 25, 40, { last: 26, finished: false }],
  ['at the end', 'free', 39, 40, { last: 40, finished: true }],
  ['under a limit of its own', 'two', 1, 40, { last: 2, finished: true }],
  ['of a total that is unknown', 'A', 9, 0, { last: 10, finished: false }],
])('tells where somebody stopped %s', (_, category_id, position, total, stop) => {
  expect(stopOf({ category_id, position, total }, bank)).toEqual(stop)
})

/*
 * Checks the reached and the highest possible score of a scale on one set of mixed items.
 */
import { expect, it } from 'vitest'
import { scaleScore } from './scales'

const options = (...scores: (number | undefined)[]) =>
  scores.map((score) => ({ label: String(score), score }))

it('adds up chosen options, negative and missing points included', () => {
  const items = [
    { label: '单选', options: options(0, 1, 2, 3) },
    { label: '多选', multi: true, options: options(-1, 2, undefined) },
    { label: '扣分', options: options(-2, -1) },
    { label: '没有选项' },
  ]
  // The most is 3 + 2 − 1 + 0: best single option, positive points of the multiple choice, least
  // deduction, no options.
  expect(scaleScore(items, [])).toEqual({ total: 0, most: 4 })
  // 3, then 2 − 1 + 0, then −2 make 2.
  expect(scaleScore(items, [3, [1, 0, 2], 0])).toEqual({ total: 2, most: 4 })
})

/*
 * Checks how evaluation scores become whole points, band labels and a list of dimensions.
 * Fractions and points out of 100 go through the same functions, and the list is built from data
 * with and without its own names.
 */
import { expect, it } from 'vitest'
import { toEvalDimensionList, toPercentScore, totalScoreBand } from './scores'

const USUAL = [
  { key: 'logical_flow', name: '问诊逻辑性' },
  { key: 'accuracy', name: '准确性' },
]

// The band is taken before rounding up: 59.2 shows as 60 but stays below the pass band. 0.07 × 100
// comes out slightly above 7 in floating point and must not become 8.
it.each([
  [0.55, 55, '待改进'],
  [0.6, 60, '及格'],
  [0.07, 7, '待改进'],
  [0.85, 85, '良好'],
  [1, 100, '优秀'],
  [59, 59, '待改进'],
  [59.2, 60, '待改进'],
  [72.2, 73, '中等'],
  [null, 0, '待改进'],
])('a total of %s shows as %i, %s', (total, points, band) => {
  expect([toPercentScore(total), totalScoreBand(total).label]).toEqual([points, band])
})

it('takes the dimensions from the data, in the order of the data', () => {
  const data = {
    dimensions_meta: [
      { key: 'empathy', name: '' },
      { key: 'gone', name: '缺失' },
      { key: 'plan', name: '诊疗计划' },
    ],
    plan: { score: 72.2, comment: '欠随访安排' },
    empathy: { score: null },
    logical_flow: { score: 90 },
  }
  // "gone" has a name but no result, "logical_flow" a result but no name in the data, so both drop
  // out.
  expect(toEvalDimensionList(data, USUAL)).toEqual([
    { key: 'empathy', title: 'empathy', score: 0, comment: '' },
    { key: 'plan', title: '诊疗计划', score: 73, comment: '欠随访安排' },
  ])
  expect(toEvalDimensionList({ ...data, dimensions_meta: [] }, USUAL).map(({ title }) => title)).toEqual([
    '问诊逻辑性',
  ])
  expect(toEvalDimensionList(null, USUAL)).toEqual([])
})

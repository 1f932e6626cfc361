/*
 * Checks how answers are printed and how an evaluation is broken into dimensions and lists.
 * Answers go through rowsOf and printedAnswer together, so the cases cover the pair and not either
 * one alone.
 */
import { expect, it } from 'vitest'
import { printedAnswer, rowsOf } from './answers'
import { dimensionRows, listGroups } from './evaluation'

// Expected letters follow an option's place in the list, not its stored key: C is listed first in
// the shuffled case and so prints as A.
it.each<[string, unknown[] | undefined, string, unknown, string[]]>([
  ['labelled options', ['A. 甲', 'B. 乙'], 'single_choice', 'b', ['B']],
  [
    'options whose keys were shuffled',
    [
      { key: 'C', value: '丙' },
      { key: 'A', value: '甲' },
    ],
    'single',
    'C',
    ['A'],
  ],
  ['options that only begin with a letter', ['E. coli', 'B 超'], 'multiple_choice', ['A', 'B'], ['A', 'B']],
  ['a judgement', undefined, 'true_false', ['B'], ['B']],
  ['blanks', undefined, 'fill_blank', ['pH 7.4', ''], ['pH 7.4', '（空）']],
  ['a key with equals', undefined, 'fill_blank', ['华法林|warfarin'], ['华法林 / warfarin']],
  ['nothing', ['A. 甲'], 'single_choice', undefined, []],
])('prints the answer to %s', (_name, options, type, answer, printed) =>
  expect(printedAnswer(answer, rowsOf({ type, options }))).toEqual(printed),
)

it('finds dimensions and lists in an evaluation', () => {
  // Mixes usable entries with ones that must vanish: a bare number, an object without score or
  // comment, an empty list and blank items among the strengths.
  const evaluation = {
    dimensions_meta: [{ key: 'logical_flow', name: '条理' }, { key: 'tact' }],
    total_score: 80,
    logical_flow: { score: 72, comment: '好' },
    content_accuracy: { score: '9' },
    tact: { comment: '有礼貌' },
    inquiry_review: { key_hit: 3 },
    strengths: ['问得细', '', null, {}],
    knowledge_points: [{ point: '房颤', correct: 3, total: 6, mastery: 0.5 }],
    error_analysis: [{ question_id: 12, reason: '看错', suggestion: '再读' }],
    weak_areas: [{ area: '心电图', description: '弱' }],
    key_issues: [],
  }
  // The name that comes with the evaluation beats the built-in label, and the text '9' is no
  // number, so that score is null.
  expect(dimensionRows(evaluation)).toEqual([
    { key: 'logical_flow', label: '条理', score: 72, comment: '好' },
    { key: 'content_accuracy', label: '内容准确性', score: null, comment: '' },
    { key: 'tact', label: 'tact', score: null, comment: '有礼貌' },
  ])
  // Groups come in the fixed order of the module: weak_areas moves ahead of error_analysis, and
  // knowledge_points goes last though it stands before both above.
  expect(listGroups(evaluation).map(({ key, items }) => [key, items])).toEqual([
    ['strengths', [{ body: '问得细' }]],
    ['weak_areas', [{ title: '心电图', body: '弱' }]],
    ['error_analysis', [{ title: '第 12 题', body: '看错', advice: '再读' }]],
    ['knowledge_points', [{ title: '房颤', count: '3/6', mastery: 50 }]],
  ])
})

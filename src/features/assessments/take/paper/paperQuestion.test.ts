/*
 * Pins down the single shape that paper questions of differing origin are brought into, and the
 * test for a complete answer that builds on it. The later cases normalize first and then ask, so
 * they depend on both functions.
 */
import { expect, it } from 'vitest'
import type { PaperItem } from '@/api/assessment'
import { isQuestionAnswered, normalizePaperQuestion } from './paperQuestion'

const normal = (question: PaperItem, position = 0) => normalizePaperQuestion(question, position)

it('gives every question one shape', () => {
  expect(normal({ type: 'single', question: '甲？' }, 4)).toMatchObject({
    id: 'q_4',
    question_type: 'single_choice',
    score: 5,
    content: '甲？',
  })
  expect(normal({ type: 'fill_blank' }).score).toBe(10)
  // Only one sub-question brings positive points, yet the sum is 12, so default points are filled
  // in for the others.
  const stem = normal({ type: 'shared_stem', sub_questions: [{ points: 2 }, {}, { points: 0 }] })
  expect(stem.score).toBe(12)
  // Sub-questions are numbered from 1, while a question without an id takes its position as given,
  // q_4 for 4.
  expect(stem.sub_questions!.map(({ id }) => id)).toEqual(['sq1', 'sq2', 'sq3'])
  expect(normal({ type: 'shared_stem' }).score).toBe(5)
})

// A leading letter is removed as a label only if the letters fit the order of the list. "E. coli"
// and a pair that both begin with B stay whole and get new letters.
it.each([
  [
    ['A. 甲', 'B.乙'],
    ['A 甲', 'B 乙'],
  ],
  [
    ['甲', '乙', '丙'],
    ['A 甲', 'B 乙', 'C 丙'],
  ],
  [
    ['E. coli', 'S. aureus'],
    ['A E. coli', 'B S. aureus'],
  ],
  [
    ['B. fragilis', 'B. 乙'],
    ['A B. fragilis', 'B B. 乙'],
  ],
  [
    [{ text: '甲' }, { key: 'D', value: '乙' }],
    ['A 甲', 'D 乙'],
  ],
])('reads the options %j', (options, expected) => {
  expect(normal({ type: 'single', options }).options.map(({ key, value }) => `${key} ${value}`)).toEqual(
    expected,
  )
})

// What counts depends on the type: a true_false answer of 'x' is none, while one filled blank out
// of two is enough.
it.each([
  ['single_choice', 'A', true],
  ['multiple_choice', [], false],
  ['true_false', 'x', false],
  ['true_false', ['B'], true],
  ['fill_blank', [' ', ''], false],
  ['fill_blank', ['', '铁'], true],
  ['essay', '  ', false],
])('knows whether a %s with %j is answered', (question_type, answer, answered) => {
  expect(isQuestionAnswered(normal({ id: 1, question_type }), { 1: answer })).toBe(answered)
})

// Answers to sub-questions are kept under the stem's id and their own, joined by a colon, as in
// s:sq1.
it('counts a shared stem only with all its sub-questions', () => {
  const stem = normal({ id: 's', type: 'shared_stem', sub_questions: [{}, { type: 'multiple' }] })
  expect(isQuestionAnswered(stem, { 's:sq1': 'A' })).toBe(false)
  expect(isQuestionAnswered(stem, { 's:sq1': 'A', 's:sq2': ['B'] })).toBe(true)
})

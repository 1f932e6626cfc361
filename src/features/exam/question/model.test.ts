/*
 * Checks the shapes in which answers are read, sent and printed.
 */
import { expect, it } from 'vitest'
import { answerFor, buildAnswerEntries, formatAnswerText } from './model'

it('sends one entry for each sub-question, answered or not, and none for their parent', () => {
  // The second sub-question has no id and is named "sq2" after its place.
  const question = { id: 12, type: 'shared_stem', sub_questions: [{ id: 'a' }, {}] }
  expect(buildAnswerEntries(question, { 12: { a: ['B'] } })).toEqual([
    { question_id: '12:a', answer: ['B'] },
    { question_id: '12:sq2', answer: [] },
  ])
  expect(buildAnswerEntries(question, {})).toHaveLength(2)
})

it('gives each type the shape of its answer', () => {
  // A stored value of the wrong shape gives way to the empty one of its type; only the text of a
  // gap is wrapped in an array instead.
  const shown = (type: string, stored?: unknown) => answerFor({ id: 1, type }, { 1: stored })
  expect(shown('essay', ['x'])).toBe('')
  expect(shown('fill_blank', 'x')).toEqual(['x'])
  expect(shown('shared_stem', ['A'])).toEqual({})
  expect(shown('multiple', 'A')).toEqual([])
  // Nothing is stored here, so these are the empty answers that a submission carries.
  const sent = (type: string) => buildAnswerEntries({ id: 1, type }, {})[0]?.answer
  expect([sent('essay'), sent('multiple')]).toEqual(['', []])
})

it('prints answers', () => {
  expect(formatAnswerText(['b'], 'true_false')).toBe('错误')
  expect(formatAnswerText(['A', 'C'], 'multiple')).toBe('A, C')
  expect(formatAnswerText(null, 'single')).toBe('')
})

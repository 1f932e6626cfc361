/*
 * Taps and types in a mounted ExamQuestion and checks the answers it emits, for multiple choice,
 * gaps and sub-questions.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { Question } from '@/api/exam'
import ExamQuestion from './ExamQuestion.vue'

/** Shows a question as a page does: what it reports comes back as its answer. */
function show(question: Partial<Question>, props = {}) {
  const wrapper = mount(ExamQuestion, {
    props: {
      question: { id: 1, ...question },
      ...props,
      // Without this feedback each tap would start from the old answer, and the sequences below
      // could not build up.
      onAnswer: (answer: unknown) => wrapper.setProps({ answer }),
    },
  })
  // Takes the first button that contains the text.
  const tap = (text: string) =>
    wrapper
      .findAll('button')
      .find((button) => button.text().includes(text))!
      .trigger('click')
  return { wrapper, tap, answers: () => wrapper.emitted('answer')?.map(([answer]) => answer) }
}

it('keeps the letters in the order in which they were ticked, and takes them back', async () => {
  const { tap, answers } = show({ type: 'multiple', options: ['A. 甲', 'B. 乙', 'C. 丙', '以上都是'] })
  for (const text of ['丙', '甲', '丙', '以上都是']) await tap(text)
  // The second tap on 丙 removes C and leaves A. An option without a letter is reported by its
  // whole text.
  expect(answers()).toEqual([['C'], ['C', 'A'], ['A'], ['A', '以上都是']])
})

it('gives every gap a place in the answer', async () => {
  // The stored plain text fills the first gap. The answer has two entries: the run of only two
  // underscores gets no place.
  const { wrapper, answers } = show({ type: 'fill_blank', content: '先___后______，不是__' }, { answer: 'x' })
  const [first, second] = wrapper.findAll('input')
  expect(first?.element.value).toBe('x')
  await second!.setValue('y')
  expect(answers()).toEqual([['x', 'y']])
})

it('holds exactly the sub-questions that are answered', async () => {
  const sub_questions = [
    { id: 'a', type: 'true_false' },
    { type: 'multiple', options: ['A. 甲', 'B. 乙'] },
  ]
  const { tap, answers } = show({ type: 'shared_stem', sub_questions })
  for (const text of ['乙', '错误', '乙']) await tap(text)
  expect(answers()).toEqual([{ sq2: ['B'] }, { sq2: ['B'], a: ['B'] }, { a: ['B'] }])
})

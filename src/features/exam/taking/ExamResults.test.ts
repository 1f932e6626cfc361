/*
 * Mounts the results view and checks the totals it renders, from a rounded score to an empty
 * paper.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import ExamResults from './ExamResults.vue'

const single = (is_correct: boolean) => ({ question_type: 'single', is_correct })
const essay = { question_type: 'essay', is_correct: true }

// In the second row the essays raise the correct count to 3, yet the rate is 1 of 2 choice
// questions, 50%.
it.each([
  [89.5, [single(true), single(false), single(false)], ['90/ 100👍 良好', '正确1错误2准确率34%']],
  [
    undefined,
    [single(true), single(false), essay, essay],
    ['0/ 100💪 待改进', '正确3错误1问答题2选择题准确率50%'],
  ],
  [0, [], ['0/ 100💪 待改进', '正确0错误0准确率0%']],
])('sums up a paper of %s points', (score, answer_details, [head, tiles]) => {
  const text = mount(ExamResults, { props: { score, exam: { answer_details } } })
    .text()
    .replaceAll(/\s*\n\s*|(?<=\S) (?=[👍💪])/gu, '')
  expect(text).toContain(head)
  expect(text).toContain(tiles)
  expect(text.includes('逐题讲解')).toBe(answer_details.length > 0)
})

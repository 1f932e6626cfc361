/*
 * Pins down how exam answers are counted and how scores are summed up, mostly at the values where
 * rounding or a missing entry matters.
 */
import { expect, it } from 'vitest'
import type { AnswerDetail } from '@/api/exam'
import { countAnswers, summarise } from './figures'

const detail = (question_type: string, is_correct?: boolean): AnswerDetail => ({ question_type, is_correct })

it('never counts a written answer as a right choice', () => {
  const details = [detail('single', true), detail('single', false), detail('essay', true), detail('essay')]
  // Accuracy looks at the two keyed answers only: one of them is right, so 50, although "right"
  // also includes the essay.
  expect(countAnswers(details)).toEqual({ right: 2, wrong: 1, written: 2, keyed: 2, accuracy: 50 })
  expect(countAnswers([detail('essay', true)]).accuracy).toBe(0)
  const [right, wrong] = [detail('single', true), detail('single', false)]
  expect(
    [countAnswers([right, wrong, wrong]), countAnswers([right, right, wrong])].map((one) => one.accuracy),
  ).toEqual([33, 67])
})

it('rounds the average to the nearest and the best score up', () => {
  const papers = (...scores: (number | null)[]) => scores.map((score, id) => ({ id, title: '', score }))
  expect(summarise([])).toEqual({ average: '--', best: '--' })
  expect(summarise(papers(80, 85))).toEqual({ average: 83, best: 85 })
  // A null score counts as 0 in the average: 92.3 / 2 = 46.15, so 46.
  expect(summarise(papers(null, 92.3))).toEqual({ average: 46, best: 93 })
})

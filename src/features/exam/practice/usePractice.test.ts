/*
 * Drives usePractice against a faked question bank, without a page. The fake serves pages as the
 * server would, with a free part and a locked rest, and the tests then look at the stage, the
 * current question and the counters. Two of them hold a reply back to see what happens when the
 * reader moves on or taps again meanwhile.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { examAPI, type BankQuestionPage, type GradedAnswer } from '@/api/exam'
import { inSetup } from '@/ui/testing'
import { usePractice } from './usePractice'

const spies = () => ({
  questions: vi.spyOn(examAPI, 'getQuestionBankQuestions'),
  grade: vi.spyOn(examAPI, 'gradeQuestionBankPractice'),
})
/**
 * The first call gives the variables their types; they are assigned again before each test.
 */
let { questions, grade } = spies()
beforeEach(() => void ({ questions, grade } = spies()))

/** The bank holds `total` questions, of which `open` may be seen. */
function bank(total: number, open = total) {
  // With 30 questions of which 10 are open, page 2 begins at 10, so its length is 0 and 20 are
  // reported as locked. Ids equal the place plus 1.
  questions.mockImplementation(async ({ page = 1, page_size = 10 } = {}) => {
    const begin = (page - 1) * page_size
    const length = Math.max(0, Math.min(page_size, open - begin))
    return {
      success: true,
      items: Array.from({ length }, (_, place) => ({ id: begin + place + 1, type: 'single' })),
      total,
      total_pages: Math.ceil(open / page_size),
      free_limit: open < total ? open : -1,
      locked_count: total - open,
    } as BankQuestionPage
  })
}

async function practise(resume = 0, categoryId = 'A') {
  const { result } = inSetup(() => usePractice({ categoryId, tags: [], resume }))
  await flushPromises()
  return result
}

// Resuming at 23 loads page 3 first and shows id 24. With only 22 questions left, 25 is pulled
// back to place 21, the last one, hence id 22 and "21 / 22".
it.each([
  ['inside a later page', 30, 30, 23, 'question', 24, '23 / 30'],
  ['where the free part ends', 30, 10, 10, 'wall', undefined, '10 / 10'],
  ['beyond a category that has become shorter', 22, 22, 25, 'question', 22, '21 / 22'],
  ['at the end', 30, 30, 30, 'done', undefined, '30 / 30'],
  ['in an empty category', 0, 0, 0, 'done', undefined, '0 / 0'],
])('begins %s', async (_, total, open, resume, stage, id, counter) => {
  bank(total, open)
  const practice = await practise(resume)
  expect([practice.stage, practice.question?.id, `${practice.answered} / ${practice.reachable}`]).toEqual([
    stage,
    id,
    counter,
  ])
})

it('keeps what a grading told with its question, wherever the reader has gone meanwhile', async () => {
  bank(5)
  const practice = await practise()
  practice.answer = ['A']
  // Lets the test decide when the grading arrives: here only after the reader has moved to
  // question 2, which must stay without a result.
  let answer!: (reply: GradedAnswer) => void
  grade.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  void practice.submit()
  await practice.next()
  answer({ success: true, is_correct: true } as GradedAnswer)
  await flushPromises()
  expect([practice.question?.id, practice.result, practice.answer]).toEqual([2, null, undefined])
  practice.previous()
  expect([practice.result?.is_correct, practice.answer, practice.answered]).toEqual([true, ['A'], 1])
})

it('skips no question when "next" is tapped twice while the next page is on its way', async () => {
  bank(30)
  const practice = await practise(7)
  let come!: () => void
  // Keeps the working fake, so that the delayed one can still answer with the real page once
  // `come` is called.
  const page = questions.getMockImplementation()!
  questions.mockImplementation((query) => new Promise((resolve) => (come = () => resolve(page(query)))))
  // From place 7 this goes to 8, which is two before the end of the first ten and starts the
  // loading of page 2; the next call reaches 9, the last loaded place.
  await practice.next()
  await practice.next()
  const taps = [practice.next(), practice.next()]
  expect(practice.question?.id).toBe(10)
  come()
  await Promise.all(taps)
  expect(practice.question?.id).toBe(11)
  // One request for each page: the taps waited for the page already on its way.
  expect(questions).toHaveBeenCalledTimes(2)
})

it('tells a refused tag from a lost connection', async () => {
  questions.mockRejectedValue({ response: { status: 403 } })
  // The same 403 means "members" only for a tag; an ordinary category stays at "loading".
  expect((await practise(0, 'tag:心电图')).stage).toBe('members')
  expect((await practise(0, 'A')).stage).toBe('loading')
})

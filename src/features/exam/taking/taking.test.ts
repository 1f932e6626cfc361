/*
 * Follows a paper from its draft through the sitting to the handing in. Fake timers drive the
 * clock and the age of drafts, and the exam API consists of three mocks. `sit` puts the teardown
 * of its sitting into `leave`, which runs after each test while the timers are still fake.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ExamPaper } from '@/api/exam'
import { local } from '@/lib/storage'
import { store } from '@/store'
import { inSetup } from '@/ui/testing'
import { draftOf, resumeHints } from './drafts'
import { sendPaper } from './sendPaper'
import { useSitting, type AnswerSheet } from './useSitting'

/**
 * `vi.mock` is hoisted above the imports, so the object that its factory returns has to be hoisted
 * too.
 */
const api = vi.hoisted(() => ({
  submitAvailableExam: vi.fn(),
  getExamSubmissions: vi.fn(),
  getSubmissionDetail: vi.fn(),
}))
vi.mock('@/api/exam', () => ({ examAPI: api }))

const paper: ExamPaper = {
  id: 'p1',
  title: '冲刺卷',
  total_questions: 10,
  submissions_count: 1,
  questions: [
    { id: 'q1', type: 'single' },
    { id: 'q2', type: 'single' },
  ],
}
const graded = { score: 50, answer_details: [] }

beforeEach(() => {
  localStorage.clear()
  store.$patch({ user: { id: 'u1', name: '魏然', type: 'user' } })
  vi.useFakeTimers()
})
let leave = () => {}
afterEach(() => {
  leave()
  vi.useRealTimers()
  vi.clearAllMocks()
})

function sit(send: (sheet: AnswerSheet) => Promise<typeof graded>, seconds?: number) {
  const { result, leave: end } = inSetup(() => useSitting(paper, { seconds, send }))
  leave = end
  return result
}

it('keeps what was begun for a week, for this user and this paper', () => {
  const draft = draftOf(paper)
  // The empty list for q2 isn't counted, which leaves 1 answered, and index 4 becomes question 5.
  draft.keep({ q1: ['A'], q2: [] }, 4)
  expect(draft.read()).toMatchObject({ answers: { q1: ['A'] }, currentQuestionIndex: 4 })
  expect(resumeHints()).toEqual(new Map([['p1', { answeredCount: 1, nextNo: 5 }]]))
  // The storage keys carry the user's id, so u2 sees nothing of u1's draft.
  store.$patch({ user: { id: 'u2', name: '程一', type: 'user' } })
  expect(resumeHints().size).toBe(0)
  store.$patch({ user: { id: 'u1', name: '魏然', type: 'user' } })
  // Eight days exceed the seven that a draft is kept. Reading it also removes it, which is why no
  // key remains.
  vi.advanceTimersByTime(8 * 24 * 3_600_000)
  expect([draft.read(), resumeHints().size, local.keys('exam_answer').length]).toEqual([null, 0, 0])
  // A position past the first question is enough for a draft, even without answers.
  draft.keep({}, 3)
  expect(draft.read()).not.toBeNull()
  // Back at the first question with only an empty answer nothing is begun, so `keep` removes the
  // stored draft.
  draft.keep({ q1: [] }, 0)
  expect(local.keys('exam_answer')).toEqual([])
})

it('hands in by itself when the time is up, and tries again until that is done', async () => {
  const send = vi.fn<(sheet: AnswerSheet) => Promise<typeof graded>>()
  send.mockRejectedValueOnce(new Error('offline')).mockResolvedValue(graded)
  const sitting = sit(send, 600)
  sitting.answer(paper.questions![0]!, ['B'])
  await vi.advanceTimersByTimeAsync(540_000)
  expect([sitting.left, send.mock.calls.length]).toEqual([60, 0])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(send).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(send).toHaveBeenCalledTimes(2)
  // The clock ends at 600 seconds and the first try fails; the pause of 5 seconds before the
  // second makes 605.
  expect(send).toHaveBeenLastCalledWith({
    answers: [
      { question_id: 'q1', answer: ['B'] },
      { question_id: 'q2', answer: [] },
    ],
    spent: 605,
    timedOut: true,
  })
  expect(sitting.result).toEqual(graded)
})

it('sends once however often it is told to', async () => {
  const send = vi.fn(() => Promise.resolve(graded))
  const sitting = sit(send)
  // The second call gets the promise of the delivery under way; the later one finds a result and
  // sends nothing.
  await Promise.all([sitting.handIn(), sitting.handIn()])
  await sitting.handIn()
  expect(send).toHaveBeenCalledTimes(1)
})

it('lets a paper that was sent in time arrive, whatever the clock says meanwhile', async () => {
  let answer: (result: typeof graded) => void = () => {}
  const send = vi.fn(() => new Promise<typeof graded>((resolve) => (answer = resolve)))
  const sitting = sit(send, 60)
  void sitting.handIn()
  // The clock runs out at 60 seconds while the send is pending. It waits for that send, then finds
  // a result and doesn't send again.
  await vi.advanceTimersByTimeAsync(70_000)
  answer(graded)
  await flushPromises()
  expect([sitting.result, send.mock.calls.length]).toEqual([graded, 1])
})

it('looks for an attempt whose answer was lost before it sends another, and counts it for a guest', async () => {
  store.$patch({ user: { id: 'guest_1', name: '体验用户', type: 'guest' }, guestExamCount: 1 })
  const sheet = { answers: [], spent: 5, timedOut: false }
  const send = sendPaper(paper, false)
  // An error without a status makes the next call look for the attempt first.
  api.submitAvailableExam.mockRejectedValueOnce(new Error('no answer'))
  await expect(send(sheet)).rejects.toThrow()
  // Two attempts against the paper's count of 1 show that the lost one was stored. The newest by
  // date is s2, though it is listed last.
  api.getExamSubmissions.mockResolvedValue({
    data: [
      { id: 's1', submitted_at: '2026-01-01T08:00:00Z' },
      { id: 's2', submitted_at: '2026-01-02T08:00:00Z' },
    ],
  })
  api.getSubmissionDetail.mockResolvedValue({ success: true, data: graded })
  expect(await send(sheet)).toEqual({ result: graded, submission_id: 's2' })
  expect(api.submitAvailableExam).toHaveBeenCalledTimes(1)
  expect(api.getSubmissionDetail).toHaveBeenCalledWith('s2')
  // Two calls, but only the one that succeeded counts: 1 becomes 2.
  expect(store.guestExamCount).toBe(2)
})

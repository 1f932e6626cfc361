/*
 * Drives the composable with fake timers and mocked APIs, so that minutes of waiting for an
 * evaluation pass at once. The cases follow a score from pending to its arrival, count the looks
 * at a slow evaluation, and check that some statuses cause no look at all. Each case sets its own
 * getDetail answer, while getTask is reset before every one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { EvaluationTask } from '@/api/evaluationTask'
import { showToast } from '@/ui/toast'
import { inSetup } from '@/ui/testing'
import { useConsultationDetail } from './useConsultationDetail'

/**
 * vi.mock is moved above the imports, so its factories can only use variables that vi.hoisted
 * creates just as early.
 */
const { getDetail, getTask } = vi.hoisted(() => ({ getDetail: vi.fn(), getTask: vi.fn() }))
vi.mock('@/api/consultation', () => ({ consultationAPI: { getDetail } }))
vi.mock('@/api/evaluationTask', () => ({ evaluationTaskAPI: { getTaskByTarget: getTask } }))
vi.mock('@/ui/toast')

beforeEach(() => {
  vi.useFakeTimers()
  // The call counts below are exact, so calls and queued answers of an earlier case must not
  // remain.
  getTask.mockReset()
})
afterEach(() => void vi.useRealTimers())

const ENDED = { id: 'c1', status: 'ended', ai_score: null }
const answer = (status: EvaluationTask['status']) => ({ success: true, data: { status } })

it('follows the evaluation until its score is there, and keeps what an expert said meanwhile', async () => {
  getDetail.mockResolvedValue({ success: true, data: ENDED })
  getTask.mockResolvedValue(answer('pending'))
  const { result } = inSetup(() => useConsultationDetail('c1'))
  // Advancing by 0 lets the mocked promises settle: the record loads and the first look at the
  // task follows.
  await vi.advanceTimersByTimeAsync(0)
  result.keepExpertEvaluation({ success: true, manual_evaluation: { score: 88, comment: '思路清楚' } })
  expect(result.task.status).toBe('pending')

  // The next look gets 'evaluating' and every later one 'completed'.
  getTask.mockResolvedValueOnce(answer('evaluating')).mockResolvedValue(answer('completed'))
  await vi.advanceTimersByTimeAsync(2000)
  expect(result.task.status).toBe('evaluating')

  // the score is lost on its way once: it stays awaited, and the page keeps its content
  getDetail.mockRejectedValueOnce(new Error('offline'))
  // The task is completed by now, but reloading the record fails. The shown status therefore stays
  // at 'evaluating', and the next step tries again.
  await vi.advanceTimersByTimeAsync(2000)
  expect([result.task.status, result.stored.state.error]).toEqual(['evaluating', ''])
  expect(showToast).not.toHaveBeenCalled()

  getDetail.mockResolvedValue({ success: true, data: { ...ENDED, ai_score: 91 } })
  await vi.advanceTimersByTimeAsync(2000)
  expect(result.record.value).toMatchObject({ ai_score: 91, manual_score: 88, manual_comment: '思路清楚' })
  expect(showToast).toHaveBeenCalledExactlyOnceWith('AI评价已完成', 'success')
  // With the score there the looks must end, so nine more seconds may not raise this count.
  const asked = getTask.mock.calls.length
  await vi.advanceTimersByTimeAsync(9000)
  expect(getTask).toHaveBeenCalledTimes(asked)
})

it('gives a slow evaluation 60 looks, and none after the page was left', async () => {
  getDetail.mockResolvedValue({ success: true, data: ENDED })
  getTask.mockResolvedValue(answer('pending'))
  const first = inSetup(() => useConsultationDetail('c1'))
  await vi.advanceTimersByTimeAsync(300_000)
  // One look comes at once and 60 repeats follow. Five minutes would leave time for more if the
  // following did not stop by itself, and the status remains 'pending'.
  expect(getTask).toHaveBeenCalledTimes(1 + 60)
  expect(first.result.task.status).toBe('pending')

  // The first instance has used up its looks, so the calls counted from here belong to the second:
  // three within three seconds, and none in the nine after leaving.
  getTask.mockClear()
  const second = inSetup(() => useConsultationDetail('c1'))
  await vi.advanceTimersByTimeAsync(3000)
  second.leave()
  await vi.advanceTimersByTimeAsync(9000)
  expect(getTask).toHaveBeenCalledTimes(3)
})

it.each(['auto_ended', 'in_progress'])('expects no score of a consultation that is %s', async (status) => {
  getDetail.mockResolvedValue({ success: true, data: { ...ENDED, status } })
  inSetup(() => useConsultationDetail('c1'))
  await vi.advanceTimersByTimeAsync(3000)
  expect(getTask).not.toHaveBeenCalled()
})

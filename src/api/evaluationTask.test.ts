/*
 * Runs the polling of a task against scripted replies and a fake clock. A row of the table gives
 * the reply to each attempt, the callbacks expected in order, the final status and the
 * milliseconds waited, so that messages, result and pacing are checked together.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { evaluationTaskAPI, type EvaluationTask } from './evaluationTask'

/**
 * `vi.mock` is hoisted above the imports, so the mock it hands out has to be made in `vi.hoisted`;
 * a plain const would not exist yet when the factory runs.
 */
const { get } = vi.hoisted(() => ({ get: vi.fn() }))
vi.mock('@/net/http', () => ({ request: { get } }))

beforeEach(() => void vi.useFakeTimers())

const task = (status: EvaluationTask['status'], error_message = '') => ({
  success: true,
  data: { status, error_message },
})

it.each([
  ['done at once', [task('completed')], ['progress', 'complete'], 'completed', 0],
  [
    'done later',
    [{ success: false }, task('pending'), task('completed')],
    ['progress', 'progress', 'complete'],
    'completed',
    4000,
  ],
  ['failed', [task('failed')], ['progress', 'AI评价失败'], 'failed', 0],
  ['failed with a reason', [task('failed', '超载')], ['progress', '超载'], 'failed', 0],
  [
    'never done',
    [task('pending'), task('pending'), task('pending')],
    ['progress', 'progress', 'progress', '轮询超时'],
    undefined,
    4000,
  ],
  ['never known', [{ success: false }, {}, { success: true }], [], undefined, 4000],
  ['refused', [task('pending'), new Error('403')], ['progress', '403'], undefined, 2000],
])('polls a task: %s', async (_, replies, told, status, waited) => {
  // Drops the calls counted and the replies left over from the row before; otherwise the count of
  // calls below would add up over the rows.
  get.mockReset()
  for (const reply of replies)
    get.mockImplementationOnce(async () => {
      // Inside an async function a throw becomes a rejected promise, as a refused request would
      // give.
      if (reply instanceof Error) throw reply
      return reply
    })
  const events: string[] = []
  const start = Date.now()
  const ended = evaluationTaskAPI.pollTaskStatus('consultation', 5, {
    maxAttempts: 3,
    onProgress: () => events.push('progress'),
    onComplete: () => events.push('complete'),
    onError: (error) => events.push((error as Error).message),
  })
  // Has to come before `ended` is awaited: the poll sleeps on fake timers, and without this
  // nothing would wake it.
  await vi.runAllTimersAsync()
  expect((await ended)?.status).toBe(status)
  expect(events).toEqual(told)
  expect(get).toHaveBeenCalledTimes(replies.length)
  // The fake timers move `Date` too, so the difference is exact: three attempts have two waits of
  // 2000 between them, which makes 4000.
  expect(Date.now() - start).toBe(waited)
})

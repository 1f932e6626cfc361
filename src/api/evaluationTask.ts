/*
 * Looks up evaluation tasks and can wait for one to end. The poll asks for the task by its target,
 * not by its own id, reports what it finds through the callbacks, and then returns or sleeps until
 * the next attempt. Callbacks and result tell the same story in two ways, so a caller may use
 * either.
 */
import { addedOptions, at, get, quietNetwork, type ApiResult, withOptions, type Id } from './call'

export type EvaluationKind = 'consultation' | 'exam_submission' | 'medical_record'

export interface EvaluationTask {
  status: 'pending' | 'evaluating' | 'completed' | 'failed'
  error_message?: string | null
}

export interface PollOptions {
  /** Milliseconds between two attempts. */
  interval?: number
  maxAttempts?: number
  onProgress?: (task: EvaluationTask) => void
  onComplete?: (task: EvaluationTask) => void
  onError?: (error: unknown) => void
}

const getTaskByTarget = (task_type: EvaluationKind, target_id: Id) =>
  get<ApiResult<EvaluationTask | null>>('/evaluation-tasks/by-target', { task_type, target_id }, quietNetwork)

export const evaluationTaskAPI = {
  getTaskStatus: (id: Id) => get(at`/evaluation-tasks/status/${id}`),
  getTaskByTarget,
  listDoctorTasks: (userId: Id, status: string | null = null, page = 1, page_size = 20) =>
    get(at`/evaluation-tasks/doctor/${userId}`, { status, page, page_size }),

  /** Never rejects: gives the ended task, or null when none ended in time. */
  async pollTaskStatus(
    kind: EvaluationKind,
    targetId: Id,
    { interval = 2000, maxAttempts = 30, onProgress, onComplete, onError }: PollOptions = {},
  ): Promise<EvaluationTask | null> {
    // Read once, before the first await, so that the attempts made after a sleep run with the same
    // options as the first one.
    const added = addedOptions()
    for (let attempt = 1; ; attempt++) {
      let task: EvaluationTask | null
      try {
        const reply = await withOptions(added, () => getTaskByTarget(kind, targetId))
        // A reply without success counts as "no task yet" and doesn't end the poll; the next
        // attempt asks again.
        task = reply.success ? reply.data : null
      } catch (error) {
        // A request that fails is not tried again: the first error ends the poll, however many
        // attempts are left.
        onError?.(error)
        return null
      }
      // Comes before the checks for an end, so a finished task is reported here as well: one that
      // is completed at once gives `onProgress`, then `onComplete`.
      if (task) onProgress?.(task)
      if (task?.status === 'completed') {
        onComplete?.(task)
        return task
      }
      if (task?.status === 'failed') {
        // `||` rather than `??`, so that an empty message also falls back to the general one.
        onError?.(new Error(task.error_message || 'AI评价失败'))
        return task
      }
      // Checked before the sleep, so no wait follows the last attempt: the defaults give 30
      // attempts and 29 waits, 58 seconds besides the requests themselves.
      if (attempt >= maxAttempts) {
        // Only a task that is known but still running counts as timed out. When the last reply had
        // no task, the poll ends with null and without a callback.
        if (task) onError?.(new Error('轮询超时'))
        return null
      }
      await new Promise((resolve) => setTimeout(resolve, interval))
    }
  },
}

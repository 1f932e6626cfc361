/*
 * Plays an AI evaluation as a row that moves through its states by timed tasks. `evaluateLater`
 * adds the row and orders the first step after 1.5 seconds; the due handler marks it as
 * evaluating, orders itself again after 2.5 seconds, then lets the area's finisher write the
 * result and tells the owner. Each step reads the status from the table, so the row alone decides
 * what comes next. Areas name their finisher through `onEvaluated` before a task reaches its last
 * step.
 */
import type { Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { EvaluationKind, EvaluationTask as ToldTask } from '@/api/evaluationTask'
import { mine, whoIsCalling } from './callers'
import { notify } from './channel'
import { reply } from './replies'
import { after, onDue } from './tasks'
import { nextId, table } from './table'
import { now } from './time'

export type { EvaluationKind }

interface EvaluationTask {
  id: string
  task_type: EvaluationKind
  target_id: string
  owner_id: string
  status: 'pending' | 'evaluating' | 'completed' | 'failed'
  /**
   * Set on failure; each other step puts it back to null.
   */
  error_message: string | null
  created_at: string
}

const evaluations = table<EvaluationTask>('evaluations', () => [], { owner: (task) => task.owner_id })
/**
 * One per kind: a later registration replaces the earlier one.
 */
const finishers = new Map<EvaluationKind, (targetId: string) => void>()

/**
 * `id` is the key under which the notice carries the target: a medical record sends `{ record_id:
 * targetId }`.
 */
const NOTICES: Record<EvaluationKind, { title: string; content: string; id: string }> = {
  consultation: {
    title: '接诊的 AI 评价已完成',
    content: '点开查看各维度得分与改进建议。',
    id: 'consultation_id',
  },
  medical_record: {
    title: '病历的 AI 评价已完成',
    content: '点开查看各维度得分和缺少的要点。',
    id: 'record_id',
  },
  exam_submission: {
    title: '答卷的 AI 评价已完成',
    content: '点开查看知识点掌握情况与复习建议。',
    id: 'submission_id',
  },
}

function announce({ task_type, target_id, owner_id }: EvaluationTask) {
  const { title, content, id } = NOTICES[task_type]
  // Only exam submissions are shortened, to "exam_ai_evaluation_completed"; the other kinds keep
  // their own name.
  const kind = task_type === 'exam_submission' ? 'exam' : task_type
  notify(owner_id, {
    title,
    content,
    notification_type: `${kind}_ai_evaluation_completed`,
    extras: { [id]: target_id },
  })
}

/** Names who writes the result when an evaluation of this kind is done. The owner is told afterwards. */
export function onEvaluated(kind: EvaluationKind, finish: (targetId: string) => void) {
  finishers.set(kind, finish)
}

/** An evaluation that takes its time: pending, evaluating, completed within seconds. */
export function evaluateLater(kind: EvaluationKind, targetId: string, ownerId: string) {
  const known = taskFor(kind, targetId)
  // Asking again gives back the running or finished task, so a target isn't evaluated twice. Only
  // a failed one gets a new row.
  if (known && known.status !== 'failed') return known
  const task = evaluations.add({
    id: nextId('et'),
    task_type: kind,
    target_id: targetId,
    owner_id: ownerId,
    status: 'pending',
    error_message: null,
    created_at: now(),
  })
  after(1500, 'evaluation', task.id)
  return task
}

/**
 * Takes the last match, because a retry leaves the failed row in place and adds another behind it.
 */
export const taskFor = (kind: string, targetId: string) =>
  evaluations.all().findLast((task) => task.task_type === kind && task.target_id === targetId)

// Runs twice for each task that goes well. A row that is gone, completed or failed matches neither
// branch, so a stray call does nothing.
onDue<string>('evaluation', (id) => {
  const task = evaluations.get(id)
  const become = (status: EvaluationTask['status'], error_message: string | null = null) =>
    evaluations.change(id, (one) => Object.assign(one, { status, error_message }))
  if (task?.status === 'pending') {
    become('evaluating')
    after(2500, 'evaluation', id)
  } else if (task?.status === 'evaluating') {
    try {
      finishers.get(task.task_type)?.(task.target_id)
    } catch (error) {
      console.error('[backend] evaluation failed:', error)
      // Returns before `announce`, so the owner gets no notice of a failure and learns of it from
      // the task's status.
      return void become('failed', '评价生成失败，请稍后重试')
    }
    // Comes after the finisher, so the result is already written when the owner opens the notice.
    announce(become('completed'))
  }
})

export function evaluationRoutes(api: Hono) {
  api.get('/evaluation-tasks/by-target', (c) => {
    const task = taskFor(c.req.query('task_type') ?? '', c.req.query('target_id') ?? '')
    if (task) mine(c, task.owner_id)
    else whoIsCalling(c)
    // A target without an evaluation is no error: `data` is null.
    return reply<ApiResult<ToldTask | null>>(c, { success: true, data: task ?? null })
  })
}

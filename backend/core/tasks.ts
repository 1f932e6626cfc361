/*
 * Runs work at a later time, from rows in a table so that it outlasts a restart. `after` stores a
 * task, `schedule` keeps a single timer for the earliest one, and `runDue` passes what is due to
 * the handler of its kind and schedules again.
 */
import { nextId, table } from './table'
import { MINUTE } from './time'
import { worldIsOpen } from './world'

interface Task {
  id: string
  kind: string
  data: unknown
  due: number
}

const tasks = table<Task>('tasks', () => [])
const handlers = new Map<string, (data: never) => void>()
let timer: NodeJS.Timeout | undefined

/** Names what happens when a task of this kind is due. */
export function onDue<T>(kind: string, handler: (data: T) => void) {
  handlers.set(kind, handler as (data: never) => void)
}

/** Something that happens later, also after a restart in between. */
export function after(ms: number, kind: string, data: unknown) {
  tasks.add({ id: nextId('task'), kind, data, due: Date.now() + ms })
  schedule()
}

export function schedule() {
  clearTimeout(timer)
  const next = Math.min(...tasks.all().map((task) => task.due))
  // Without tasks `Math.min()` gives Infinity, and no timer is set.
  if (!Number.isFinite(next)) return
  // An overdue task waits 0 ms; one due in an hour wakes the timer every minute until then.
  timer = setTimeout(runDue, Math.min(Math.max(0, next - Date.now()), MINUTE))
  timer.unref()
}

function runDue() {
  if (!worldIsOpen()) return
  const now = Date.now()
  const due = tasks.all().filter((task) => task.due <= now)
  for (const task of due) {
    // Removed before its handler runs, so a task that throws isn't tried again.
    tasks.remove(task.id)
    try {
      handlers.get(task.kind)?.(task.data as never)
    } catch (error) {
      console.error(`[backend] task ${task.kind} failed:`, error)
    }
  }
  schedule()
}

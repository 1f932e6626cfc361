import { onScopeDispose, ref } from 'vue'
import { limited } from '@/lib/limited'

/**
 * Runs a task every `ms` until it answers true or has run `max` times. A run that fails or hangs counts and the next
 * one follows. After `stop`, `alive()` is false: the task then drops what it has fetched.
 */
export function usePolling(task: (alive: () => boolean) => unknown, ms: number, max = Infinity) {
  const active = ref(false)
  let turn = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function stop() {
    turn++
    clearTimeout(timer)
    active.value = false
  }

  /** The first run may come sooner than the others. */
  function start(first = ms) {
    stop()
    active.value = true
    const mine = turn
    const alive = () => mine === turn
    let runs = 0
    const next = (wait: number) => {
      timer = setTimeout(async () => {
        runs++
        const done = await limited(async () => task(alive)).catch(() => false)
        if (!alive()) return
        if (done === true || runs >= max) stop()
        else next(ms)
      }, wait)
    }
    next(first)
  }

  onScopeDispose(stop)
  return { active, start, stop }
}

/*
 * Measures the time left against the clock rather than counting ticks, so a late timer corrects
 * itself on its next run; `start` replaces a countdown under way, and `stop` ends one without
 * calling `onEnd`.
 */
import { onScopeDispose, ref } from 'vue'

/** Whole seconds left until a deadline, right also after the phone has slept. */
export function useCountdown(onEnd?: () => void) {
  const left = ref(0)
  let deadline = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function tick() {
    const remaining = Math.max(0, deadline - Date.now())
    left.value = Math.ceil(remaining / 1000)
    // Wakes when the shown number changes: with 2300 ms left it shows 3 and waits 300 ms, then
    // shows 2 and waits a full second.
    if (remaining) timer = setTimeout(tick, remaining % 1000 || 1000)
    else onEnd?.()
  }

  function stop() {
    clearTimeout(timer)
    left.value = 0
  }

  function start(seconds: number) {
    stop()
    deadline = Date.now() + Math.ceil(seconds) * 1000
    if (seconds > 0) tick()
  }

  onScopeDispose(stop)
  return { left, start, stop }
}

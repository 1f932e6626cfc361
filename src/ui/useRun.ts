import { onScopeDispose } from 'vue'
import { usePageShown } from './pageShown'

/** Tells work that has waited for something whether it still matters. */
export function useRun() {
  const pageShown = usePageShown()
  const timers = new Set<ReturnType<typeof setTimeout>>()
  let current = 0
  let ended = false

  onScopeDispose(() => {
    ended = true
    timers.forEach(clearTimeout)
  })

  return {
    /** Starts a run and voids the one before; the result tells whether this run still counts. */
    begin() {
      const run = ++current
      return () => !ended && run === current
    },
    /** Whether somebody looks at the page; also false while a kept page is left. */
    shown: () => !ended && pageShown.value,
    /** What follows never happens once the page has ended. */
    wait: (ms: number) =>
      new Promise<void>((resolve) => {
        if (ended) return
        const timer = setTimeout(() => {
          timers.delete(timer)
          resolve()
        }, ms)
        timers.add(timer)
      }),
  }
}

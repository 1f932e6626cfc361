import { onScopeDispose } from 'vue'
import { usePageShown } from './pageShown'

/** Tells work that has waited for something whether it still matters. */
export function useRun() {
  const pageShown = usePageShown()
  const timers = new Set<ReturnType<typeof setTimeout>>()
  let latest = new AbortController()
  let ended = false

  onScopeDispose(() => {
    ended = true
    latest.abort()
    timers.forEach(clearTimeout)
  })

  return {
    /** Starts a run and voids the one before; the result tells whether this run still counts, as does its signal. */
    begin() {
      latest.abort()
      latest = new AbortController()
      if (ended) latest.abort()
      const { signal } = latest
      return Object.assign(() => !signal.aborted, { signal })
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

import { onScopeDispose } from 'vue'
import { useRun } from './useRun'

export type Alive = ReturnType<ReturnType<typeof useRun>['begin']>

/** Repeats `work` so that only its last run counts: whoever waits for an older one gets the outcome of that. */
export function useLatest(work: (alive: Alive) => Promise<boolean>) {
  const run = useRun()
  let latest = Promise.resolve(false)
  onScopeDispose(() => (latest = Promise.resolve(false)))

  return {
    restart() {
      const alive = run.begin()
      if (!alive()) return latest
      latest = work(alive).then((done) => (alive() ? done : latest))
      return latest
    },
    /** The outcome of the last run. */
    outcome: () => latest,
  }
}

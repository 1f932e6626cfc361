import { onScopeDispose, ref, toValue, type MaybeRefOrGetter } from 'vue'

const TICK = 200

/** A bar for work of unknown length: it reaches `cap` after about `ms` and waits there for the end. */
export function useStepProgress(ms: MaybeRefOrGetter<number>, cap: number, from = 0) {
  const percent = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined

  function stop(at: number) {
    clearInterval(timer)
    percent.value = at
  }

  function start() {
    stop(from)
    const begun = Date.now()
    timer = setInterval(() => {
      percent.value = Math.min(cap, from + ((cap - from) * (Date.now() - begun)) / toValue(ms))
    }, TICK)
  }

  onScopeDispose(() => clearInterval(timer))

  return {
    percent,
    start,
    finish: () => stop(100),
    reset: () => stop(0),
    /** Which of so many steps is running; their number once all are done. */
    stepOf: (steps: number) =>
      percent.value >= 100 ? steps : Math.min(steps - 1, Math.floor((percent.value / cap) * steps)),
  }
}

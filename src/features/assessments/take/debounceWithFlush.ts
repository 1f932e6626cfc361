/**
 * Runs `work` once a burst of calls has been over for `wait` ms; everybody who called since its last run gets the
 * result, or null when it failed. `flush` runs it at once.
 */
export function debounceWithFlush<Given extends unknown[], Result>(
  work: (...given: Given) => Promise<Result> | Result,
  wait: number,
) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let callers: ((result: Result | null) => void)[] = []

  const run = async (given: Given) => {
    try {
      return await work(...given)
    } catch {
      return null
    }
  }

  function debounced(...given: Given) {
    clearTimeout(timer)
    timer = setTimeout(async () => {
      const waiting = callers
      callers = []
      const result = await run(given)
      waiting.forEach((answer) => answer(result))
    }, wait)
    return new Promise<Result | null>((answer) => callers.push(answer))
  }

  return Object.assign(debounced, {
    cancel: () => clearTimeout(timer),
    flush(...given: Given) {
      clearTimeout(timer)
      return run(given)
    },
  })
}

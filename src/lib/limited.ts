import { addedOptions, withOptions } from './callOptions'

/** How long a page waits, in seconds. A client method with a longer limit of its own is waited for. */
export const PATIENCE = { call: 30, pictures: 60, ai: 180 }

/**
 * The answer of `call`, unless it takes too long or `ended` aborts: then it rejects, and the requests that
 * `call` made before it first waited are cancelled. Inside another `limited` it ends with that one, which waits for
 * as long as this one may.
 */
export function limited<T>(call: () => Promise<T>, seconds = PATIENCE.call, ended?: AbortSignal): Promise<T> {
  const around = addedOptions()
  const request = new AbortController()
  return new Promise<T>((resolve, reject) => {
    let timer: ReturnType<typeof setTimeout> | undefined
    let longest = 0

    const giveUp = (friendlyMessage = '') => {
      clearTimeout(timer)
      reject(Object.assign(new Error('No answer'), { friendlyMessage }))
      request.abort()
    }
    function mayTake(ms: number) {
      if (ms <= longest) return
      longest = ms
      around.mayTake?.(ms)
      clearTimeout(timer)
      timer = setTimeout(() => {
        console.warn(`No answer within ${ms / 1000} s`)
        giveUp('网络较慢，请求超时，请稍后重试')
      }, ms)
    }
    const leave = () => giveUp()
    const ends = [ended, around.signal]

    if (ends.some((signal) => signal?.aborted)) return leave()
    for (const signal of ends) signal?.addEventListener?.('abort', leave)
    mayTake(seconds * 1000)
    new Promise<T>((answer) => answer(withOptions({ signal: request.signal, mayTake }, call)))
      .then(resolve, reject)
      .finally(() => {
        clearTimeout(timer)
        for (const signal of ends) signal?.removeEventListener?.('abort', leave)
      })
  })
}

import { withOptions } from './callOptions'

/** How long a page waits, in seconds. A client method with a longer limit of its own is waited for. */
export const PATIENCE = { call: 30, pictures: 60, ai: 180 }

/**
 * The answer of `call`, unless it takes too long or `ended` aborts: then it rejects, and the requests that
 * `call` made before it first waited are cancelled.
 */
export function limited<T>(call: () => Promise<T>, seconds = PATIENCE.call, ended?: AbortSignal): Promise<T> {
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
      clearTimeout(timer)
      timer = setTimeout(() => {
        console.warn(`No answer within ${ms / 1000} s`)
        giveUp('网络较慢，请求超时，请稍后重试')
      }, ms)
    }
    const leave = () => giveUp()

    if (ended?.aborted) return leave()
    ended?.addEventListener('abort', leave, { once: true })
    mayTake(seconds * 1000)
    new Promise<T>((answer) => answer(withOptions({ signal: request.signal, mayTake }, call)))
      .then(resolve, reject)
      .finally(() => {
        clearTimeout(timer)
        ended?.removeEventListener('abort', leave)
      })
  })
}

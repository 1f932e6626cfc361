import { reactive } from 'vue'
import { limited } from '@/lib/limited'
import { errorText, refuseFailed } from '@/lib/reply'
import { showToast } from './toast'
import { useReloadHold } from './useReloadHold'
import { useRun } from './useRun'

/** A reply without a word says yes as well. */
type Sent<Reply> = Reply extends void ? true : Reply

interface LockOptions {
  /** Hears what went wrong with something that was sent, in place of the toast. */
  onFailed?: (text: string) => void
}

/** One action at a time for each key: a second tap does nothing until the first has its answer. */
export function useSubmitLock({ onFailed }: LockOptions = {}) {
  const running = reactive(new Set<string | number>())
  const page = useRun()
  const alive = page.begin()
  useReloadHold(() => running.size)

  /** The action's result, or undefined when one was still running. */
  async function run<T>(key: string | number, action: () => Promise<T> | T): Promise<T | undefined> {
    if (running.has(key)) return undefined
    running.add(key)
    try {
      return await action()
    } finally {
      running.delete(key)
    }
  }

  return {
    busy: (key: string | number) => running.has(key),
    run,
    /**
     * Sends something. Gives the reply, or undefined when there is nothing more to do: a toast has said what
     * went wrong, or the page has ended. Leaving the page doesn't take back what was sent.
     */
    send: <Reply>(key: string | number, call: () => Promise<Reply>, failed: string, seconds?: number) =>
      run(key, async () => {
        try {
          const reply = refuseFailed(await limited(call, seconds))
          return alive() ? ((reply === undefined || reply === '' ? true : reply) as Sent<Reply>) : undefined
        } catch (reason) {
          const text = errorText(reason, failed)
          if (onFailed) onFailed(text)
          else if (page.shown()) showToast(text, 'error')
          return undefined
        }
      }),
  }
}

import { reactive } from 'vue'
import { useReloadHold } from './useReloadHold'

/** One action at a time for each key: a second tap does nothing until the first has its answer. */
export function useSubmitLock() {
  const running = reactive(new Set<string | number>())
  useReloadHold(() => running.size)
  return {
    busy: (key: string | number) => running.has(key),
    /** The action's result, or undefined when one was still running. */
    async run<T>(key: string | number, action: () => Promise<T> | T): Promise<T | undefined> {
      if (running.has(key)) return undefined
      running.add(key)
      try {
        return await action()
      } finally {
        running.delete(key)
      }
    },
  }
}

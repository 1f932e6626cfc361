import { useEventListener } from '@vueuse/core'
import { computed, onDeactivated, onScopeDispose, ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { holdReload } from './useReloadHold'

const LONGEST_PAUSE = 60_000
const TRIES_AFTER_LEAVING = 6

/**
 * Saves what `source` gives `wait` ms after its last change, and at once when the page is left. Saves go out
 * one after another. One that fails, or answers false, is tried again after growing pauses.
 */
export function useAutosave<T>(source: MaybeRefOrGetter<T>, save: (value: T) => unknown, wait = 1000) {
  const changes = ref(0)
  const settled = ref(0)
  const dirty = computed(() => changes.value > settled.value)
  let sent = 0
  let failures = 0
  let queue = Promise.resolve()
  let timer: ReturnType<typeof setTimeout> | undefined
  let left = false

  const pause = () => Math.min(wait * 2 ** failures, LONGEST_PAUSE)

  function saveIn(ms: number) {
    clearTimeout(timer)
    if (!left) timer = setTimeout(flush, ms)
  }

  async function attempt(value: T, upTo: number) {
    if (upTo <= settled.value) return
    try {
      if ((await save(value)) === false) throw new Error('not saved')
      settled.value = Math.max(settled.value, upTo)
      failures = 0
    } catch {
      sent = settled.value
      failures++
      saveIn(pause())
    }
  }

  /** Saves now. Resolves when that has been tried, with whether everything is saved. */
  async function flush() {
    clearTimeout(timer)
    if (sent < changes.value) {
      const value = toValue(source)
      const upTo = (sent = changes.value)
      queue = queue.then(() => attempt(value, upTo))
    }
    await queue
    return !dirty.value
  }

  /** Drops what isn't saved yet; also for a change that came from loading and not from the user. */
  function cancel() {
    clearTimeout(timer)
    settled.value = sent = changes.value
    failures = 0
  }

  // in step with each change, so that a flush or cancel right after it knows of it
  watch(
    () => toValue(source),
    () => {
      changes.value++
      saveIn(wait)
    },
    { deep: true, flush: 'sync' },
  )

  const release = holdReload(() => dirty.value)
  onDeactivated(flush)
  useEventListener(document, 'visibilitychange', () => document.hidden && void flush())
  useEventListener(window, 'pagehide', () => void flush())
  onScopeDispose(async () => {
    left = true
    while (!(await flush()) && failures < TRIES_AFTER_LEAVING)
      await new Promise((resolve) => setTimeout(resolve, pause()))
    release()
  })

  return { dirty, flush, cancel }
}

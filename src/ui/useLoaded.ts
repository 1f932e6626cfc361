import { computed, reactive, ref, shallowRef, type ShallowRef } from 'vue'
import { limited } from '@/lib/limited'
import { errorText } from '@/lib/reply'
import { useRetry } from './useRetry'
import { useRun } from './useRun'

interface LoadedOptions<T> {
  /** Where the value lives when it outlives the page: `remembered('departments')`. */
  into?: ShallowRef<T | null>
  /** What counts as "nothing here"; an empty list, unless told otherwise. */
  isEmpty?: (value: T) => boolean
  /** False leaves the first load to the page. */
  immediate?: boolean
  seconds?: number
}

/** One thing that a page shows: it loads by itself and stays on screen while it is fetched anew. */
export function useLoaded<T>(
  load: () => Promise<T>,
  {
    into = shallowRef<T | null>(null),
    isEmpty = (value) => Array.isArray(value) && !value.length,
    immediate = true,
    seconds,
  }: LoadedOptions<T> = {},
) {
  const run = useRun()
  const arrived = ref(false)
  const loading = ref(false)
  const error = ref('')

  /** True when the new value has come. An older load that is still under way is cancelled. */
  async function reload() {
    const alive = run.begin()
    loading.value = true
    try {
      const value = await limited(load, seconds, alive.signal)
      if (!alive()) return false
      into.value = value
      arrived.value = true
      error.value = ''
      return true
    } catch (reason) {
      if (alive()) error.value = errorText(reason, '') || '请稍后重试'
      return false
    } finally {
      if (alive()) loading.value = false
    }
  }

  /** Forgets the value first, for another id or filter. */
  function restart() {
    into.value = null
    arrived.value = false
    error.value = ''
    return reload()
  }

  /** For ListState: says "loading" or "failed" only with nothing on screen, "empty" only when that is known. */
  const state = computed(() => {
    const nothing = into.value === null && !arrived.value
    return {
      loading: nothing && loading.value,
      error: nothing && !loading.value ? error.value : '',
      empty: into.value === null ? arrived.value : isEmpty(into.value),
    }
  })

  useRetry(() => error.value && !loading.value, reload)
  if (immediate) void reload()
  return reactive({ value: into, loading, error, state, reload, restart })
}

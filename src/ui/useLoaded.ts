import { computed, reactive, ref, shallowRef, type ShallowRef } from 'vue'
import { limited } from '@/lib/limited'
import { errorText } from '@/lib/reply'
import { useLatest } from './useLatest'
import { useRetry } from './useRetry'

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
  const arrived = ref(false)
  const loading = ref(false)
  const error = ref('')

  const latest = useLatest(async (alive) => {
    loading.value = true
    try {
      const value = await limited(load, seconds, alive.signal)
      if (!alive()) return false
      into.value = value
      arrived.value = true
      error.value = ''
    } catch (reason) {
      if (!alive()) return false
      error.value = errorText(reason, '') || '请稍后重试'
    }
    loading.value = false
    return !error.value
  })

  /** Fetches the value anew. A load under way is cancelled. True when it has come. */
  const reload = latest.restart

  /** Waits for the load under way, or starts one. */
  const fetch = () => (loading.value ? latest.outcome() : reload())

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
  return reactive({ value: into, loading, error, state, fetch, reload, restart })
}

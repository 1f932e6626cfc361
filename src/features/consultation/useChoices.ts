import { computed, ref, shallowRef } from 'vue'
import { errorText } from '@/lib/reply'
import { store } from '@/store'
import { useRun } from '@/ui/useRun'

type Found = unknown[] | null | undefined

/** What each user was offered in this session: a step that is opened again shows it at once. */
const known = new Map<string, unknown[]>()
/** Calls on the way: a step opened meanwhile waits for the same answer. */
const calls = new Map<string, Promise<Found>>()

function ask(key: string, load: () => Promise<Found>) {
  const call =
    calls.get(key) ??
    load()
      .then((found) => {
        if (found) known.set(key, found)
        return found
      })
      .finally(() => calls.delete(key))
  calls.set(key, call)
  return call
}

/** A list to choose from. `load` answers null when the backend refused; what is on screen then stays. */
export function useChoices<Item>(name: string, load: () => Promise<Item[] | null | undefined>) {
  const key = `${store.userId} ${name}`
  const run = useRun()
  const items = shallowRef((known.get(key) ?? []) as Item[])
  const loading = ref(false)
  const error = ref('')

  /** Whether the list is new. */
  async function reload() {
    const alive = run.begin()
    loading.value = true
    error.value = ''
    let found: Found
    let reason: unknown
    try {
      found = await ask(key, load)
    } catch (failure) {
      reason = failure
    }
    if (!alive()) return false
    loading.value = false
    if (found) items.value = found as Item[]
    else error.value = errorText(reason, '') || '请检查网络后重试'
    return Boolean(found)
  }

  /** For `ListState`. */
  const state = computed(() => {
    const none = !items.value.length
    return { loading: loading.value && none, error: none ? error.value : '', empty: none }
  })

  return { items, loading, state, reload }
}

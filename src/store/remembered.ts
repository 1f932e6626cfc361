import { shallowRef, watch, type ShallowRef } from 'vue'
import { store } from '.'

const values = new Map<string, ShallowRef<unknown>>()
watch(
  () => store.userId,
  () => values.clear(),
  { flush: 'sync' },
)

/** What a page has loaded and wants to find again when it is opened anew. It goes with the user. */
export function remembered<T>(name: string) {
  const value = values.get(name) ?? shallowRef(null)
  values.set(name, value)
  return value as ShallowRef<T | null>
}

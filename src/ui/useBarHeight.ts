import { useResizeObserver } from '@vueuse/core'
import { ref, type Ref } from 'vue'

/** The room a fixed bar takes from its page; a kept page that is left keeps its last value. */
export function useBarHeight(bar: Ref<HTMLElement | null>, first: number) {
  const height = ref(first)
  useResizeObserver(bar, () => (height.value = bar.value?.offsetHeight || height.value))
  return height
}

import { useEventListener } from '@vueuse/core'
import { watch } from 'vue'
import { usePageShown } from './pageShown'

/** Repeats what has failed when the network returns to the page on screen, and when the page comes back to it. */
export function useRetry(failed: () => unknown, retry: () => unknown) {
  const shown = usePageShown()
  const attempt = () => {
    if (shown.value && failed()) retry()
  }
  useEventListener('online', attempt)
  watch(shown, attempt)
}

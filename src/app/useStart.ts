import { ref } from 'vue'
import { useRouter } from 'vue-router'

/** How the first page is coming along, and when the browser has painted it. */
export function useStart() {
  const start = ref<'loading' | 'done' | 'failed'>('loading')
  const firstPaint = useRouter()
    .isReady()
    .then(
      () => (start.value = 'done'),
      () => (start.value = 'failed'),
    )
    .then(() => new Promise<void>((painted) => requestAnimationFrame(() => setTimeout(painted))))
  return { start, firstPaint }
}

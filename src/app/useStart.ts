import { ref } from 'vue'
import { useRouter, type Router } from 'vue-router'

/** Settles once the first page, or the news that it failed, stands on the screen. */
export const painted = (router: Router) =>
  router
    .isReady()
    .catch(() => undefined)
    // the second frame begins when the first one has been drawn
    .then(
      () =>
        new Promise<void>((done) =>
          requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(done))),
        ),
    )

/** How the first page is coming along, and when the browser has painted it. */
export function useStart() {
  const router = useRouter()
  const start = ref<'loading' | 'done' | 'failed'>('loading')
  router.isReady().then(
    () => (start.value = 'done'),
    () => (start.value = 'failed'),
  )
  return { start, firstPaint: painted(router) }
}

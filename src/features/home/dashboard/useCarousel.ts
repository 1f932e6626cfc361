import { computed, onActivated, onBeforeUnmount, onDeactivated, ref } from 'vue'

const TURN = 4500
const SWIPE = 40

/** Which of several slides is shown: it turns by itself while the page is, and follows swipes. */
export function useCarousel(count: () => number) {
  const index = ref(0)
  const shown = computed(() => Math.max(0, Math.min(index.value, count() - 1)))
  const held = ref(false)
  let timer: ReturnType<typeof setInterval> | undefined
  let from = 0

  const turn = (steps: number) => {
    if (count() > 1) index.value = (shown.value + steps + count()) % count()
  }
  const stop = () => clearInterval(timer)
  const start = () => {
    stop()
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return
    timer = setInterval(() => held.value || turn(1), TURN)
  }

  onActivated(start)
  onDeactivated(stop)
  onBeforeUnmount(stop)

  return {
    shown,
    /** The keyboard is on the slide. */
    held,
    /** The chosen slide stays its whole time. */
    show(slide: number) {
      index.value = slide
      start()
    },
    swipeStart: ({ changedTouches }: TouchEvent) => (from = changedTouches[0]?.clientX ?? 0),
    swipeEnd({ changedTouches }: TouchEvent) {
      const moved = (changedTouches[0]?.clientX ?? from) - from
      if (Math.abs(moved) >= SWIPE) turn(moved < 0 ? 1 : -1)
    },
  }
}

/*
 * Turns touch events into a slide index and a track style. The finger's travel shifts the track
 * during the touch, and its end turns one slide at most before travel returns to zero.
 */
import { computed, ref } from 'vue'

/** A shorter travel of the finger turns no slide. */
const SWIPE = 50

/** Slides side by side that follow the finger. */
export function useSlides(count: number) {
  const current = ref(0)
  const travel = ref(0)
  let start = 0

  const goTo = (slide: number) => {
    current.value = Math.min(Math.max(slide, 0), count - 1)
  }
  const isLast = computed(() => current.value === count - 1)

  function onStart({ touches }: TouchEvent) {
    start = touches[0]!.clientX
    travel.value = 0
  }
  function onMove({ touches }: TouchEvent) {
    // Positive when the finger moves left, towards the next slide.
    travel.value = start - touches[0]!.clientX
  }
  function onEnd() {
    if (Math.abs(travel.value) > SWIPE) goTo(current.value + Math.sign(travel.value))
    travel.value = 0
  }

  const trackStyle = computed(() => {
    // Pulling past the first or last slide moves the track a quarter as far: 80px of travel shifts
    // it 20px.
    const isEnd = travel.value > 0 ? isLast.value : current.value === 0
    return {
      transform: `translateX(calc(${current.value * -100}% - ${isEnd ? travel.value / 4 : travel.value}px))`,
      transition: travel.value ? 'none' : 'transform 0.4s var(--ease-out)',
    }
  })
  return { current, isLast, goTo, trackStyle, onStart, onMove, onEnd }
}

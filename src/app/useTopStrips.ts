import { computed, provide, ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { store } from '@/store'

const STRIP_HEIGHT = 36

/** The strips across the top, and the room that every page leaves them. */
export function useTopStrips() {
  const route = useRoute()
  const guestStrip = computed(() => store.isGuest && route.name !== 'Home' && route.name !== 'Login')
  const assessmentStrip = ref(false)
  /** At its very top the page glides down with the assessment strip. Scrolled, it is read, and nothing moves. */
  const gliding = ref(false)
  watch(assessmentStrip, () => (gliding.value = window.scrollY <= 0))
  watch(
    assessmentStrip,
    (shown) =>
      gliding.value || window.scrollBy({ top: shown ? STRIP_HEIGHT : -STRIP_HEIGHT, behavior: 'instant' }),
    { flush: 'post' },
  )
  // this one comes and goes with the page
  watch(guestStrip, () => (gliding.value = false))

  const height = computed(() => STRIP_HEIGHT * (Number(guestStrip.value) + Number(assessmentStrip.value)))
  const hasBanner = computed(() => height.value > 0)
  provide('hasBanner', hasBanner)
  return { guestStrip, assessmentStrip, height, hasBanner, gliding }
}

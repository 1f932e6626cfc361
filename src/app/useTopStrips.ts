import { computed, provide, ref } from 'vue'
import { useRoute } from 'vue-router'
import { store } from '@/store'

const STRIP_HEIGHT = 36

/** The strips across the top, and the room that every page leaves them. */
export function useTopStrips() {
  const route = useRoute()
  const guestStrip = computed(() => store.isGuest && route.name !== 'Home' && route.name !== 'Login')
  const assessmentStrip = ref(false)
  const height = computed(() => STRIP_HEIGHT * (Number(guestStrip.value) + Number(assessmentStrip.value)))
  const hasBanner = computed(() => height.value > 0)
  provide('hasBanner', hasBanner)
  return { guestStrip, assessmentStrip, height, hasBanner }
}

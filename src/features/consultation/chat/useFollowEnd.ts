import { useEventListener, useResizeObserver } from '@vueuse/core'
import { nextTick, ref, type Ref } from 'vue'

const NEAR = 24

/** Keeps a growing list at its end for as long as its reader is there. */
export function useFollowEnd(scroller: Ref<HTMLElement | null>, content: Ref<HTMLElement | null>) {
  const following = ref(true)
  let last = 0

  function toEnd() {
    following.value = true
    if (scroller.value) scroller.value.scrollTop = scroller.value.scrollHeight
  }

  /** Lets `grow` add something above what is read, which stays in its place. */
  async function growAbove(grow: () => void) {
    const box = scroller.value
    const { scrollTop = 0, scrollHeight = 0 } = box ?? {}
    grow()
    await nextTick()
    if (!box) return
    const added = box.scrollHeight - scrollHeight
    box.scrollTop = scrollTop + added
    last += added
  }

  useEventListener(
    scroller,
    'scroll',
    () => {
      const { scrollTop, scrollHeight, clientHeight } = scroller.value!
      const left = scrollHeight - scrollTop - clientHeight
      // only the reader moves it up; a few pixels are enough, or each new word would pull it back
      if (scrollTop < last && left > 2) following.value = false
      else if (left < NEAR) following.value = true
      last = scrollTop
    },
    { passive: true },
  )
  useResizeObserver([scroller, content], () => following.value && toEnd())

  return { following, toEnd, growAbove }
}

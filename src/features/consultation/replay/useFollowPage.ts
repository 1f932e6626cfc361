import { useResizeObserver } from '@vueuse/core'
import type { Ref } from 'vue'

const NEAR = 160

/** Keeps the page at its end while it grows, for as long as its reader is there. */
export function useFollowPage(content: Ref<HTMLElement | null>, follows: () => boolean) {
  let last = 0
  useResizeObserver(content, ([entry]) => {
    const grown = (entry?.contentRect.height ?? 0) - last
    last += grown
    const { scrollTop, scrollHeight, clientHeight } = document.documentElement
    if (follows() && grown > 0 && scrollHeight - scrollTop - clientHeight < grown + NEAR)
      window.scrollTo({ top: scrollHeight })
  })
}

/*
 * Turns horizontal swipes on one element into navigation. The touchstart listener decides whether
 * the gesture belongs to something else and leaves the verdict in blocked, which the end of the
 * swipe reads. A swipe that isn't blocked goes to the target found in the navigation tree, or back
 * when there is none.
 */
import { useEventListener, useSwipe } from '@vueuse/core'
import { useRoute, useRouter } from 'vue-router'
import { getSwipeTarget, findLeafIndex, NO_SWIPE_ROUTES } from '@/lib/navTree'
import { isNative } from '@/native/shell'
import { hasInternalHistory } from '@/ui/smartBack'

const THRESHOLD = 60
/** Browsers turn pages themselves when a finger comes in from the edge. */
const EDGE = 30

function isTyping() {
  const field = document.activeElement
  return field instanceof HTMLElement && (field.isContentEditable || /^(INPUT|TEXTAREA)$/.test(field.tagName))
}

function scrollsSideways(element: Element) {
  // Wider content alone isn't enough: an element that merely cuts off its overflow can't be
  // scrolled by a finger and doesn't claim the swipe.
  return element.scrollWidth > element.clientWidth && /auto|scroll/.test(getComputedStyle(element).overflowX)
}

function belongsToContent(touched: EventTarget | null) {
  let element = touched instanceof Element ? touched : null
  for (; element && element !== document.body; element = element.parentElement)
    if (element.hasAttribute('data-no-swipe') || scrollsSideways(element)) return true
  return false
}

/**
 * In a browser window 390 wide, touches at x = 20 or 365 count as edge touches, those at 30 or 360
 * don't.
 */
function startsAtEdge({ clientX }: Touch) {
  return !isNative() && (clientX < EDGE || clientX > window.innerWidth - EDGE)
}

/** A swipe leads to the neighbouring page of the same tab; on inner pages a swipe to the right goes back. */
export function useTabSwipe(element: () => HTMLElement | null) {
  const route = useRoute()
  const router = useRouter()
  let blocked = false

  useEventListener(
    element,
    'touchstart',
    ({ touches, target }: TouchEvent) => {
      const [finger] = touches
      blocked =
        touches.length > 1 || !finger || startsAtEdge(finger) || isTyping() || belongsToContent(target)
    },
    { passive: true },
  )

  const { isSwiping } = useSwipe(element, {
    threshold: THRESHOLD,
    onSwipeEnd(_, direction) {
      if (blocked || NO_SWIPE_ROUTES.includes(String(route.name))) return
      if (direction !== 'left' && direction !== 'right') return
      const target = getSwipeTarget(route, direction)
      if (target) {
        // Targets of type query replace the current history entry, so going back doesn't step
        // through them; the others add an entry.
        const go = target.navType === 'query' ? router.replace : router.push
        go(target.to).catch(() => undefined)
      } else if (direction === 'right' && findLeafIndex(route) < 0 && hasInternalHistory()) {
        router.back()
      }
    },
  })
  return { isSwiping }
}

/*
 * Turns touches on an element into calls of `left` or `right`. The start of a touch stores where
 * and when it began, or null if it does not qualify, and the end measures against that.
 */
import { useEventListener } from '@vueuse/core'

const TAPPED = 'button, a, input, textarea, select, label, [role="button"], [data-no-swipe]'

/** A short, flat stroke of one finger that begins on no control. */
export function useSwipe(element: () => HTMLElement | null, on: { left: () => void; right: () => void }) {
  let from: { x: number; y: number; at: number } | null = null

  useEventListener(
    element,
    'touchstart',
    ({ touches, target, timeStamp }: TouchEvent) => {
      const [finger] = touches
      const control = (target as Element).closest(TAPPED)
      // Only a control inside the element, or the element itself, blocks the stroke; one that
      // surrounds it does not.
      const free = !control || !element()?.contains(control)
      from =
        finger && touches.length === 1 && free
          ? { x: finger.clientX, y: finger.clientY, at: timeStamp }
          : null
    },
    { passive: true },
  )
  useEventListener(
    element,
    'touchend',
    ({ changedTouches: [finger], timeStamp }: TouchEvent) => {
      if (!from || !finger) return
      const dx = finger.clientX - from.x
      const dy = Math.abs(finger.clientY - from.y)
      // At 100 px across, up to 40 px of height pass, because 2.5 × 40 is 100; 41 would need
      // 102.5.
      const flat = Math.abs(dx) >= 80 && dy <= 45 && Math.abs(dx) >= 2.5 * dy
      if (flat && timeStamp - from.at <= 500) on[dx < 0 ? 'left' : 'right']()
      from = null
    },
    { passive: true },
  )
}

import { ref, watch } from 'vue'
import { nextPaint } from '@/lib/nextPaint'

interface Steps {
  /** As many as a screen shows. */
  first?: number
  step?: number
  /** Draws the next step; for lists that have to see to their place meanwhile. */
  draw?: (more: () => void) => unknown
}

/**
 * A long list opens with the part that is seen, and the rest follows in steps, between which the page answers.
 * Gives how many of its items are still to be drawn.
 */
export function useSteps(
  count: () => number,
  { first = 12, step = 20, draw = (more) => more() }: Steps = {},
) {
  const missing = ref(0)
  watch(
    count,
    (now, before) => {
      const beyond = Math.max(0, now - first)
      missing.value = before ? Math.min(missing.value, beyond) : beyond
    },
    { immediate: true, flush: 'sync' },
  )
  watch(
    missing,
    async (left) => {
      if (!left) return
      await nextPaint()
      draw(() => (missing.value = Math.max(0, missing.value - step)))
    },
    { immediate: true },
  )
  return missing
}

import { onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'
import { getKeyboardHeight, scrollFocusedIntoView } from '@/lib/keyboard'

/** The value behind a function or a reference; null for none. */
export const resolveValue = <T>(source: MaybeRefOrGetter<T> | null | undefined) => toValue(source) ?? null

/** Keeps the field in view, or a chat at its end, while the keyboard opens and the page settles. */
export function useKeyboardScroll({
  mode = 'into-view',
  container,
  ticks = [120, 320, 500],
}: {
  mode?: 'into-view' | 'bottom'
  container?: MaybeRefOrGetter<HTMLElement | null | undefined>
  ticks?: number[]
} = {}) {
  const timers = new Set<ReturnType<typeof setTimeout>>()
  onScopeDispose(() => timers.forEach(clearTimeout))

  function scrollNow() {
    if (mode === 'into-view') return scrollFocusedIntoView(getKeyboardHeight())
    const scroller = resolveValue(container)
    scroller?.scrollTo({ top: scroller.scrollHeight, behavior: 'smooth' })
  }

  function onFocus() {
    scrollNow()
    for (const delay of ticks) {
      const timer = setTimeout(() => {
        timers.delete(timer)
        scrollNow()
      }, delay)
      timers.add(timer)
    }
  }

  return { onFocus, scrollNow }
}

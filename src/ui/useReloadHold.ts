import { onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'

const holds = new Set<() => boolean>()

/** Whether some page has unsaved or running work that a reload would destroy. */
export const reloadHeld = () => [...holds].some((holding) => holding())

/** Holds off the reload for a new version while `holding()` is true; the result ends the hold. */
export function holdReload(holding = () => true) {
  holds.add(holding)
  return () => void holds.delete(holding)
}

export function useReloadHold(dirty: MaybeRefOrGetter<unknown>) {
  onScopeDispose(holdReload(() => Boolean(toValue(dirty))))
}

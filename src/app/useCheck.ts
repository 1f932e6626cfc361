import { onMounted, onUnmounted } from 'vue'

/**
 * Runs a check `start` ms after the app has started and `back` ms after each return to it.
 * The result plans the next run for another reason.
 */
export function useCheck(check: () => unknown, { start, back }: { start?: number; back?: number }) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const checkIn = (ms: number | undefined) => {
    if (ms === undefined) return
    clearTimeout(timer)
    timer = setTimeout(check, ms)
  }
  const onVisibility = () => document.hidden || checkIn(back)

  onMounted(() => {
    checkIn(start)
    document.addEventListener('visibilitychange', onVisibility)
  })
  onUnmounted(() => {
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', onVisibility)
  })
  return checkIn
}

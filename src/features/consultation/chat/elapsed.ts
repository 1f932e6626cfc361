/*
 * Turns spans of time into text: the running clock cuts off fractions of a second, the written
 * duration rounds them.
 */
import { useTimestamp } from '@vueuse/core'
import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { two } from '@/lib/time'

/**
 * Zero when the moment lies ahead, as after the device's clock was set back.
 */
export const secondsSince = (moment: number) => Math.max(0, Math.floor((Date.now() - moment) / 1000))

/** "07:05", and "75:03" after an hour and a quarter. */
export const formatElapsed = (seconds: number) => `${two(Math.floor(seconds / 60))}:${two(seconds % 60)}`

/** The time since a moment as a running clock. */
export function useElapsed(from: MaybeRefOrGetter<number>) {
  const now = useTimestamp({ interval: 1000 })
  return computed(() => formatElapsed(Math.max(0, Math.floor((now.value - toValue(from)) / 1000))))
}

/** "1分15秒" */
export function formatDurationText(seconds: number | null | undefined) {
  // Null, undefined and NaN become 0. Rounding comes before the split, so 59.6 gives "1分" and not
  // "60秒".
  const whole = Math.max(0, Math.round(Number(seconds) || 0))
  const minutes = Math.floor(whole / 60)
  const rest = whole % 60
  if (!minutes) return `${rest}秒`
  return rest ? `${minutes}分${rest}秒` : `${minutes}分`
}

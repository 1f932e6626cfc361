/*
 * Turns times and second counts into the banner's labels, urgency and progress. The functions read
 * no clock: the caller passes in the moment or the seconds left.
 */
import { two } from '@/lib/time'

export type AnnouncementMode = 'upcoming' | 'ending_soon'

/** "今天 09:30", "明天 09:30" or "12/31 09:30". */
export function timeLabel(value: string | null | undefined, now: number) {
  const time = new Date(value ?? '')
  if (Number.isNaN(time.getTime())) return '-'
  // Steps by calendar day, which rolls over months and years; adding 24 hours could miss a day
  // when the clocks change.
  const dayFrom = (days: number) => {
    const day = new Date(now)
    day.setDate(day.getDate() + days)
    return day.toDateString()
  }
  const days: Record<string, string> = { [dayFrom(0)]: '今天', [dayFrom(1)]: '明天' }
  const day = days[time.toDateString()] ?? `${time.getMonth() + 1}/${time.getDate()}`
  return `${day} ${two(time.getHours())}:${two(time.getMinutes())}`
}

/** "1h5m", "5m3s" or "42s". */
export function countdownText(seconds: number) {
  const minutes = Math.floor(seconds / 60)
  if (minutes >= 60) return `${Math.floor(minutes / 60)}h${minutes % 60}m`
  return minutes ? `${minutes}m${seconds % 60}s` : `${seconds}s`
}

export function urgencyOf(mode: AnnouncementMode, seconds: number) {
  if (mode === 'ending_soon' || seconds <= 60) return 'urgent'
  return seconds <= 300 ? 'warning' : 'normal'
}

/** How much of a span has passed, in per cent. */
export function progressOf(start: number, end: number, now: number) {
  // Written as a negation so that NaN on either side lands here too, since comparisons with NaN
  // are false.
  if (!(end > start)) return 100
  return Math.min(100, Math.max(0, ((now - start) / (end - start)) * 100))
}

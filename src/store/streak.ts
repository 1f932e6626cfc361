import { computed, shallowRef } from 'vue'
import { local } from '@/lib/storage'
import { localDay, weekday } from '@/lib/time'

const KEY = 'yqz_home_streak'

/** Consecutive days up to and including `date`, on this phone's calendar. */
interface StreakState {
  date: string
  days: number
}

function daysBefore(count: number, now = new Date()) {
  // by the calendar: a day can have 23 or 25 hours
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() - count, 12)
}

/** The streak after a day on which the app was used. */
export function nextStreak(stored: Partial<StreakState> | null, now = new Date()): StreakState {
  const today = localDay(now)
  const days = Number(stored?.days) || 0
  if (stored?.date === today) return { date: today, days: days || 1 }
  return { date: today, days: stored?.date === localDay(daysBefore(1, now)) ? days + 1 : 1 }
}

const streak = shallowRef<StreakState>({ date: '', days: 0 })
const streakDays = computed(() => streak.value.days)

/** The last seven days, today at the end. */
const weekStrip = computed(() => {
  const lit = Math.min(streak.value.days, 7)
  return [6, 5, 4, 3, 2, 1, 0].map((before) => ({
    label: weekday(daysBefore(before)),
    on: before < lit,
    today: before === 0,
  }))
})

/** Counts today. */
export function bumpStreak() {
  const stored = local.read<Partial<StreakState>>(KEY)
  const next = nextStreak(stored)
  if (stored?.date !== next.date) local.write(KEY, next)
  streak.value = next
}

/** The learning streak, one for all pages. */
export const useHomeStreak = () => ({ streakDays, weekStrip, bumpStreak })

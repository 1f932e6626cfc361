/*
 * Gives an honour its icon and its day; an unknown type gets the trophy, and a time without a date
 * gives an empty text.
 */
import { parseDateInput } from '@/lib/time'

const HONOR_TYPE_ICONS = new Map([
  ['rank_promotion', '🏅'],
  ['skill', '⭐'],
  ['contribution', '💎'],
])
export const honorIcon = (type: string | undefined) => HONOR_TYPE_ICONS.get(type ?? '') ?? '🏆'

/** "2026.3.5" */
export function honorDay(time: string | null | undefined) {
  const date = parseDateInput(time)
  return date ? [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('.') : ''
}

/*
 * Turns a timestamp into zh-CN display text; each pattern builds its Intl formatter once and
 * reuses it for later calls.
 */
import { parseDateInput } from '@/lib/time'

type Time = string | null | undefined

const form = (parts: Intl.DateTimeFormatOptions) => {
  const format = new Intl.DateTimeFormat('zh-CN', { ...parts, hourCycle: 'h23' })
  return (time: Time, unreadable = '-') => {
    const date = parseDateInput(time)
    // Only a time that is present but can't be parsed gives `unreadable`; an empty one gives '-'
    // whatever was passed.
    return date ? format.format(date) : time ? unreadable : '-'
  }
}

const CLOCK = { hour: '2-digit', minute: '2-digit' } as const
const DAY = { month: '2-digit', day: '2-digit' } as const

/** "2025/12/21 14:05" */
export const formatRecordTime = form({ year: 'numeric', ...DAY, ...CLOCK })
/** "12/21 14:05" */
export const formatHistoryTime = form({ ...DAY, ...CLOCK })
/** "14:05:09" */
export const formatMessageTime = form({ ...CLOCK, second: '2-digit' })

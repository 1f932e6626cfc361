/*
 * Words a greeting and a date line from the local time.
 */
import { weekday } from '@/lib/time'

/**
 * Ascending order matters, as the first bound above the hour wins: 9 isn't below 9 and takes the
 * text of 12.
 */
const GREETINGS: ReadonlyArray<readonly [before: number, text: string]> = [
  [6, '夜深了'],
  [9, '早上好'],
  [12, '上午好'],
  [14, '中午好'],
  [18, '下午好'],
]

export const greetingAt = (time: Date) =>
  GREETINGS.find(([before]) => time.getHours() < before)?.[1] ?? '晚上好'

/** "12月23日 周三" */
export const dateLine = (time: Date) => `${time.getMonth() + 1}月${time.getDate()}日 周${weekday(time)}`

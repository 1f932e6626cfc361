/*
 * Works out the texts around handing in an attempt from times in milliseconds. The callers pass in
 * the current time, so the functions depend on their arguments alone and can be called again on
 * each tick. An empty string means that there is nothing to say.
 */
import type { Assessment, AssessmentRecord } from '@/api/assessment'
import { parseDateInput, two } from '@/lib/time'

const SECOND = 1000
const MINUTE = 60 * SECOND

/** "01:05:09"; nothing left is "00:00:00". */
export function formatClock(ms: number) {
  const seconds = Math.max(0, Math.floor(ms / SECOND))
  // Hours aren't wrapped at 24 or 100: 360,000,000 ms gives "100:00:00".
  return [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60].map(two).join(':')
}

/** Milliseconds, or null where no valid time stands. */
export const timeOf = (value?: string | null) => parseDateInput(value)?.getTime() ?? null

/** Why the attempt can't be handed in yet, or nothing. */
export function submitBlockReason(
  assessment: Assessment | null,
  record: AssessmentRecord | null,
  now: number,
) {
  const joined = timeOf(record?.joined_at)
  if (!assessment || joined === null) return ''
  if (assessment.allow_early_submit === false) {
    // A missing end time counts as 0, which makes this negative, so nothing is held back. The
    // minimum duration plays no part in this branch.
    const left = (timeOf(assessment.end_time) ?? 0) - now
    return left > 0
      ? `该考核不允许提前交卷，请在考核结束后再提交（还剩约 ${Math.floor(left / MINUTE)} 分钟）`
      : ''
  }
  const least = Number(assessment.min_duration_minutes) || 0
  // In seconds: with 30 minutes required and 28 passed, 1800 - 1680 = 120, shown as 2 分 0 秒. A
  // join time ahead of now counts as no time passed.
  const missing = least * 60 - Math.max(0, Math.floor((now - joined) / SECOND))
  if (least <= 0 || missing <= 0) return ''
  const minutes = Math.floor(missing / 60)
  const rest = `${minutes ? `${minutes} 分 ` : ''}${missing % 60} 秒`
  return `本场考核要求至少答题 ${least} 分钟，还需 ${rest}`
}

/** What hurries somebody along who stands before the last button. */
export function confirmReminder(assessment: Assessment | null, now: number, since: number) {
  const left = ((timeOf(assessment?.end_time) ?? 0) - now) / MINUTE
  if (left > 0 && left <= 10)
    return `距离截止仅剩约 ${Math.ceil(left)} 分钟，请立即点击「确认交卷」，否则系统将到点自动收卷！`
  return now - since >= 15 * SECOND ? '答卷已完成，请尽快点击「确认交卷」完成提交。' : ''
}

/*
 * Derives what a list of assessments shows from its rows: badge, type, countdown, progress colour,
 * praise, the action on offer and the summary figures. Nothing is kept between calls; where time
 * matters, `now` can be passed in. The countdown and the action both build on windowOf, so they
 * agree on when an assessment starts and ends. Colours travel as tone names, which toneClasses
 * turns into CSS classes.
 */
import type { AssessmentListItem, AttemptStatus } from '@/api/assessment'
import { parseDateInput, two } from '@/lib/time'

/** Soft and strong classes of a colour. */
const TONES = {
  blue: { stripe: 'bg-sky-500', chip: 'bg-sky-50 text-sky-800', text: 'text-sky-700' },
  indigo: { stripe: 'bg-indigo-500', chip: 'bg-indigo-50 text-indigo-800', text: 'text-indigo-700' },
  emerald: { stripe: 'bg-emerald-500', chip: 'bg-emerald-50 text-emerald-800', text: 'text-emerald-700' },
  red: { stripe: 'bg-red-500', chip: 'bg-red-50 text-red-800', text: 'text-red-700' },
  orange: { stripe: 'bg-orange-500', chip: 'bg-orange-50 text-orange-800', text: 'text-orange-700' },
  purple: { stripe: 'bg-purple-500', chip: 'bg-purple-50 text-purple-800', text: 'text-purple-700' },
  amber: { stripe: 'bg-amber-500', chip: 'bg-amber-50 text-amber-800', text: 'text-amber-700' },
  rose: { stripe: 'bg-rose-500', chip: 'bg-rose-50 text-rose-800', text: 'text-rose-700' },
  gray: { stripe: 'bg-line', chip: 'bg-paper text-ink-2', text: 'text-ink-3' },
}
export type Tone = keyof typeof TONES
export const toneClasses = (tone: Tone) => TONES[tone]

/**
 * An empty status counts as not joined too, because of `||`.
 */
export const statusOf = ({ user_status }: AssessmentListItem): AttemptStatus => user_status || 'not_joined'

/**
 * Everything is answered but not handed in. The badge and the action test this to replace their
 * usual wording for in_progress.
 */
const awaitsHandIn = (row: AssessmentListItem) =>
  row.user_status === 'in_progress' && row.user_all_sections_completed === true

/**
 * The Record type makes the compiler demand an entry for each AttemptStatus.
 */
const BADGES: Record<AttemptStatus, [label: string, tone: Tone]> = {
  not_joined: ['待参加', 'blue'],
  not_started: ['待参加', 'blue'],
  pending_verification: ['待实名认证', 'indigo'],
  in_progress: ['进行中', 'emerald'],
  submitted: ['待出分', 'orange'],
  grading: ['评分中', 'purple'],
  graded: ['已完成', 'amber'],
}
export function badgeOf(row: AssessmentListItem): { label: string; tone: Tone; urgent: boolean } {
  if (awaitsHandIn(row)) return { label: '待交卷', tone: 'red', urgent: true }
  const status = statusOf(row)
  // A status outside the table is shown as its own text in gray. Object.hasOwn keeps inherited
  // names such as 'toString' from matching.
  const [label, tone] = Object.hasOwn(BADGES, status) ? BADGES[status] : ([status, 'gray'] as const)
  return { label, tone, urgent: false }
}

const TYPES = new Map([
  ['consultation', { icon: '🩺', label: '场景对话考核' }],
  ['consultation_case', { icon: '📋', label: '场景对话+病历' }],
  ['consultation_case_exam', { icon: '🎯', label: '综合考核' }],
  ['exam', { icon: '📚', label: '理论考试' }],
])
const PARTS = new Map([
  ['consultation', '场景对话'],
  ['medical_case', '病历'],
  ['medical_qc', '质控'],
  ['exam', '试卷'],
])
/** What an assessment consists of, in a few words. */
export function typeOf({ assessment_type = '', sections }: AssessmentListItem) {
  const { icon, label } = TYPES.get(assessment_type) ?? { icon: '📝', label: '考核' }
  // An empty array makes flatMap drop a part, here one without a positive weight or without a
  // known name. Number accepts weights given as text, and a missing weight becomes NaN, which
  // fails the test.
  const parts = (sections ?? []).flatMap(({ type, weight }) =>
    Number(weight) > 0 ? (PARTS.get(type) ?? []) : [],
  )
  // The icon still follows the assessment type when the label is made from the parts.
  return { icon, label: parts.join(' + ') || label }
}

const MINUTE = 60_000
const HOUR = 60 * MINUTE

/** "3 天 4 小时", by whole minutes. */
export function timeLeft(ms: number) {
  // Each unit is rounded down and at most two are shown: 27.5 hours are 1650 minutes, so 27 hours,
  // so '1 天 3 小时', and the last 30 minutes are dropped.
  const minutes = Math.floor(ms / MINUTE)
  const hours = Math.floor(minutes / 60)
  const days = Math.floor(hours / 24)
  if (!hours) return `${minutes} 分钟`
  if (!days) return `${hours} 小时${minutes % 60 ? ` ${minutes % 60} 分` : ''}`
  return `${days} 天${hours % 24 ? ` ${hours % 24} 小时` : ''}`
}

/** "3/7 09:05" */
export function momentText(value?: string | null) {
  const date = parseDateInput(value)
  return date
    ? `${date.getMonth() + 1}/${date.getDate()} ${two(date.getHours())}:${two(date.getMinutes())}`
    : '-'
}

/**
 * These statuses keep an assessment from being open even when its times would allow it.
 */
const CLOSED = ['cancelled', 'grading', 'completed']

/** Where `now` stands in the time in which an assessment can be taken. */
export function windowOf({ start_time, end_time, status = '' }: AssessmentListItem, now = Date.now()) {
  // A missing time becomes undefined and makes its own check false: without an end nothing is
  // over, without a start nothing is early. Being open needs both times.
  const [start, end] = [start_time, end_time].map((time) => parseDateInput(time)?.getTime())
  const known = start !== undefined && end !== undefined
  const over = end !== undefined && now > end
  const early = start !== undefined && now < start
  // With equal start and end this can divide 0 by 0. The percentage below avoids the NaN by going
  // straight to 100 once the end is reached.
  const elapsed = known ? Math.min(1, Math.max(0, (now - start) / (end - start))) : 0
  return {
    start,
    end,
    early,
    over,
    open: known && !early && !over && !CLOSED.includes(status),
    percent: known && now >= end ? 100 : Math.round(elapsed * 100),
  }
}

/**
 * The user's own state comes before the time passed; the percentage only colours rows that are
 * neither graded nor in progress.
 */
export function progressTone(row: AssessmentListItem, percent: number): Tone {
  if (row.user_status === 'graded') return 'amber'
  if (row.user_status === 'in_progress') return 'emerald'
  return percent >= 80 ? 'rose' : percent > 0 ? 'amber' : 'blue'
}

export function countdownOf(
  row: AssessmentListItem,
  now = Date.now(),
): { icon: string; text: string; tone: Tone } {
  const status = statusOf(row)
  // Work that is handed in or graded is settled here, before the times are looked at.
  if (status === 'graded') return { icon: '🏁', text: '考核已结束', tone: 'gray' }
  if (status === 'submitted' || status === 'grading')
    return { icon: '⏳', text: '已提交，等待评分', tone: 'blue' }
  const { start, end, early } = windowOf(row, now)
  // An unknown end leaves nothing. The time to the end sets the tone: 100 hours give gray, 48
  // orange, 2 rose, and 0 or less gray again.
  const left = (end ?? now) - now
  const tone: Tone = left <= 0 ? 'gray' : left < 24 * HOUR ? 'rose' : left < 72 * HOUR ? 'orange' : 'gray'
  const icon = early ? '🕐' : left <= 0 ? '🏁' : left < 24 * HOUR ? '⚠️' : '⏰'
  // Without both times there is no text, but the icon and tone are still returned.
  if (start === undefined || end === undefined) return { icon, text: '', tone }
  if (early) return { icon, text: `距开考还有 ${timeLeft(start - now)}`, tone }
  return { icon, text: left <= 0 ? '考核已结束' : `距结束还有 ${timeLeft(left)}`, tone }
}

const scoreOf = ({ user_score }: AssessmentListItem) => Number(user_score) || 0

/**
 * Must stay in descending order, since praiseOf takes the first step that the score reaches. A
 * score of 85 fails 90 and stops at 80.
 */
const PRAISE: Array<[from: number, label: string, emoji: string, tone: Tone]> = [
  [90, '优秀', '🏆', 'amber'],
  [80, '良好', '🥈', 'emerald'],
  [60, '及格', '🥉', 'blue'],
]
export function praiseOf(row: AssessmentListItem) {
  // Scores below 60 find no step and take this fallback, as do missing ones, which scoreOf turns
  // into 0.
  const [, label, emoji, tone] = PRAISE.find(([from]) => scoreOf(row) >= from) ?? [
    0,
    '待提升',
    '💪',
    'rose' as Tone,
  ]
  return { label, emoji, tone }
}

export type CardAction =
  { kind: 'score' } | { kind: 'enter'; text: string; urgent?: boolean } | { kind: 'note'; text: string }

/** The one thing that an assessment offers now, if any. */
export function actionOf(row: AssessmentListItem, now = Date.now()): CardAction | null {
  const { open, early, over } = windowOf(row, now)
  // Reads user_status itself and not statusOf, so a row without a status gets no action although
  // its badge says 待参加.
  switch (row.user_status) {
    case 'graded':
      return { kind: 'score' }
    case 'not_joined':
      if (open) return { kind: 'enter', text: '✏️ 进入考核' }
      if (early) return { kind: 'note', text: '⏰ 考核尚未开始' }
      // Null remains for a row that is neither open, early nor over, such as one cancelled within
      // its time.
      return over ? { kind: 'note', text: '🏁 考核已结束' } : null
    case 'in_progress':
      return awaitsHandIn(row)
        ? { kind: 'enter', text: '⚠️ 立即交卷', urgent: true }
        : { kind: 'enter', text: '▶️ 继续答题' }
    case 'submitted':
      return { kind: 'note', text: '⏳ 已提交，等待评分' }
    case 'grading':
      return { kind: 'note', text: '⏳ 正在评分中…' }
    default:
      return null
  }
}

/** The figures over the list. */
export function summaryOf(rows: readonly AssessmentListItem[]) {
  const count = (status: AttemptStatus) => rows.filter((row) => statusOf(row) === status).length
  // These go through statusOf, so rows without a status count as waiting.
  const [graded, running, waiting] = [count('graded'), count('in_progress'), count('not_joined')]
  // A graded row whose score isn't a number stays in the graded count but out of the average,
  // where it would otherwise act as a 0.
  const scores = rows.flatMap((row) =>
    row.user_status === 'graded' && typeof row.user_score === 'number' ? [row.user_score] : [],
  )
  const average = scores.length
    ? Math.round(scores.reduce((sum, score) => sum + score, 0) / scores.length)
    : null
  // The first match wins: running work is mentioned before anything else, so one row in progress
  // and two waiting speak only of the one.
  const subtitle = !rows.length
    ? '当前没有可参加的考核'
    : running
      ? `还有 ${running} 项进行中，加油完成！`
      : graded === rows.length
        ? '全部完成，太棒了 👏'
        : waiting
          ? `有 ${waiting} 项待参加`
          : '坚持训练，稳步提升'
  return { graded, running, average, subtitle }
}

/*
 * Checks what a list shows for an assessment, using rows built around a fixed moment. One table
 * tests badge, action and countdown together for each state, and the remaining tests cover
 * durations, names, praise and the summary.
 */
import { expect, it } from 'vitest'
import type { AssessmentListItem } from '@/api/assessment'
import { actionOf, badgeOf, countdownOf, praiseOf, summaryOf, timeLeft, typeOf } from './facts'

const HOUR = 3_600_000
const NOW = Date.parse('2026-05-04T10:00:00Z')
const inHours = (hours: number) => new Date(NOW + hours * HOUR).toISOString()
/**
 * By default the assessment began an hour ago and ends in 100 hours, which is where 4 天 4 小时 comes
 * from. Each case overrides only the fields it is about.
 */
const row = (fields: Partial<AssessmentListItem> = {}): AssessmentListItem => ({
  id: 'a',
  status: 'published',
  start_time: inHours(-1),
  end_time: inHours(100),
  user_status: 'not_joined',
  ...fields,
})

it.each([
  [59_000, '0 分钟'],
  [59 * 60_000, '59 分钟'],
  [HOUR, '1 小时'],
  [61 * 60_000, '1 小时 1 分'],
  [24 * HOUR, '1 天'],
  [27.5 * HOUR, '1 天 3 小时'],
])('says how long %i ms are', (ms, text) => expect(timeLeft(ms)).toBe(text))

// The columns are name, overridden fields, badge, action text and countdown; undefined means that
// no action is offered.
it.each<[string, Partial<AssessmentListItem>, string, string | undefined, string]>([
  ['open', {}, '待参加', '✏️ 进入考核', '⏰ 距结束还有 4 天 4 小时'],
  ['about to end', { end_time: inHours(2) }, '待参加', '✏️ 进入考核', '⚠️ 距结束还有 2 小时'],
  ['to come', { start_time: inHours(3) }, '待参加', '⏰ 考核尚未开始', '🕐 距开考还有 3 小时'],
  ['missed', { end_time: inHours(-0.5) }, '待参加', '🏁 考核已结束', '🏁 考核已结束'],
  ['called off', { status: 'cancelled' }, '待参加', undefined, '⏰ 距结束还有 4 天 4 小时'],
  ['of unknown state', { user_status: undefined }, '待参加', undefined, '⏰ 距结束还有 4 天 4 小时'],
  ['begun', { user_status: 'in_progress' }, '进行中', '▶️ 继续答题', '⏰ 距结束还有 4 天 4 小时'],
  [
    'answered',
    { user_status: 'in_progress', user_all_sections_completed: true },
    '待交卷',
    '⚠️ 立即交卷',
    '⏰ 距结束还有 4 天 4 小时',
  ],
  ['handed in', { user_status: 'submitted' }, '待出分', '⏳ 已提交，等待评分', '⏳ 已提交，等待评分'],
])('an assessment that is %s', (_name, fields, badge, action, countdown) => {
  const one = row(fields)
  const offered = actionOf(one, NOW)
  const { icon, text } = countdownOf(one, NOW)
  expect(badgeOf(one).label).toBe(badge)
  expect(offered && 'text' in offered ? offered.text : undefined).toBe(action)
  expect(`${icon} ${text}`).toBe(countdown)
})

it('names the parts that count, else the type', () => {
  const sections = [
    { type: 'consultation', weight: 40 },
    { type: 'medical_qc', weight: '60' },
    { type: 'exam', weight: 0 },
  ] as const
  // The exam weighs 0 and drops out, while the weight '60' counts although it is text.
  expect(typeOf(row({ sections: [...sections] })).label).toBe('场景对话 + 质控')
  // With no weighted part left, the label of the assessment type is used.
  expect(typeOf(row({ assessment_type: 'exam', sections: [sections[2]] })).label).toBe('理论考试')
})

it('praises by the exact score, and leaves missing ones out of the average', () => {
  const graded = (user_score: number | null) => row({ user_status: 'graded', user_score })
  // 89.2 stays below the step at 90, as nothing is rounded before the comparison.
  expect(praiseOf(graded(89.2)).label).toBe('良好')
  // The average is (80 + 61) / 2 = 70.5, rounded to 71. Three rows are graded, but only two of
  // them have a score.
  expect(summaryOf([graded(80), graded(61), graded(null), row()])).toMatchObject({ graded: 3, average: 71 })
  expect(summaryOf([graded(null)])).toMatchObject({ average: null, subtitle: '全部完成，太棒了 👏' })
})

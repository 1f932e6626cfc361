/*
 * Holds how credits look and read: the modules they come from, the kinds of credit, the rules for
 * earning them and the short time of a record. Lookups by key fall back to the key itself as the
 * label, so an entry that isn't listed here can still be shown.
 */
import { parseDateInput, two } from '@/lib/time'

const module = (label: string, colour: string, icon: string, from: string, to: string) => ({
  label,
  colour,
  /** Of a record, on this ground. */
  icon,
  ground: `linear-gradient(135deg, ${from}, ${to})`,
})

/**
 * Kept apart from the map because creditModule also builds its fallback from it.
 */
const OTHER = module('其他', '#8B5CF6', '✨', '#EDE9FE', '#DDD6FE')

/** What credits come from. */
const CREDIT_MODULES = new Map([
  ['consultation', module('临床场景', '#F59E0B', '💬', '#FEF3C7', '#FDE68A')],
  ['medical_record', module('病历书写', '#10B981', '📋', '#D1FAE5', '#A7F3D0')],
  ['exam', module('智能题库', '#3B82F6', '📝', '#DBEAFE', '#BFDBFE')],
  ['other', OTHER],
])

/**
 * An unknown module keeps the ground of OTHER but gets its key as the label and a colour and icon
 * of its own.
 */
export const creditModule = (key: string) =>
  CREDIT_MODULES.get(key) ?? { ...OTHER, label: key, colour: '#F59E0B', icon: '📊' }

/**
 * Built from the map, so a module added there becomes a filter too, in insertion order after 全部.
 */
export const MODULE_FILTERS = [
  { key: '', label: '全部' },
  ...[...CREDIT_MODULES].map(([key, { label }]) => ({ key, label })),
]

const CREDIT_TYPE_LABELS = new Map([
  ['basic', '基础学分'],
  ['extra', '额外奖励'],
  ['first_time', '探索奖励'],
  ['daily_goal', '每日达标'],
  ['expert', '人工评价奖励'],
  ['manual_evaluation', '人工评价奖励'],
  ['dungeon', '副本奖励'],
  ['monthly_exam', '联考奖励'],
  ['invite', '邀请奖励'],
  ['share', '分享奖励'],
  ['exchange', '学分兑换'],
])
/**
 * Different types may share a label, as expert and manual_evaluation do, so a label can't be
 * traced back to its type.
 */
export const creditTypeLabel = (type: string) => CREDIT_TYPE_LABELS.get(type) ?? type

/** How credits are earned, as people read it. */
export const CREDIT_RULES = [
  {
    icon: '🩺',
    module: 'consultation',
    rules: [
      '完成场景对话且 AI 评价 ≥60 分：+10（每日最多 5 次）',
      'AI 评价 ≥85 分：额外 +15（每日最多 3 次）',
      '首次完成一种新临床场景：+20（每种场景一次）',
    ],
  },
  {
    icon: '📝',
    module: 'medical_record',
    rules: [
      '提交病历且 AI 评价 ≥60 分：+15（每日最多 5 份）',
      'AI 评价 ≥85 分：额外 +20（每日最多 3 份）',
      '首次书写一种新文书类型：+20（每种文书一次）',
    ],
  },
  {
    icon: '📋',
    module: 'exam',
    rules: [
      '完成一份训练试卷：+15（每日最多 3 份）',
      '试卷正确率 ≥90%：额外 +20（每日最多 2 份）',
      '当日刷题满 20 题：+10（每日一次）',
      '完成一次错题重练：+5（每日最多 2 次）',
      '完成一次病历质控练习：+5（每日最多 2 次）',
    ],
  },
]

/** "3/5 9:07" */
export function recordTime(time: string | null | undefined) {
  // Without a date the text is empty. getMonth counts from 0, so March is 2 and needs the + 1.
  const date = parseDateInput(time)
  if (!date) return ''
  return `${date.getMonth() + 1}/${date.getDate()} ${date.getHours()}:${two(date.getMinutes())}`
}

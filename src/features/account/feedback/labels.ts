/*
 * Translates the status and type codes of feedback into labels, and statuses into tint classes as
 * well. An unknown status is shown as it is in a neutral tint; an unknown or absent type becomes
 * 其他.
 */
import { QUESTION_PROBLEMS } from '@/lib/questionProblems'

const STATUS: Record<string, { label: string; tint: string }> = {
  pending: { label: '待处理', tint: 'bg-amber-50 text-amber-800' },
  processing: { label: '处理中', tint: 'bg-sky-50 text-sky-700' },
  resolved: { label: '已解决', tint: 'bg-emerald-50 text-emerald-700' },
  rejected: { label: '已驳回', tint: 'bg-rose-50 text-rose-700' },
}

const TYPES: Record<string, string> = {
  ...QUESTION_PROBLEMS,
  suggestion: '功能建议',
  bug: '故障报告',
}

/**
 * A plain lookup of 'constructor' would find an inherited function and bypass the fallback.
 */
const own = <T>(table: Record<string, T>, key: string) => (Object.hasOwn(table, key) ? table[key] : undefined)

export const statusOf = (status: string) =>
  own(STATUS, status) ?? { label: status, tint: 'bg-ink/5 text-ink-2' }
export const typeLabel = (type = '') => own(TYPES, type) ?? '其他'

/*
 * Gives a notification kind its icon, tile colour and label. The looks sit in one table that is
 * built once at load and not changed here. A lookup takes the kind exactly as written, without
 * trimming, and a kind outside the table gets a plain bell, so the caller has something to draw
 * for whatever string arrives.
 */
import { MAN_DOCTOR } from '@/lib/emoji'

interface KindLook {
  icon: string
  /** Background of the icon's tile. */
  tint: string
  label: string
}

/**
 * One object shared by four kinds in the table, so a change to it shows in all four.
 */
const manual: KindLook = { icon: '🔔', tint: 'bg-slate-100', label: '人工评价' }
const other: KindLook = { icon: '🔔', tint: 'bg-slate-100', label: '通知' }

/**
 * A Map rather than a plain object: a kind such as 'constructor' finds nothing here instead of an
 * inherited property, and so gets the fallback look.
 */
const LOOKS = new Map<string, KindLook>([
  ['assessment_scheduled', { icon: '📋', tint: 'bg-purple-100', label: '考核通知' }],
  ['assessment_reminder', { icon: '⏰', tint: 'bg-orange-100', label: '考核提醒' }],
  ['assessment_started', { icon: '🚀', tint: 'bg-green-100', label: '考核开始' }],
  ['assessment_ended', { icon: '🏁', tint: 'bg-slate-100', label: '考核结束' }],
  ['assessment_graded', { icon: '📊', tint: 'bg-blue-100', label: '成绩发布' }],
  ['assessment_cancelled', { icon: '🚫', tint: 'bg-slate-200', label: '考核取消' }],
  ['ai_evaluation_completed', { icon: '🤖', tint: 'bg-cyan-100', label: 'AI评价' }],
  ['expert_evaluation_completed', { icon: MAN_DOCTOR, tint: 'bg-indigo-100', label: '人工评价' }],
  ['manual_evaluation_completed', manual],
  ['consultation_manual_evaluation_completed', manual],
  ['medical_record_manual_evaluation_completed', manual],
  ['exam_manual_evaluation_completed', manual],
  ['credit_earned', { icon: '💰', tint: 'bg-yellow-100', label: '学分获得' }],
  ['rank_promoted', { icon: '⬆️', tint: 'bg-red-100', label: '段位晋升' }],
  ['honor_awarded', { icon: '🏆', tint: 'bg-amber-100', label: '荣誉授予' }],
  ['community_announcement_published', { icon: '📢', tint: 'bg-rose-100', label: '社区公告' }],
  ['community_news_published', { icon: '📰', tint: 'bg-sky-100', label: '社区资讯' }],
  ['community_post_published', { icon: '💬', tint: 'bg-teal-100', label: '官方话题' }],
  ['system_announcement', { icon: '📢', tint: 'bg-rose-100', label: '系统公告' }],
  ['manual_notification', { icon: '📢', tint: 'bg-rose-100', label: '系统消息' }],
  ['training_reminder', { icon: '🔔', tint: 'bg-amber-100', label: '训练提醒' }],
])

/** How the notification centre draws a kind. */
export const lookOf = (kind: string) => LOOKS.get(kind) ?? other

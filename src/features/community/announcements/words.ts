/*
 * Holds the labels, icons and colour classes of announcements and picks them by the fields of a
 * record. A category or level that isn't listed is shown like an ordinary notice.
 */
import type { Announcement } from '@/api/community'

/** Each category with its colours: the bar of a card, and the faces of its icon and chip. */
export const ANNOUNCEMENT_CATEGORIES = [
  { value: 'notice', label: '通知', icon: '📢', bar: 'bg-sky-500', face: 'bg-sky-50 text-sky-700' },
  {
    value: 'system',
    label: '系统维护',
    icon: '🛠️',
    bar: 'bg-slate-500',
    face: 'bg-slate-100 text-slate-700',
  },
  {
    value: 'update',
    label: '功能更新',
    icon: '✨',
    bar: 'bg-violet-500',
    face: 'bg-violet-50 text-violet-700',
  },
  { value: 'activity', label: '活动', icon: '🎁', bar: 'bg-rose-500', face: 'bg-rose-50 text-rose-700' },
  { value: 'policy', label: '规则制度', icon: '📜', bar: 'bg-amber-500', face: 'bg-amber-50 text-amber-700' },
]

/**
 * The keys are the values of an announcement's level; info has to stay, as levelOf falls back to
 * it.
 */
const LEVELS = {
  urgent: {
    label: '紧急',
    mark: '🚨',
    chip: 'bg-rose-50 text-rose-700',
    surface: 'from-rose-700 via-red-700 to-orange-700',
  },
  important: {
    label: '重要',
    mark: '⚠️',
    chip: 'bg-amber-50 text-amber-700',
    surface: 'from-amber-700 via-orange-700 to-rose-700',
  },
  info: {
    label: '通知',
    mark: '📢',
    chip: 'bg-sky-50 text-sky-700',
    surface: 'from-sky-700 via-blue-700 to-indigo-700',
  },
}

/**
 * The fallback is the first entry, so 'notice' must stay at the head of the list.
 */
export const categoryOf = ({ category }: Announcement) =>
  ANNOUNCEMENT_CATEGORIES.find(({ value }) => value === category) ?? ANNOUNCEMENT_CATEGORIES[0]!

/**
 * Object.hasOwn keeps inherited names out: a level of 'constructor' gives info and not a function.
 */
export const levelOf = ({ level = '' }: Announcement) =>
  Object.hasOwn(LEVELS, level) ? LEVELS[level as keyof typeof LEVELS] : LEVELS.info

/** Whom an announcement addresses when that isn't everybody. */
export function audienceOf({ scope }: Announcement) {
  // A missing scope counts as 'all', and the empty string tells that there is nothing to show.
  if (!scope || scope === 'all') return ''
  return ({ organization: '机构', role: '角色' } as Record<string, string>)[scope] ?? '范围'
}

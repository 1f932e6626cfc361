/*
 * Holds two constant lists: the tiles that lead from the question bank to routes of their own, and
 * the shortcuts to the user's panels. A tile carries a path in `to`, while a shortcut carries a
 * `PanelTab` key, so a misspelt panel doesn't compile. `signedIn` is only a mark here: whatever
 * shows the tiles has to act on it.
 */
import type { IconEntry } from '@/ui/IconGrid.vue'
import type { PanelTab } from '../hub/tabs'

export interface Entry extends IconEntry {
  to: string
  /** Not for guests. */
  signedIn?: boolean
}

/**
 * Spread into a tile, so both fields land on the entry itself. The badge restricts nothing here,
 * which is why the tiles that use it set `signedIn` as well.
 */
const VIP = { badge: 'VIP', badgeType: 'vip' }
/**
 * Builds a CSS background value: `tint('#d5ebe7', '#eef7f5')` gives `linear-gradient(135deg,
 * #d5ebe7, #eef7f5)`. The `tint` field of `SHORTCUTS` is something else, a class name.
 */
const tint = (from: string, to: string) => `linear-gradient(135deg, ${from}, ${to})`

/** What the question bank leads to. */
// prettier-ignore
export const ENTRIES: Entry[] = [
  { key: 'memorize', label: '背题模式', icon: '📖', to: '/exams/memorize', color: tint('#d5ebe7', '#eef7f5') },
  { key: 'list', label: '试卷', icon: '📋', to: '/exams/list', color: tint('#dbeafe', '#eff6ff') },
  { key: 'personalized', label: '个性化试卷', icon: '✨', to: '/exams/personalized', signedIn: true, ...VIP, color: tint('#fde68a', '#fffbeb') },
  { key: 'timed', label: '限时试卷', icon: '⏱️', to: '/exams/timed', color: tint('#e2e8f0', '#f8fafc') },
  { key: 'paid', label: '付费试卷', icon: '💎', to: '/exams/paid', color: tint('#bae6fd', '#f0f9ff') },
  { key: 'daily', label: '每日精练', icon: '🎯', to: '/exams/daily', color: tint('#fecdd3', '#fff1f2') },
  { key: 'member', label: '会员每日一练', icon: '👑', to: '/exams/member', signedIn: true, ...VIP, color: tint('#f6e9c8', '#fbf6e9') },
  { key: 'medical-qc', label: '病历质控', icon: '🔍', to: '/exams/medical-qc', signedIn: true, color: tint('#ddd6fe', '#f5f3ff') },
  { key: 'exam-favorite', label: '试卷收藏', icon: '⭐', to: '/exams/favorite', signedIn: true, color: tint('#fed7aa', '#fff7ed') },
  { key: 'tags', label: '标签刷题', icon: '🏷️', to: '/exams/tags', signedIn: true, ...VIP, color: tint('#bbf7d0', '#f0fdf4') },
]

/** The user's own panels. */
export const SHORTCUTS: { key: PanelTab; label: string; icon: string; tint: string }[] = [
  { key: 'wrong', label: '错题', icon: '📕', tint: 'bg-rose-50' },
  { key: 'favorite', label: '收藏', icon: '⭐', tint: 'bg-amber-50' },
  { key: 'notes', label: '笔记', icon: '📝', tint: 'bg-sky-50' },
  { key: 'my-comments', label: '评论', icon: '💬', tint: 'bg-violet-50' },
  { key: 'likes', label: '点赞', icon: '👍', tint: 'bg-emerald-50' },
]

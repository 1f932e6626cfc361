/*
 * Names the tabs of the hub and ties each to the panel files it shows, and the user's own panels
 * to their headings as well. Both tables are records over their union, so a new tab doesn't
 * compile until it has its entries. The headings also decide at run time, through `isPanelTab`,
 * which text counts as a panel tab.
 */
import type { ExamsShown } from '@/lib/pages'

export type ExamFilter = NonNullable<ExamsShown['examFilter']> | 'free'
export type PanelTab = 'wrong' | 'favorite' | 'notes' | 'my-comments' | 'likes'
export type HubTab = 'bank' | 'public' | 'personalized' | PanelTab

interface Hero {
  icon: string
  title: string
  subtitle: string
}

/** What stands above a panel of one's own. */
export const PANEL_HEROES: Record<PanelTab, Hero> = {
  wrong: { icon: '📕', title: '错题', subtitle: '巩固易错，逐题攻克' },
  favorite: { icon: '⭐', title: '收藏', subtitle: '收藏好题，随时复习' },
  notes: { icon: '📝', title: '笔记', subtitle: '随手记录，沉淀你的学习心得' },
  'my-comments': { icon: '💬', title: '评论', subtitle: '我参与讨论过的题目，回看不迷路' },
  likes: { icon: '👍', title: '点赞', subtitle: '我点赞过的精彩评论' },
}

/**
 * `Object.hasOwn` leaves out inherited names, so a text such as `toString` is no tab.
 */
export const isPanelTab = (tab: unknown): tab is PanelTab =>
  typeof tab === 'string' && Object.hasOwn(PANEL_HEROES, tab)

/** The files in `panels/` that each tab shows, from top to bottom. */
export const TAB_PANELS: Record<HubTab, string[]> = {
  bank: ['QuestionBankHome', 'QuestionBankPracticePanel'],
  public: ['PublicExams'],
  personalized: ['PersonalizedExams'],
  wrong: ['WrongQuestionPanel'],
  favorite: ['FavoriteQuestionPanel'],
  notes: ['StudyNotePanel'],
  'my-comments': ['MyCommentedQuestionPanel'],
  likes: ['LikedCommentPanel'],
}

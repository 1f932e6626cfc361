import type { QuestionBankCategories, SavedProgress } from '@/api/exam'
import { effectiveFreeLimit } from '../lists/categories'

export const PRACTICE_PAGE_SIZE = 10

const TAG = 'tag:'
/** The questions of a tag, whatever their category, are practised as a category of their own. */
export const categoryOfTag = (tag: string) => TAG + tag
/** The tag of such a category, else nothing. */
export const tagOf = (categoryId: string) => (categoryId.startsWith(TAG) ? categoryId.slice(TAG.length) : '')

/** Where somebody stopped in a category; numbers from 1. */
export interface Stop {
  last: number
  finished: boolean
}

export function stopOf(
  saved: SavedProgress | undefined,
  { categories = [], default_free_limit }: Partial<QuestionBankCategories>,
): Stop | null {
  if (!saved) return null
  const own = categories.find(({ id }) => id === saved.category_id)
  const limit = effectiveFreeLimit(own?.free_limit, default_free_limit)
  const last = Math.min((saved.position || 0) + 1, Math.max(1, limit))
  const reachable = Math.min(saved.total || 0, limit)
  return { last, finished: reachable > 0 && last >= reachable }
}

import type { QuestionBankCategory } from '@/api/exam'

/** How many questions of a category are free, until the server says so. */
export const QUESTION_BANK_FREE_LIMIT = 10

type Named = Pick<QuestionBankCategory, 'name' | 'code'>
type Counted = Partial<Pick<QuestionBankCategory, 'count' | 'free_limit' | 'locked_count'>>

/** Negative limits mean no limit. */
export function effectiveFreeLimit(limit: number | null | undefined, usual = QUESTION_BANK_FREE_LIMIT) {
  const value = limit ?? usual
  return value < 0 ? Infinity : value
}

/** Questions of a category that a non-member doesn't get to see. */
export const lockedCountOf = ({ locked_count, count = 0, free_limit }: Counted, usual?: number) =>
  locked_count ?? Math.max(0, count - effectiveFreeLimit(free_limit, usual))

const categoryCode = ({ code, name }: Named) => code?.trim() || (/^[a-z]+\d*/i.exec(name.trim())?.[0] ?? '')
const letterOf = (code: string) => /[a-z]/i.exec(code)?.[0].toUpperCase() ?? ''
const isDomain = (code: string) => /^[a-z]$/i.test(code)

/** "内科学" of "A 内科学". */
export function stripCodePrefix(name: string, code: string) {
  const whole = name.trim()
  if (!code || !whole.toUpperCase().startsWith(code.toUpperCase())) return whole
  return whole.slice(code.length).replace(/^[\s.、:：·-]+/, '') || whole
}

export interface CategoryGroup {
  /** "A" to "Z", or "#". */
  letter: string
  name: string
  count: number
  /** The category of the whole field, where it has questions of its own. */
  domain: QuestionBankCategory | null
  subs: (QuestionBankCategory & { displayName: string })[]
}

/** The categories by the letter of their code: a code of one letter names the field, longer ones its parts. */
export function groupCategoriesByLetter(categories: QuestionBankCategory[]): CategoryGroup[] {
  const groups = new Map<string, CategoryGroup>()
  const groupOf = (letter: string) => {
    const name = letter === '#' ? '其他分类' : letter
    const group = groups.get(letter) ?? { letter, name, count: 0, domain: null, subs: [] }
    groups.set(letter, group)
    return group
  }
  for (const category of categories) {
    const code = categoryCode(category)
    if (!isDomain(code)) continue
    const group = groupOf(letterOf(code))
    if (group.domain) continue
    group.domain = category
    group.name = stripCodePrefix(category.name, code)
  }
  for (const category of categories) {
    const code = categoryCode(category)
    if (isDomain(code) || !category.count) continue
    const displayName = stripCodePrefix(category.name, code)
    groupOf(letterOf(code) || '#').subs.push({ ...category, displayName })
  }
  return [...groups.values()]
    .map((group) => {
      const parts = group.subs.reduce((sum, { count }) => sum + count, 0)
      const domain = group.domain?.count ? group.domain : null
      return { ...group, domain, count: Math.max(domain?.count ?? 0, parts) }
    })
    .filter(({ domain, subs }) => domain || subs.length)
}

import { midnight } from '../core'
import { honours, rankHonours } from '../seed/honours'
import { BREADTH, ranks, type Rank } from '../seed/ranks'
import type { CreditRecord } from './credits'

type Records = readonly CreditRecord[]

export const totalOf = (records: Records) => records.reduce((total, { amount }) => total + amount, 0)

/** What somebody has earned since a time, whatever was spent. */
export const earnedSince = (records: Records, since = 0) =>
  totalOf(records.filter(({ amount, created_at }) => amount > 0 && Date.parse(created_at) >= since))

/** When this week began, on Monday; and this month. */
export function thisWeek() {
  const day = new Date(midnight())
  return day.setDate(day.getDate() - ((day.getDay() + 6) % 7))
}
export const thisMonth = () => new Date(midnight()).setDate(1)

/** What a rank asks for besides credits. */
export const conditionsOf = ({ rank_code }: Rank, records: Records) =>
  (BREADTH[rank_code] ?? []).map(({ module, kinds, description }) => {
    const current_value = records.filter(
      (one) => one.module === module && one.credit_type === 'first_time',
    ).length
    return { type: module, description, is_met: current_value >= kinds, current_value, required_value: kinds }
  })

/** The ranks that somebody has reached, the highest last. What is spent takes none of them away. */
export function ranksReached(records: Records) {
  const reached = [{ rank: ranks[0]!, at: '' }]
  let total = 0
  for (const [index, { amount, created_at: at }] of records.entries()) {
    total += amount
    const open = (rank: Rank | undefined): rank is Rank =>
      rank !== undefined &&
      total >= rank.credit_range.min &&
      conditionsOf(rank, records.slice(0, index + 1)).every(({ is_met }) => is_met)
    for (let next = ranks[reached.length]; open(next); next = ranks[reached.length])
      reached.push({ rank: next, at })
  }
  return reached
}

const percent = (part: number, whole: number) => Math.min(100, Math.max(0, Math.round((100 * part) / whole)))

export function standingOf(records: Records) {
  const total = totalOf(records)
  const { rank } = ranksReached(records).at(-1)!
  const next = ranks[rank.rank_level]
  const { min } = rank.credit_range
  return {
    total,
    rank,
    next,
    missing: next && Math.max(0, next.credit_range.min - total),
    percentage: next ? percent(total - min, next.credit_range.min - min) : 100,
  }
}

/** Every honour, with the day on which it was won or how far it is away. */
export function honoursOf(records: Records) {
  const total = totalOf(records)
  const reached = ranksReached(records)
  return [
    ...rankHonours.map((honour, index) => ({
      ...honour,
      obtained_at: reached[index + 1]?.at ?? null,
      // credits alone don't win it
      percentage: Math.min(99, percent(total, ranks[index + 1]!.credit_range.min)),
    })),
    ...honours.map(({ needed, counts, ...honour }) => {
      const own = records.filter(counts)
      return {
        ...honour,
        obtained_at: own[needed - 1]?.created_at ?? null,
        percentage: percent(own.length, needed),
      }
    }),
  ]
}

import type { Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { CurrentRank } from '@/api/rank'
import { LIN, STUDENT, mine, reply, table } from '../core'
import { ranks } from '../seed/ranks'

/** Everybody's credits; whoever isn't listed has none yet. */
export const credits = table<{ id: string; credits: number }>('credits', () => [
  { id: LIN, credits: 1268 },
  { id: STUDENT, credits: 346 },
])

export function rankProgress(userId: string) {
  const current_credits = credits.get(userId)?.credits ?? 0
  const current = ranks.findLast(({ credit_range }) => credit_range.min <= current_credits) ?? ranks[0]!
  const next = ranks.find(({ rank_level }) => rank_level === current.rank_level + 1)
  const { min } = current.credit_range
  const percentage = next ? Math.floor((100 * (current_credits - min)) / (next.credit_range.min - min)) : 100
  return { current_credits, current, next, percentage }
}

export default function area(api: Hono) {
  api.get('/ranks/all', (c) => c.json({ success: true, data: { ranks } }))
  api.get('/ranks/current/:id', (c) => {
    const id = c.req.param('id')
    mine(c, id)
    const { current, next, current_credits, percentage } = rankProgress(id)
    const { rank_code: code, rank_level: level, rank_name: name, description } = current
    const next_rank = next && {
      name: next.rank_name,
      credits_needed: next.credit_range.min - current_credits,
      conditions_status: [],
    }
    return reply<ApiResult<CurrentRank>>(c, {
      success: true,
      data: {
        current_rank: { code, level, name, description },
        progress: { current_credits, percentage },
        next_rank,
      },
    })
  })
}

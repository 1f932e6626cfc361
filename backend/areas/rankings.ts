/*
 * Builds three boards from the same rows: by total credits, by this week's credits and by total
 * within one organisation. The boards that are sent pass through answer, which hides anonymous
 * people from other readers and then cuts out a page. A person's own position is looked up in the
 * unhidden rows instead, so choosing to be anonymous doesn't lose them their place. The setting
 * behind that choice is saved here, in appearances.
 */
import type { Context, Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { RankingList, RankingPosition } from '@/api/ranking'
import { mine, paged, refuse, reply, signedIn } from '../core'
import { creditsOf } from '../model/credits'
import { appearances, board } from '../model/rankings'
import { standingOf } from '../model/standing'

type Board = ReturnType<typeof board>

/** Whoever stays anonymous is known to nobody but themselves. */
const shown = (rows: Board, userId: string) =>
  rows.map(({ id, name, anonymous, is_vip, organization_name, rank, total, week }, index) => ({
    user_id: anonymous && id !== userId ? `anonymous-${index + 1}` : id,
    user_name: anonymous ? '' : name,
    is_anonymous: anonymous,
    is_vip,
    organization_name,
    current_rank: rank,
    total_credits: total,
    period_credits: week,
  }))

function answer(c: Context, rows: Board) {
  const { items, ...page } = paged(c, shown(rows, signedIn(c).id))
  return reply<ApiResult<RankingList>>(c, { success: true, data: { rankings: items, ...page } })
}

/** Who has earned how much: everywhere, in an organisation, this week. */
export default function area(api: Hono) {
  api.get('/rankings/national', (c) => answer(c, board('total')))
  api.get('/rankings/weekly', (c) => answer(c, board('week')))
  api.get('/rankings/organization/:id', (c) => answer(c, board('total', c.req.param('id'))))

  api.get('/rankings/my-position/:id', (c) => {
    const userId = c.req.param('id')
    const { user } = mine(c, userId)
    // findIndex counts from 0, so the first row gives 1. Somebody who isn't on the board gives -1,
    // then 0, which becomes null.
    const place = (rows: Board) => rows.findIndex(({ id }) => id === userId) + 1 || null
    return reply<ApiResult<RankingPosition>>(c, {
      success: true,
      data: {
        national_rank: place(board('total')),
        organization_rank: user?.organization_id ? place(board('total', user.organization_id)) : null,
        weekly_rank: place(board('week')),
        current_rank: standingOf(creditsOf(userId)).rank.rank_code,
      },
    })
  })

  api.put('/rankings/settings/:id', async (c) => {
    const id = c.req.param('id')
    mine(c, id)
    const { display_mode } = await c.req.json<{ display_mode?: unknown }>()
    // Checked before saving, so appearances holds one of these two words for each person who has
    // chosen through this route.
    if (display_mode !== 'public' && display_mode !== 'anonymous') return refuse.invalid('display_mode')
    appearances.put({ id, display_mode })
    return reply<{ success: boolean }>(c, { success: true })
  })
}

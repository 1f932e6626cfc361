/*
 * Loads four things about the user side by side when the page is set up, and again on refresh.
 * Rank, coupons and points go into remembered values; membership is handed to the store and isn't
 * returned, though refresh reloads it too.
 */
import { couponAPI } from '@/api/coupon'
import { membershipAPI } from '@/api/membership'
import { pointAPI } from '@/api/point'
import { rankAPI, type CurrentRank } from '@/api/rank'
import { isRankCode } from '@/lib/ranks'
import { granted } from '@/lib/reply'
import { store } from '@/store'
import { keepMembership } from '@/store/membership'
import { remembered } from '@/store/remembered'
import { useLoaded } from '@/ui/useLoaded'

/**
 * The code may come in several places, and an empty one falls through to the next: { current_rank:
 * { code: '' }, rank_code: 'a' } gives 'a'.
 */
function rankCodeOf({ current_rank, rank_code, code }: CurrentRank) {
  const named = typeof current_rank === 'string' ? current_rank : current_rank?.code
  return named || rank_code || code
}

/**
 * Rank, coupons, points and membership of the signed-in user. Each visit of the tab builds the page anew; it opens
 * with what the last one knew.
 */
export function useMineOverview() {
  const immediate = store.isRealUser
  const userId = store.userId ?? ''
  const known = remembered<string>('rank')
  const rank = useLoaded(
    async () => {
      const code = rankCodeOf(granted(await rankAPI.getCurrentRank(userId)))
      // An unknown code must not reach the page, so the last known rank stands in.
      return isRankCode(code) ? code : (known.value ?? 'yi_tu')
    },
    { into: known, immediate },
  )
  const coupons = useLoaded(async () => (await couponAPI.mine('available')).items?.length ?? 0, {
    into: remembered('coupons'),
    immediate,
  })
  // A missing or unreadable balance becomes NaN and then 0.
  const points = useLoaded(async () => Number((await pointAPI.account()).balance) || 0, {
    into: remembered('points'),
    immediate,
  })
  const membership = useLoaded(async () => keepMembership(userId, granted(await membershipAPI.status())), {
    immediate,
  })

  const refresh = () => Promise.all([rank, coupons, points, membership].map((part) => part.reload()))
  return { rank, coupons, points, refresh }
}

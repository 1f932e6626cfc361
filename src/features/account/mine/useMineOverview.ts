import { reactive, ref } from 'vue'
import { couponAPI } from '@/api/coupon'
import { membershipAPI, type MembershipStatus } from '@/api/membership'
import { pointAPI } from '@/api/point'
import { rankAPI, type CurrentRank } from '@/api/rank'
import { isRankCode } from '@/lib/ranks'
import { store } from '@/store'
import { inTime } from '../inTime'

/** Null is what hasn't been heard yet. */
const nothing = () => ({
  rank: null as string | null,
  coupons: null as number | null,
  points: null as number | null,
  membership: null as MembershipStatus | null,
})

/** Each visit of the tab builds the page anew; it opens with what the last one knew of the same user. */
let known = { userId: '', facts: reactive(nothing()) }

function rankCodeOf({ current_rank, rank_code, code }: CurrentRank) {
  const named = typeof current_rank === 'string' ? current_rank : current_rank?.code
  return named || rank_code || code
}

/** Rank, coupons, points and membership of the signed-in user. What can't be loaded stays as it was. */
export function useMineOverview() {
  const userId = store.isRealUser ? (store.userId ?? '') : ''
  if (known.userId !== userId) known = { userId, facts: reactive(nothing()) }
  const { facts } = known
  const loading = ref(Boolean(userId))

  async function loadRank() {
    const { success, data } = await rankAPI.getCurrentRank(userId)
    if (!success || !data) return
    const code = rankCodeOf(data)
    if (isRankCode(code)) facts.rank = code
    else facts.rank ??= 'yi_tu'
  }
  async function loadCoupons() {
    facts.coupons = (await couponAPI.mine('available')).items?.length ?? 0
  }
  async function loadPoints() {
    facts.points = Number((await pointAPI.account()).balance) || 0
  }
  async function loadMembership() {
    facts.membership = (await membershipAPI.status()).data ?? facts.membership
  }

  const loadMineOverview = () => Promise.allSettled([loadRank(), loadCoupons(), loadPoints()])

  async function loadAll() {
    await inTime(Promise.allSettled([loadMineOverview(), loadMembership()]), 15).catch(() => undefined)
    loading.value = false
  }

  return { facts, loading, loadMineOverview, loadAll }
}

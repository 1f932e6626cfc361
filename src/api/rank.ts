/*
 * Reads ranks, benefits, statistics and promotion history, and asks the server to check for a
 * promotion. The typed replies come wrapped in `ApiResult` with data that may be null, and many
 * fields inside are optional, so readers must guard both levels. A check that promotes can give a
 * record id, which `getPromotionReport` then takes.
 */
import { at, get, post, type ApiResult, type Id } from './call'

export interface CurrentRank {
  /** Older servers give the code alone. */
  current_rank?: { code?: string; level?: number; name?: string; description?: string } | string
  rank_code?: string
  code?: string
  progress?: { current_credits?: number; percentage?: number }
  next_rank?: {
    /**
     * Once `next_rank` is present, its name and credits are too; the conditions may still be
     * missing.
     */
    name: string
    credits_needed: number
    conditions_status?: Array<{
      type: string
      description: string
      is_met: boolean
      current_value: string | number
      required_value: string | number
    }>
  } | null
}

export interface RankLevel {
  rank_code: string
  rank_level: number
  rank_name: string
  color_theme?: string
  /** `max` is empty where the rank has no upper bound. */
  credit_range?: { min?: number; max?: number | null }
  description?: string
}

export interface PromotionCheck {
  /** True once for each promotion. */
  promoted?: boolean
  promotion_record_id?: string
}

export interface PromotionReport {
  from_rank_info?: { name?: string } | null
  to_rank_info?: { code?: string; name?: string } | null
  report?: { highlights?: string[] } | null
  new_benefits?: Array<{ benefit_code: string; benefit_name: string }> | null
}

export const rankAPI = {
  getAllRanks: () => get<ApiResult<{ ranks?: RankLevel[] } | null>>('/ranks/all'),
  getCurrentRank: (userId: Id) => get<ApiResult<CurrentRank | null>>(at`/ranks/current/${userId}`),
  getBenefits: (id: Id) => get(at`/ranks/benefits/${id}`),
  getPromotionHistory: (id: Id, page = 1, page_size = 20) =>
    get(at`/ranks/promotion-history/${id}`, { page, page_size }),
  getPromotionReport: (recordId: Id) =>
    get<ApiResult<PromotionReport | null>>(at`/ranks/promotion-report/${recordId}`),
  getStatistics: (id: Id) => get(at`/ranks/statistics/${id}`),
  // A POST, not a read: since `promoted` is true once for each promotion, a caller that drops the
  // reply can't get it again by repeating the call.
  checkPromotion: (userId: Id) =>
    post<ApiResult<PromotionCheck | null>>(at`/ranks/check-promotion/${userId}`),
  getRankDetail: (id: Id) => get(at`/ranks/detail/${id}`),
}

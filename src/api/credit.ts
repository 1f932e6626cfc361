/*
 * Covers the credits that a user earns by training: the totals, the way to the next rank, the
 * single records and the exchange into continuing education credits. The reads name the user in
 * the path, whereas `exchange` carries the id in its body. Callers take an exchange type from
 * `getExchangeOptions`, pass it to `exchange` and find the outcome in `getExchangeRecords`.
 */
import { at, get, post, type ApiResult, type Id, type PageQuery } from './call'

export interface CreditSummary {
  total_credits?: number
  weekly_credits?: number
  monthly_credits?: number
  credits_to_next_rank?: number | null
  /** What was earned, by module. */
  module_breakdown?: Record<string, number>
}

export interface CreditProgress {
  current_rank?: string
  current_rank_name?: string
  /**
   * Together with `rank_max` this bounds the current rank; with a null upper bound no span can be
   * computed from the two.
   */
  rank_min?: number | null
  /** Null where the rank has no upper bound. */
  rank_max?: number | null
  progress_percentage?: number
  /** Absent at the highest rank. */
  next_rank?: string | null
  next_rank_name?: string | null
  credits_to_next?: number | null
}

export interface CreditRecord {
  id: string
  module: string
  credit_type: string
  description: string
  amount: number
  created_at?: string
}

export interface CreditExchangeOption {
  type: string
  name: string
  /**
   * A text for display; calculate with `system_credits_per_unit`, which is a number.
   */
  ratio: string
  system_credits_per_unit: number
  /** In continuing education credits. */
  max_exchange?: number | null
  unlimited?: boolean
}

export interface CreditExchangeRecord {
  id: string
  /**
   * What the exchange yields, while `system_credits` is what it costs.
   */
  target_credits: number
  system_credits: number
  created_at?: string
  status: string
  certificate_number?: string
}

export interface CreditRecordPage {
  records?: CreditRecord[]
  total_pages?: number
}

export const creditAPI = {
  getSummary: (userId: Id) => get<ApiResult<CreditSummary | null>>(at`/credits/summary/${userId}`),
  // `module` shares one object with the paging fields, so keep it in the query when turning the
  // page.
  getRecords: (userId: Id, query: PageQuery & { module?: string } = {}) =>
    get<ApiResult<CreditRecordPage | null>>(at`/credits/records/${userId}`, query),
  getExchangeOptions: (userId: Id) =>
    get<ApiResult<{ exchange_options?: CreditExchangeOption[] } | null>>(
      at`/credits/exchange/options/${userId}`,
    ),
  exchange: (body: { user_id: Id; exchange_type: string; amount: number }) =>
    post<ApiResult<{ target_credits_obtained?: number } | null>>('/credits/exchange', body),
  getExchangeRecords: (userId: Id, page = 1, page_size = 20) =>
    get<ApiResult<{ records?: CreditExchangeRecord[] } | null>>(at`/credits/exchange/records/${userId}`, {
      page,
      page_size,
    }),
  getProgress: (userId: Id) => get<ApiResult<CreditProgress | null>>(at`/credits/progress/${userId}`),
}

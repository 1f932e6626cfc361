/*
 * Reads the national, organisation and weekly rankings and one user's own places, and saves how a
 * user is displayed. The three lists share one query type and one reply type, so a reader can
 * treat them alike.
 */
import { at, get, put, type ApiResult, type Id, type PageQuery } from './call'

type RankingQuery = PageQuery & { user_id?: Id }

/** Somebody's places, counted from 1; empty where they have none. */
export interface RankingPosition {
  national_rank?: number | null
  organization_rank?: number | null
  weekly_rank?: number | null
  current_rank?: string
}

export interface RankingEntry {
  user_id: string
  user_name?: string
  is_anonymous?: boolean
  is_vip?: boolean
  organization_name?: string
  current_rank?: string
  total_credits?: number
  /** Earned this week. */
  period_credits?: number
}

export interface RankingList {
  rankings?: RankingEntry[]
}
/**
 * The data may be null, and `rankings` may be missing inside it, so both need a check before the
 * list is read.
 */
type Board = ApiResult<RankingList | null>

export const rankingAPI = {
  getNational: (query: RankingQuery = {}) => get<Board>('/rankings/national', query),
  getOrganization: (organizationId: Id, query: RankingQuery = {}) =>
    get<Board>(at`/rankings/organization/${organizationId}`, query),
  getWeekly: (query: RankingQuery = {}) => get<Board>('/rankings/weekly', query),
  getMyPosition: (userId: Id) => get<ApiResult<RankingPosition | null>>(at`/rankings/my-position/${userId}`),
  updateSettings: (userId: Id, body: { display_mode: string }) =>
    put<{ success: boolean }>(at`/rankings/settings/${userId}`, body),
}

import { at, get, put, type Id, type PageQuery } from './call'

type RankingQuery = PageQuery & { user_id?: Id }

export const rankingAPI = {
  getNational: (query: RankingQuery = {}) => get('/rankings/national', query),
  getOrganization: (organizationId: Id, query: RankingQuery = {}) =>
    get(at`/rankings/organization/${organizationId}`, query),
  getWeekly: (query: RankingQuery = {}) => get('/rankings/weekly', query),
  getMyPosition: (userId: Id) => get(at`/rankings/my-position/${userId}`),
  updateSettings: (userId: Id, body: { display_mode: string }) => put(at`/rankings/settings/${userId}`, body),
}

/*
 * Calls for the activity area: daily opening, streaks, reports, contests and rewards. Each member
 * only builds a path with a query or body and returns the promise of the shared `get` or `post`,
 * so no state is kept here.
 */
import { at, filled, get, post, type Id, type PageQuery } from './call'

export const activityAPI = {
  home: () => get('/activity/home'),
  banner: () => get('/activity/banner'),
  streak: () => get('/activity/streak'),
  report: (period = 'year') => get('/activity/report', { period }),
  streakMakeup: (date: string) => post('/activity/streak/makeup', { date }),
  streakSeed: (last_date: string, days: number) => post('/activity/streak/seed', { last_date, days }),
  openDaily: () => post('/activity/daily/open'),
  // An absent or empty date becomes undefined and is left out of the query.
  dailyStats: (date?: string) => get('/activity/daily/stats', { date: filled(date) }),
  contestHistory: (query: PageQuery = {}) => get('/activity/contests/history', query),
  contestDetail: (id: Id) => get(at`/activity/contests/${id}`),
  startContest: (id: Id) => post(at`/activity/contests/${id}/start`),
  leaderboard: (id: Id, query: PageQuery = {}) => get(at`/activity/contests/${id}/leaderboard`, query),
  rewards: (limit = 50) => get('/activity/rewards', { limit }),
}

/*
 * Wraps the requests for matches, quick joining, opponent search and the leaderboard. Each method
 * makes one request and keeps nothing, so the caller carries the match id from one step to the
 * next. Optional ids pass through `filled`, which leaves empty ones out.
 */
import { at, filled, get, post, type Id, type PageQuery } from './call'

export interface NewMatch {
  mode?: string
  scope?: string
  inviteeId?: Id | null
  isPublic?: boolean
}

export const pkAPI = {
  home: () => get('/pk/home'),
  listMatches: (query: PageQuery = {}) => get('/pk/matches', query),
  create: ({ mode = 'async', scope = 'all', inviteeId, isPublic = true }: NewMatch = {}) =>
    post('/pk/matches', { mode, scope, invitee_id: filled(inviteeId), public: isPublic }),
  lobby: () => get('/pk/lobby'),
  // An empty field is left out: roomCode '88' with matchId '' sends only `room_code`.
  join: ({ matchId, roomCode }: { matchId?: Id | null; roomCode?: string | null } = {}) =>
    post('/pk/matches/join', { match_id: filled(matchId), room_code: filled(roomCode) }),
  getMatch: (id: Id) => get(at`/pk/matches/${id}`),
  cancel: (id: Id) => post(at`/pk/matches/${id}/cancel`),
  next: (id: Id) => post(at`/pk/matches/${id}/next`),
  // An unmeasured time travels as null, since JSON keeps null but drops undefined.
  answer: (id: Id, question_id: Id, answer: unknown, elapsed_ms: number | null = null) =>
    post(at`/pk/matches/${id}/answer`, { question_id, answer, elapsed_ms }),
  searchOpponents: (keyword: string) => get('/pk/opponents/search', { keyword }),
  quickJoin: (scope = 'all', real_only = false) => post('/pk/quick/join', { scope, real_only }),
  quickStatus: () => get('/pk/quick/status'),
  quickLeave: () => post('/pk/quick/leave'),
  leaderboard: (period = 'wins') => get('/pk/leaderboard', { period }),
}

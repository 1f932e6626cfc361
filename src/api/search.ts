import { get, post, truthy } from './call'

export const searchAPI = {
  search: (q: string, { types, limitPerType = 3 }: { types?: string; limitPerType?: number } = {}) =>
    get('/search', { q, types: truthy(types), limit_per_type: limitPerType, caps: 'study' }),
  discover: () => get('/search/discover'),
  /** Never fails: a search must not suffer from its log. */
  log: (body: object): Promise<void> =>
    post('/search/log', body).then(
      () => undefined,
      () => undefined,
    ),
}

import { at, get, post, type Id, type PageQuery } from './call'

export const creditAPI = {
  getSummary: (userId: Id) => get(at`/credits/summary/${userId}`),
  getRecords: (userId: Id, query: PageQuery & { module?: string } = {}) =>
    get(at`/credits/records/${userId}`, query),
  getExchangeOptions: (userId: Id) => get(at`/credits/exchange/options/${userId}`),
  exchange: (body: { user_id: Id; exchange_type: string; amount: number }) => post('/credits/exchange', body),
  getExchangeRecords: (userId: Id, page = 1, page_size = 20) =>
    get(at`/credits/exchange/records/${userId}`, { page, page_size }),
  getProgress: (userId: Id) => get(at`/credits/progress/${userId}`),
}

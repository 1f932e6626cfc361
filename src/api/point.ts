import { at, get, post, type Id, type PageQuery } from './call'

export const pointAPI = {
  account: () => get('/points/account'),
  transactions: (query: PageQuery = {}) => get('/points/transactions', query),
  exchangeItems: () => get('/points/exchange-items'),
  exchange: (id: Id) => post(at`/points/exchange/${id}`),
  exchangeRecords: (query: PageQuery = {}) => get('/points/exchange-records', query),
  exchangeHint: (query: object = {}) => get('/points/exchange-hint', query),
}

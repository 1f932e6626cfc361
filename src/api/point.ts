/*
 * Reads the points account, its transactions and the exchange records, and exchanges points by
 * posting an item's id. List queries default to an empty object, which adds no parameters.
 */
import { at, get, post, type Id, type PageQuery } from './call'

export interface PointsAccount {
  balance?: number
  total_earned?: number
  total_spent?: number
}

export const pointAPI = {
  account: () => get<PointsAccount>('/points/account'),
  transactions: (query: PageQuery = {}) => get('/points/transactions', query),
  exchangeItems: () => get('/points/exchange-items'),
  exchange: (id: Id) => post(at`/points/exchange/${id}`),
  exchangeRecords: (query: PageQuery = {}) => get('/points/exchange-records', query),
  exchangeHint: (query: object = {}) => get('/points/exchange-hint', query),
}

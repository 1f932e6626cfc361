/*
 * Reads the wallet and its transactions and handles top-ups: creating an order gives an
 * `out_trade_no`, with which the caller then asks for the status.
 */
import { at, get, post, type Id } from './call'
import { paymentAPI } from './payment'

export const walletAPI = {
  getMyWallet: () => get('/wallet'),
  listMyTransactions: (query: { page?: number; per_page?: number; tx_type?: string } = {}) =>
    get('/wallet/transactions', query),
  createAlipayTopupOrder: ({ amount_cny }: { amount_cny?: number } = {}) =>
    post<{ out_trade_no: string; order_str: string }>('/wallet/topup/alipay-create', { amount_cny }),
  queryTopupStatus: (out_trade_no: Id) => get<{ status: string }>(at`/wallet/topup/${out_trade_no}/status`),
  getTopupChannels: paymentAPI.getPayChannels,
}

/*
 * Creates Alipay payments and asks for their status, pays expert-service orders from the wallet
 * and lists the payment channels.
 */
import { at, get, post, type Id } from './call'

export const paymentAPI = {
  createAlipayPayment: (order_id: Id) => post('/payment/alipay/create', { order_id }),
  queryAlipayPaymentStatus: (id: Id) => get(at`/payment/alipay/orders/${id}/status`),
  payWithWallet: (id: Id) => post(at`/expert-services/orders/${id}/pay-with-wallet`),
  getPayChannels: () => get<{ alipay?: boolean }>('/wallet/topup/channels'),
}

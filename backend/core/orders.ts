import type { Context, Hono } from 'hono'
import { signedIn } from './callers'
import { LIN } from './people'
import { refuse } from './refuse'
import { after, onDue } from './tasks'
import { slice } from './world'

export interface PaidOrder {
  id: string
  user_id: string
  status: string
  amount_cny: number
  pay_method?: string
  paid_at?: string
}

interface Shop<T extends PaidOrder> {
  orders: () => T[]
  /** The status a paid order takes, "paid" unless the area says otherwise. */
  paidStatus?: string
  /** What the buyer gets once the order is settled. */
  settled: (order: T) => void
}

/** What everybody has in the wallet, in yuan. */
export const wallets = slice<Record<string, number>>('wallets', () => ({ [LIN]: 268.5 }))

const shops = new Map<string, Shop<PaidOrder>>()

function settle(shop: Shop<PaidOrder>, order: PaidOrder, method: string) {
  if (order.status !== 'pending_payment') return
  order.status = shop.paidStatus ?? 'paid'
  order.pay_method = method
  order.paid_at = new Date().toISOString()
  shop.settled(order)
}

// Stands in for the payment service: whoever opened it has paid some seconds later.
onDue<{ base: string; id: string }>('alipay', ({ base, id }) => {
  const shop = shops.get(base)
  const order = shop?.orders().find((one) => one.id === id)
  if (shop && order) settle(shop, order, 'alipay')
})

/** The operations that every paid order shares, under the area's own path. */
export function paidOrders<T extends PaidOrder>(api: Hono, base: string, shop: Shop<T>) {
  const common = shop as unknown as Shop<PaidOrder>
  shops.set(base, common)
  const own = (c: Context) => {
    const user = signedIn(c)
    const order = shop.orders().find((one) => one.id === c.req.param('id') && one.user_id === user.id)
    return order ?? refuse(404, '订单不存在')
  }
  const payable = (c: Context) => {
    const order = own(c)
    return order.status === 'pending_payment' ? order : refuse(400, '订单已支付或已取消，请刷新后查看')
  }

  api.get(`${base}/:id`, (c) => c.json({ success: true, data: own(c) }))
  api.post(`${base}/:id/cancel`, (c) => {
    const order = payable(c)
    order.status = 'cancelled'
    return c.json({ success: true, data: order })
  })
  api.post(`${base}/:id/pay/alipay`, (c) => {
    const order = payable(c)
    if (order.amount_cny <= 0) {
      settle(common, order, 'free')
      return c.json({ success: true, settled: true })
    }
    after(6000, 'alipay', { base, id: order.id })
    return c.json({ success: true, settled: false, order_str: `local_alipay&order=${order.id}` })
  })
  api.get(`${base}/:id/pay/alipay/status`, (c) => c.json({ success: true, status: own(c).status }))
  api.post(`${base}/:id/pay/wallet`, (c) => {
    const order = payable(c)
    const balance = wallets()[order.user_id] ?? 0
    if (balance < order.amount_cny) return refuse(400, '钱包余额不足，请先充值')
    wallets()[order.user_id] = Math.round((balance - order.amount_cny) * 100) / 100
    settle(common, order, 'wallet')
    return c.json({ success: true, data: order })
  })
  api.post(`${base}/:id/pay/free`, (c) => {
    const order = payable(c)
    if (order.amount_cny > 0) return refuse(400, '该订单需要支付')
    settle(common, order, 'free')
    return c.json({ success: true, data: order })
  })
}

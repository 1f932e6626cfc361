/*
 * Gives each area that sells something the same routes for reading, cancelling and paying an
 * order. `paidOrders` registers the area's shop under its base path, and the ways to pay all end
 * in `settle`, which marks the order and hands it to the area's `settled`. Alipay is played by a
 * task that falls due later and finds the shop again by that base path.
 */
import type { Context, Hono } from 'hono'
import type { AlipayOrderInfo } from '@/api/call'
import { signedIn } from './callers'
import { LIN } from './people'
import { refuse } from './refuse'
import { reply } from './replies'
import { after, onDue } from './tasks'
import { table, type Table } from './table'
import { now } from './time'

export interface PaidOrder {
  id: string
  user_id: string
  /**
   * Only "pending_payment" can be paid or cancelled; every other value counts as closed here.
   */
  status: string
  amount_cny: number
  pay_method?: string
  paid_at?: string
}

interface Shop<T extends PaidOrder> {
  orders: Table<T>
  /** The status a paid order takes, "paid" unless the area says otherwise. */
  paidStatus?: string
  /** What the buyer gets once the order is settled. */
  settled: (order: T) => void
}

/** What everybody has in the wallet, in yuan; whoever isn't listed has nothing. */
export const wallets = table<{ id: string; balance: number }>('wallets', () => [{ id: LIN, balance: 268.5 }])

/**
 * By base path, because a waiting task carries just the base and the order's id, not the shop with
 * its functions.
 */
const shops = new Map<string, Shop<PaidOrder>>()

function settle(shop: Shop<PaidOrder>, order: PaidOrder, method: string) {
  // Makes settling happen once: if the wallet pays while an Alipay task waits, the task finds the
  // order paid and changes nothing.
  if (order.status !== 'pending_payment') return order
  const paid = { status: shop.paidStatus ?? 'paid', pay_method: method, paid_at: now() }
  // The order is marked as paid before `settled` sees it.
  shop.settled(shop.orders.change(order.id, (one) => Object.assign(one, paid)))
  // Read again, since `settled` may have changed the order further.
  return shop.orders.get(order.id)
}

// Stands in for the payment service: whoever opened it has paid some seconds later.
onDue<{ base: string; id: string }>('alipay', ({ base, id }) => {
  const shop = shops.get(base)
  const order = shop?.orders.get(id)
  if (shop && order) settle(shop, order, 'alipay')
})

/** The operations that every paid order shares, under the area's own path. */
export function paidOrders<T extends PaidOrder>(api: Hono, base: string, shop: Shop<T>) {
  // The routes below use only the fields of `PaidOrder`, so one shape serves all areas.
  const common = shop as unknown as Shop<PaidOrder>
  shops.set(base, common)
  const own = (c: Context) => {
    const user = signedIn(c)
    const order = common.orders.get(c.req.param('id'))
    // Somebody else's order gets the same answer as one that doesn't exist.
    return order?.user_id === user.id ? order : refuse(404, '订单不存在')
  }
  const payable = (c: Context) => {
    const order = own(c)
    return order.status === 'pending_payment' ? order : refuse(400, '订单已支付或已取消，请刷新后查看')
  }

  api.get(`${base}/:id`, (c) => c.json({ success: true, data: own(c) }))
  api.post(`${base}/:id/cancel`, (c) => {
    const order = common.orders.change(payable(c).id, (one) => (one.status = 'cancelled'))
    return c.json({ success: true, data: order })
  })
  api.post(`${base}/:id/pay/alipay`, (c) => {
    const order = payable(c)
    // Nothing to pay: the order is settled at once, and `settled` tells the client that no payment
    // has to be opened.
    if (order.amount_cny <= 0) {
      settle(common, order, 'free')
      return reply<AlipayOrderInfo>(c, { success: true, settled: true })
    }
    // An order cancelled within these six seconds stays cancelled, because `settle` checks the
    // status again.
    after(6000, 'alipay', { base, id: order.id })
    return reply<AlipayOrderInfo>(c, {
      success: true,
      settled: false,
      order_str: `local_alipay&order=${order.id}`,
    })
  })
  api.get(`${base}/:id/pay/alipay/status`, (c) => c.json({ success: true, status: own(c).status }))
  api.post(`${base}/:id/pay/wallet`, (c) => {
    const order = payable(c)
    // No `await` stands between reading the balance and settling, so two calls can't spend the
    // same money. Keep it that way.
    const balance = wallets.get(order.user_id)?.balance ?? 0
    if (balance < order.amount_cny) return refuse(400, '钱包余额不足，请先充值')
    // Rounds to cents, because subtraction leaves tails: 0.3 - 0.1 gives 0.19999999999999998,
    // which is stored as 0.2.
    wallets.put({ id: order.user_id, balance: Math.round((balance - order.amount_cny) * 100) / 100 })
    return c.json({ success: true, data: settle(common, order, 'wallet') })
  })
  api.post(`${base}/:id/pay/free`, (c) => {
    const order = payable(c)
    // Keeps an order with a price from being settled without payment.
    if (order.amount_cny > 0) return refuse(400, '该订单需要支付')
    return c.json({ success: true, data: settle(common, order, 'free') })
  })
}

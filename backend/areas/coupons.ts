/*
 * Lists the signed-in person's own coupons, narrowed to one status if the query names it; without
 * that, coupons of any status are returned.
 */
import type { Hono } from 'hono'
import type { CouponList } from '@/api/coupon'
import { reply, signedIn, table } from '../core'
import { firstCoupons } from '../seed/coupons'

export const coupons = table('coupons', firstCoupons)

export default function area(api: Hono) {
  api.get('/coupons/mine', (c) => {
    const { id } = signedIn(c)
    const status = c.req.query('status')
    const items = coupons
      .all()
      .filter((coupon) => coupon.user_id === id && (!status || coupon.status === status))
    return reply<CouponList>(c, { items })
  })
}

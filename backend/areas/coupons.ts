import type { Hono } from 'hono'
import { signedIn, slice } from '../core'
import { firstCoupons } from '../seed/coupons'

export const coupons = slice('coupons', firstCoupons)

export default function area(api: Hono) {
  api.get('/coupons/mine', (c) => {
    const { id } = signedIn(c)
    const status = c.req.query('status')
    const items = coupons().filter((coupon) => coupon.user_id === id && (!status || coupon.status === status))
    return c.json({ success: true, items })
  })
}

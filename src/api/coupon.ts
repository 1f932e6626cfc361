import { at, filled, get, post, type Id } from './call'

export interface Coupon {
  id: string
  title: string
  /** "amount_off" takes `value` yuan off; any other type leaves the fraction `value` of the price. */
  discount_type: string
  value: number
  min_amount_cny?: number
  service_types?: string[]
  start_at?: string
  end_at?: string
  status: string
}

export interface CouponList {
  items?: Coupon[]
}

export const couponAPI = {
  mine: (status?: string) => get<CouponList>('/coupons/mine', { status: filled(status) }),
  claimCenter: () => get('/coupons/claim-center'),
  claim: (id: Id) => post(at`/coupons/claim/${id}`),
  claimByCode: (code: string) => post('/coupons/claim-code', { code }),
  newcomer: () => get('/coupons/newcomer'),
  newcomerExam: () => get('/coupons/newcomer', { kind: 'exam' }),
}

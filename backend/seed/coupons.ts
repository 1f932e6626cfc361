/*
 * Supplies coupons for two users in different states and for different services. The coupon
 * factory holds the defaults, an open one of 10 off without a minimum, and firstCoupons overrides
 * them and sets validity windows relative to the seed's day.
 */
import { LIN, STUDENT, type Seed } from '../core'

export interface Coupon {
  id: string
  user_id: string
  title: string
  discount_type: 'amount_off' | 'rate'
  /**
   * Read together with discount_type: 20 is an amount to take off, while the rate 0.85 is titled
   * 八五折, so it is the share still to be paid.
   */
  value: number
  min_amount_cny: number
  service_types: string[]
  start_at: string
  end_at: string
  /**
   * Stored as given and not derived from the dates, so a seed row must set a status that fits its
   * window.
   */
  status: 'available' | 'locked' | 'used' | 'expired' | 'revoked'
}

/** A coupon that 林知远 could use, unless told otherwise. */
export const coupon = (fields: Partial<Coupon> & Pick<Coupon, 'id'>): Coupon => ({
  user_id: LIN,
  title: '立减券',
  discount_type: 'amount_off',
  value: 10,
  min_amount_cny: 0,
  service_types: [],
  start_at: '2020-01-01T00:00:00.000Z',
  end_at: '2099-12-31T00:00:00.000Z',
  status: 'available',
  ...fields,
})

export function firstCoupons(seed: Seed): Coupon[] {
  // Covers whole days at both ends: days(-10, 50) opens at midnight ten days back and closes at
  // 23:59 fifty days ahead.
  const days = (from: number, to: number) => ({
    start_at: seed.at(from, '00:00'),
    end_at: seed.at(to, '23:59'),
  })
  return [
    coupon({
      id: 'cp101',
      title: '会员续费立减券',
      value: 20,
      min_amount_cny: 99,
      service_types: ['vip_membership'],
      ...days(-10, 50),
    }),
    coupon({
      id: 'cp102',
      title: '付费试卷八五折',
      discount_type: 'rate',
      value: 0.85,
      service_types: ['exam_purchase'],
      ...days(-5, 25),
    }),
    coupon({
      id: 'cp103',
      title: '集市满减券',
      min_amount_cny: 60,
      service_types: ['market_order'],
      ...days(-2, 28),
    }),
    coupon({
      id: 'cp104',
      title: '病历点评体验券',
      value: 5,
      service_types: ['medical_record_review'],
      status: 'used',
      ...days(-60, -1),
    }),
    coupon({
      id: 'cp105',
      title: '新人礼券',
      value: 5.5,
      min_amount_cny: 30,
      status: 'expired',
      ...days(-90, -60),
    }),
    coupon({
      id: 'cp106',
      user_id: STUDENT,
      title: '学生会员优惠券',
      discount_type: 'rate',
      value: 0.7,
      service_types: ['vip_membership'],
      ...days(-20, 40),
    }),
  ]
}

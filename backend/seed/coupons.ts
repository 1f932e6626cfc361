import { LIN, STUDENT, type Seed } from '../core'

export interface Coupon {
  id: string
  user_id: string
  title: string
  discount_type: 'amount_off' | 'rate'
  value: number
  min_amount_cny: number
  service_types: string[]
  start_at: string
  end_at: string
  status: 'available' | 'locked' | 'used' | 'expired' | 'revoked'
}

export function firstCoupons(seed: Seed): Coupon[] {
  const coupon = (
    id: string,
    user_id: string,
    title: string,
    [discount_type, value, min_amount_cny]: [Coupon['discount_type'], number, number],
    service_types: string[],
    [from, to]: [number, number],
    status: Coupon['status'] = 'available',
  ): Coupon => ({
    id,
    user_id,
    title,
    discount_type,
    value,
    min_amount_cny,
    service_types,
    start_at: seed.at(from, '00:00'),
    end_at: seed.at(to, '23:59'),
    status,
  })
  return [
    coupon('cp101', LIN, '会员续费立减券', ['amount_off', 20, 99], ['vip_membership'], [-10, 50]),
    coupon('cp102', LIN, '付费试卷八五折', ['rate', 0.85, 0], ['exam_purchase'], [-5, 25]),
    coupon('cp103', LIN, '集市满减券', ['amount_off', 10, 60], ['market_order'], [-2, 28]),
    coupon(
      'cp104',
      LIN,
      '病历点评体验券',
      ['amount_off', 5, 0],
      ['medical_record_review'],
      [-60, -1],
      'used',
    ),
    coupon('cp105', LIN, '新人礼券', ['amount_off', 5.5, 30], [], [-90, -60], 'expired'),
    coupon('cp106', STUDENT, '学生会员优惠券', ['rate', 0.7, 0], ['vip_membership'], [-20, 40]),
  ]
}

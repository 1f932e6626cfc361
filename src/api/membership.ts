/*
 * Reads membership status, plans and privileges, and handles orders and automatic renewal. An
 * order needs a plan's id and may name a coupon from listPlanCoupons; paidOrders adds the shared
 * order calls.
 */
import type { PrivilegeAccess } from '@/lib/memberAccess'
import type { MembershipStatus } from '@/store/membership'
import { at, filled, get, paidOrders, post, type ApiResult, type Id, type PageQuery } from './call'

/**
 * Lets users of this client import the type from here. Being type-only, it adds no runtime import
 * of the store.
 */
export type { MembershipStatus }

export interface MemberAccess {
  is_vip?: boolean
  /**
   * A look-up can give undefined, so check the entry before reading it.
   */
  privileges?: Record<string, PrivilegeAccess>
}

export const membershipAPI = {
  ...paidOrders('/membership/orders'),
  center: () => get('/membership/center'),
  status: () => get<ApiResult<MembershipStatus | undefined>>('/membership/status'),
  listPlans: () => get('/membership/plans'),
  listPrivileges: () => get('/membership/privileges'),
  access: (keys?: string) =>
    get<ApiResult<MemberAccess | undefined>>('/membership/access', { keys: filled(keys) }),
  listPlanCoupons: (id: Id) => get(at`/membership/plans/${id}/coupons`),
  createOrder: (plan_id: Id, coupon_id?: Id, source_feature?: string) =>
    post('/membership/orders', { plan_id, coupon_id, source_feature }),
  funnelEvent: (stage: string, feature = '') => post('/membership/funnel-event', { stage, feature }),
  listOrders: (query: PageQuery = {}) => get('/membership/orders', query),
  autoRenew: () => get('/membership/auto-renew'),
  // The id belongs to the auto-renew entry, as in retryAutoRenew, not to an order or plan.
  cancelAutoRenew: (id: Id) => post(at`/membership/auto-renew/${id}/cancel`),
  retryAutoRenew: (id: Id) => post(at`/membership/auto-renew/${id}/retry`),
}

/*
 * Covers the shop from products and cart to addresses and orders. An OrderRequest is built from
 * one product or from cart lines, then serves previewOrder, usableCoupons and createOrder alike,
 * the last adding the address. Further order calls come from paidOrders.
 */
import { at, del, get, paidOrders, post, put, type Id, type PageQuery } from './call'

export interface Address {
  receiver_name: string
  phone: string
  province: string
  city: string
  district: string
  detail: string
  is_default?: boolean
}

/** One product bought at once, or the chosen lines of the cart. */
export type OrderRequest = ({ sku_id: Id; quantity: number } | { sku_ids: Id[] }) & {
  /**
   * The type doesn't tie this flag to points: either can be given without the other.
   */
  use_points?: boolean
  points?: number
}

export const marketAPI = {
  ...paidOrders('/marketplace/orders'),

  listCategories: () => get('/marketplace/categories'),
  listProducts: (query: PageQuery & { keyword?: string; category_id?: Id } = {}) =>
    get('/marketplace/products', query),
  getProduct: (id: Id) => get(at`/marketplace/products/${id}`),
  productCoupons: (id: Id) => get(at`/marketplace/products/${id}/coupons`),

  getCart: () => get('/marketplace/cart'),
  // Cart lines are addressed by sku_id, not by an id of their own. Without a quantity one piece is
  // added.
  addToCart: (sku_id: Id, quantity = 1) => post('/marketplace/cart/items', { sku_id, quantity }),
  updateCart: (sku_id: Id, quantity: number) => put('/marketplace/cart/items', { sku_id, quantity }),
  // Uses POST with a list in the body, so several lines can go in one call.
  removeFromCart: (sku_ids: Id[]) => post('/marketplace/cart/remove', { sku_ids }),

  listAddresses: () => get('/marketplace/addresses'),
  createAddress: (body: Address) => post('/marketplace/addresses', body),
  // Expects the complete address, not just the changed fields.
  updateAddress: (id: Id, body: Address) => put(at`/marketplace/addresses/${id}`, body),
  deleteAddress: (id: Id) => del(at`/marketplace/addresses/${id}`),
  setDefaultAddress: (id: Id) => post(at`/marketplace/addresses/${id}/default`),

  // Needs no address, so a page can show the preview before the user has chosen one.
  previewOrder: (body: OrderRequest) => post('/marketplace/orders/preview', body),
  usableCoupons: (body: OrderRequest) => post('/marketplace/orders/coupons', body),
  /** No address travels as null: the order needs no delivery. */
  createOrder: (body: OrderRequest & { address_id: Id | null; buyer_note?: string }) =>
    post('/marketplace/orders', body),
  listOrders: (query: PageQuery & { status?: string } = {}) => get('/marketplace/orders', query),
  orderSummary: () => get('/marketplace/orders/summary'),
  confirmOrder: (id: Id) => post(at`/marketplace/orders/${id}/confirm`),
}

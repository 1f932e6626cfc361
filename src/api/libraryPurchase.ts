/*
 * Orders books and bundles and lists their coupons. The shared order calls come from paidOrders;
 * createOrder stands after that spread, so it would win over a member of the same name.
 */
import { at, filled, get, paidOrders, post, type Id } from './call'

export const libraryPurchaseAPI = {
  ...paidOrders('/library/purchases'),
  /** One order buys either a book or a bundle. */
  createOrder: (book_id?: Id | null, coupon_id?: Id, bundle_id?: Id) =>
    post<{ data: { id: Id } }>('/library/purchases', { book_id: filled(book_id), bundle_id, coupon_id }),
  listCoupons: (id: Id) => get(at`/library/books/${id}/coupons`),
  listBundleCoupons: (id: Id) => get(at`/library/bundles/${id}/coupons`),
}

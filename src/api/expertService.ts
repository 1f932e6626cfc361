/*
 * Calls for the expert services somebody has bought: orders, coupons, packages and invoices. An
 * invoice names its order by `order_id`, as the order list comes first.
 */
import { filled, get, post, type Id } from './call'

export interface InvoiceRequest {
  order_id: Id
  amount_cny: number
  title: string
  tax_id?: string
  recipient_email?: string
  recipient_phone?: string
  note?: string
}

/**
 * The size of a page is called `per_page` here, not `page_size` as in the exam calls.
 */
interface ListQuery {
  page?: number
  per_page?: number
}

export const expertServiceAPI = {
  listOrders: (query?: ListQuery) => get('/expert-services/orders', query),
  listMyCoupons: (status?: string) => get('/expert-services/coupons/my', { status: filled(status) }),
  // The body is any object, so the compiler checks none of its fields.
  previewCoupon: (body: object) => post('/expert-services/coupons/preview', body),
  listMyPackageItems: () => get('/expert-services/packages/items'),
  submitInvoice: (body: InvoiceRequest) => post('/expert-services/invoices', body),
  listMyInvoices: (query?: ListQuery) => get('/expert-services/invoices/my', query),
}

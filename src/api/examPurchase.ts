import { at, get, paidOrders, post, type Id } from './call'

export const examPurchaseAPI = {
  ...paidOrders('/exams/purchases'),
  createOrder: (exam_id: Id, coupon_id?: Id) => post('/exams/purchases', { exam_id, coupon_id }),
  listCoupons: (examId: Id) => get(at`/exams/${examId}/coupons`),
}

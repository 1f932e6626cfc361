/*
 * Orders for buying a single paper: an order is created here, with a coupon or without, and is
 * then followed and paid through the methods that `paidOrders` brings.
 */
import { at, get, paidOrders, post, type ApiResult, type Id } from './call'

export interface ExamOrder {
  id: Id
  exam_id: Id
  exam_title: string
  status: string
  amount_cny: number
  created_at: string
}

export const examPurchaseAPI = {
  ...paidOrders<ExamOrder>('/exams/purchases'),
  createOrder: (exam_id: Id, coupon_id?: Id) =>
    post<ApiResult<ExamOrder>>('/exams/purchases', { exam_id, coupon_id }),
  // Takes the id of the paper, not of an order, so coupons can be listed before an order exists.
  listCoupons: (examId: Id) => get(at`/exams/${examId}/coupons`),
}

/*
 * Calls for paid help between users, from a draft to the tip. A request has its own id and path;
 * once somebody takes it there is also an order, with another id under `orders/`, and on it the
 * work is delivered, discussed and confirmed. Payments are a third kind with ids of their own. All
 * three ids share one type, so the compiler can't tell when one is used for another.
 */
import {
  at,
  del,
  form,
  get,
  paidOrders,
  patch,
  post,
  progress,
  put,
  seconds,
  upload,
  type Id,
  type UploadProgress,
} from './call'

/**
 * The ready-made calls for paid orders, bound to the payments of help requests. They are renamed
 * below so that "order" can mean a request that was taken.
 */
const payments = paidOrders('/help-requests/payments')

export const helpRequestAPI = {
  settings: () => get('/help-requests/settings'),
  setPopupPref: (enabled: boolean) => put('/help-requests/popup-pref', { enabled }),

  // A request
  list: (query?: object) => get('/help-requests', query),
  create: (body: object) => post('/help-requests', body),
  detail: (id: Id) => get(at`/help-requests/${id}`),
  // A patch: send only the fields that change.
  update: (id: Id, body: object) => patch(at`/help-requests/${id}`, body),
  // Uses the path of the request itself, so it takes the request's id and not an order's.
  removeDraft: (id: Id) => del(at`/help-requests/${id}`),
  prepay: (id: Id) => post(at`/help-requests/${id}/prepay`),
  topup: (id: Id, amount: number) => post(at`/help-requests/${id}/topup`, { amount }),
  withdraw: (id: Id) => post(at`/help-requests/${id}/withdraw`),
  close: (id: Id) => post(at`/help-requests/${id}/close`),
  apply: (id: Id, body: object) => post(at`/help-requests/${id}/apply`, body),
  // An appeal on the request; `takerAppeal` below sends the same body but takes the id of the
  // order.
  appeal: (id: Id, reason: string) => post(at`/help-requests/${id}/appeal`, { reason }),

  // An order: a request that somebody took
  order: (id: Id) => get(at`/help-requests/orders/${id}`),
  approve: (id: Id) => post(at`/help-requests/orders/${id}/approve`),
  decline: (id: Id) => post(at`/help-requests/orders/${id}/decline`),
  abandon: (id: Id) => post(at`/help-requests/orders/${id}/abandon`),
  // The blocks are unknown to the compiler, so their shape is up to the caller.
  deliver: (id: Id, blocks: unknown[]) => post(at`/help-requests/orders/${id}/deliver`, { blocks }),
  revise: (id: Id, note: string) => post(at`/help-requests/orders/${id}/revise`, { note }),
  // Needs a reason and may carry a note, while `revise` above takes just a note.
  reject: (id: Id, reason: string, note?: string) =>
    post(at`/help-requests/orders/${id}/reject`, { reason, note }),
  confirm: (id: Id) => post(at`/help-requests/orders/${id}/confirm`),
  takerAppeal: (id: Id, reason: string) => post(at`/help-requests/orders/${id}/appeal`, { reason }),
  tip: (id: Id, amount: number) => post(at`/help-requests/orders/${id}/tip`, { amount }),
  messages: (id: Id) => get(at`/help-requests/orders/${id}/messages`),
  sendMessage: (id: Id, text: string) => post(at`/help-requests/orders/${id}/messages`, { text }),

  // A payment
  payment: payments.getOrder,
  cancelPayment: payments.cancelOrder,
  payWallet: payments.payWallet,
  payAlipay: payments.payAlipay,
  queryAlipay: payments.queryAlipay,

  // The file travels as a form with its kind, since a blob can't be put into JSON. 300 seconds are
  // five minutes, which leaves room for a large file on a slow line.
  upload: (file: Blob, kind: string, onProgress?: (event: UploadProgress) => void) =>
    upload('/help-requests/uploads', form({ file, kind }), seconds(300), progress(onProgress)),
}

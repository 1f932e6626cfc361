import { at, filled, get, post, type Id } from './call'

export const couponAPI = {
  mine: (status?: string) => get('/coupons/mine', { status: filled(status) }),
  claimCenter: () => get('/coupons/claim-center'),
  claim: (id: Id) => post(at`/coupons/claim/${id}`),
  claimByCode: (code: string) => post('/coupons/claim-code', { code }),
  newcomer: () => get('/coupons/newcomer'),
  newcomerExam: () => get('/coupons/newcomer', { kind: 'exam' }),
}

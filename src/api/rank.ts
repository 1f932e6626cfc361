import { at, get, post, type Id } from './call'

export const rankAPI = {
  getAllRanks: () => get('/ranks/all'),
  getCurrentRank: (userId: Id) => get(at`/ranks/current/${userId}`),
  getBenefits: (id: Id) => get(at`/ranks/benefits/${id}`),
  getPromotionHistory: (id: Id, page = 1, page_size = 20) =>
    get(at`/ranks/promotion-history/${id}`, { page, page_size }),
  getPromotionReport: (recordId: Id) => get(at`/ranks/promotion-report/${recordId}`),
  getStatistics: (id: Id) => get(at`/ranks/statistics/${id}`),
  checkPromotion: (userId: Id) => post(at`/ranks/check-promotion/${userId}`),
  getRankDetail: (id: Id) => get(at`/ranks/detail/${id}`),
}

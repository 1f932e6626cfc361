/*
 * Serves those who publish in the library: their application and profile, their listings, and
 * their earnings. A listing has to be created first, since submitting, syncing and the cover calls
 * all need its id in the path.
 */
import { at, del, form, get, none, post, put, seconds, upload, type Id, type PageQuery } from './call'

export const libraryCreatorAPI = {
  overview: () => get('/library/creator/overview'),
  apply: (body: object) => post('/library/creator/apply', body),
  updateProfile: (body: object) => put('/library/creator/profile', body),
  homepage: (userId: Id) => get(at`/library/creator/u/${userId}`),

  listings: () => get('/library/creator/listings'),
  listing: (id: Id) => get(at`/library/creator/listings/${id}`),
  // Creating and updating both get 120 seconds.
  createListing: (body: object) => post('/library/creator/listings', body, seconds(120)),
  updateListing: (id: Id, body: object) => put(at`/library/creator/listings/${id}`, body, seconds(120)),
  submit: (id: Id) => post(at`/library/creator/listings/${id}/submit`),
  withdrawSubmit: (id: Id) => post(at`/library/creator/listings/${id}/withdraw`),
  offline: (id: Id) => post(at`/library/creator/listings/${id}/offline`),
  removeListing: (id: Id) => del(at`/library/creator/listings/${id}`),
  // The cover goes as a form upload of its own, not within the listing's body.
  uploadCover: (id: Id, file: Blob) =>
    upload(at`/library/creator/listings/${id}/cover`, form({ file }), seconds(120)),
  removeCover: (id: Id) => del(at`/library/creator/listings/${id}/cover`),
  // Here none fills the body's place, so that the time limit is taken as an option.
  sync: (id: Id) => post(at`/library/creator/listings/${id}/sync`, none, seconds(300)),
  // One endpoint switches both ways, with the same 300 seconds as sync.
  setAutoSync: (id: Id, enabled: boolean) =>
    put(at`/library/creator/listings/${id}/auto-sync`, { enabled }, seconds(300)),

  settlements: (query: PageQuery = {}) => get('/library/creator/settlements', query),
  withdrawals: (query: PageQuery = {}) => get('/library/creator/withdrawals', query),
  requestWithdrawal: (body: object) => post('/library/creator/withdrawals', body),
  transferToWallet: (amount_cny: number) => post('/library/creator/transfer-to-wallet', { amount_cny }),
}

import { at, get, post, type Id } from './call'

export const honorAPI = {
  getAllHonors: () => get('/honors/all'),
  getUserHonors: (userId: Id) => get(at`/honors/my/${userId}`),
  getCertificate: (id: Id) => get(at`/honors/certificate/${id}`),
  verifyCertificate: (number: string) => get('/honors/certificate/verify', { number }),
  generateCertificate: (id: Id) => post(at`/honors/certificate/generate/${id}`),
  checkAndUnlock: (id: Id) => post(at`/honors/check-unlock/${id}`),
}

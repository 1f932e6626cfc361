/*
 * Reads honours and their certificates, and asks the server to unlock an honour or issue a
 * certificate.
 */
import { at, get, post, type ApiResult, type Id } from './call'

export interface HonorItem {
  /** Of the user's honour; honours still to be won have none. */
  id?: string
  honor_code: string
  honor_name: string
  honor_type?: string
  description?: string
  honor_value?: string
  obtained_at?: string | null
  progress?: { percentage?: number } | null
}

export interface UserHonors {
  /**
   * Either list may be absent and the whole object may be null, so callers need a fallback for
   * each.
   */
  obtained_honors?: HonorItem[]
  available_honors?: HonorItem[]
}

export const honorAPI = {
  getAllHonors: () => get('/honors/all'),
  getUserHonors: (userId: Id) => get<ApiResult<UserHonors | null>>(at`/honors/my/${userId}`),
  getCertificate: (id: Id) => get(at`/honors/certificate/${id}`),
  // Looks a certificate up by its number in the query, while getCertificate takes an id in the
  // path.
  verifyCertificate: (number: string) => get('/honors/certificate/verify', { number }),
  generateCertificate: (id: Id) =>
    post<ApiResult<{ certificate_number?: string } | null>>(at`/honors/certificate/generate/${id}`),
  checkAndUnlock: (id: Id) => post(at`/honors/check-unlock/${id}`),
}

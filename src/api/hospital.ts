/*
 * Searches hospitals and reads or stores the user's own one. Search renames its camelCase filters
 * to the server's snake_case parameters. Saving puts fallbacks in for an absent id or custom
 * entry, so both keys are in the body each time.
 */
import { get, put, truthy, type Id } from './call'

export interface HospitalQuery {
  q?: string
  provinceCode?: string
  cityCode?: string
  districtCode?: string
  category?: string
  limit?: number
  offset?: number
}

export const hospitalAPI = {
  search: (query: HospitalQuery = {}) =>
    get('/hospitals/search', {
      q: truthy(query.q),
      province_code: truthy(query.provinceCode),
      city_code: truthy(query.cityCode),
      district_code: truthy(query.districtCode),
      category: truthy(query.category),
      limit: truthy(query.limit),
      offset: truthy(query.offset),
    }),
  mine: () => get('/hospitals/mine'),
  /** Either a known hospital or one that the user typed in. */
  save: ({ hospitalId, custom }: { hospitalId?: Id | null; custom?: unknown } = {}) =>
    put('/hospitals/mine', { hospital_id: hospitalId || '', custom: custom || null }),
}

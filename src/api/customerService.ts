/*
 * Fetches the contact details of customer service; each of them may be missing.
 */
import { get } from './call'

export interface CustomerService {
  note?: string
  mp_qr_url?: string
  mp_name?: string
  hours?: string
}

export const customerServiceAPI = {
  getConfig: () => get<{ data?: CustomerService }>('/app/customer-service'),
}

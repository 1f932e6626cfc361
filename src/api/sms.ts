/*
 * Reads the SMS settings, and sends and verifies codes for a phone number and purpose.
 */
import { get, post, type ApiResult } from './call'
import type { FormReply } from './user'

/**
 * Leaving the purpose out means 'register', so a login or password reset must name its own.
 */
export type SmsPurpose = 'login' | 'register' | 'reset_password'

export interface SmsConfig {
  register_required: boolean
  login_enabled: boolean
  code_length: number
  expire_seconds: number
}

export const smsAPI = {
  getConfig: () => get<ApiResult<Partial<SmsConfig>>>('/sms/config'),
  sendCode: (phone: string, purpose: SmsPurpose = 'register') =>
    post<FormReply>('/sms/send', { phone, purpose }),
  verifyCode: (phone: string, code: string, purpose: SmsPurpose = 'register') =>
    post('/sms/verify', { phone, code, purpose }),
}

import { get, post } from './call'

export type SmsPurpose = 'login' | 'register' | 'reset_password'

export const smsAPI = {
  getConfig: () => get('/sms/config'),
  sendCode: (phone: string, purpose: SmsPurpose = 'register') => post('/sms/send', { phone, purpose }),
  verifyCode: (phone: string, code: string, purpose: SmsPurpose = 'register') =>
    post('/sms/verify', { phone, code, purpose }),
}

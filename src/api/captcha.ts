import { get } from './call'

export const captchaAPI = {
  generate: () => get('/captcha/generate'),
}

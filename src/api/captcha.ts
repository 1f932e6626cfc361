/*
 * Fetches a captcha challenge, whose picture comes paired with an id.
 */
import { get, type ApiResult } from './call'

export interface CaptchaChallenge {
  captcha_id: string
  /** The picture's source. */
  image: string
}

export const captchaAPI = {
  generate: () => get<ApiResult<CaptchaChallenge>>('/captcha/generate'),
}

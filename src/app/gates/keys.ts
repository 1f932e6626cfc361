export const CONSENT_KEY = 'yunqizhou_privacy_consent'
export const ONBOARDING_KEY = 'yunqizhou_onboarding_completed'

/** Whether storage can be read and lacks this entry: where nothing is remembered, nobody is asked at every start. */
export function isUnset(key: string) {
  try {
    return localStorage.getItem(key) === null
  } catch {
    return false
  }
}

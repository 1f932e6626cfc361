import { ref } from 'vue'
import { local } from '@/lib/storage'
import { CONSENT_KEY } from '@/native/deviceKeys'

export const ONBOARDING_KEY = 'yunqizhou_onboarding_completed'

/** Whether storage can be read and lacks this entry: where nothing is remembered, nobody is asked at every start. */
export function isUnset(key: string) {
  try {
    return localStorage.getItem(key) === null
  } catch {
    return false
  }
}

const app = () => document.getElementById('app')

/** Nobody uses a page before the consent, however late its card comes. Until the app runs, public/start.js says so. */
export function closeAppUntilConsent() {
  if (isUnset(CONSENT_KEY)) app()?.toggleAttribute('inert', true)
}
export const openApp = () => app()?.toggleAttribute('inert', false)

/** How often the first run began in this page: 0 for whoever has been through it. */
export function useFirstRun() {
  const firstRun = ref([CONSENT_KEY, ONBOARDING_KEY].some(isUnset) ? 1 : 0)
  function resetOnboarding() {
    local.remove(ONBOARDING_KEY)
    firstRun.value++
  }
  return { firstRun, resetOnboarding }
}

import { showToast } from '@/ui/toast'

export const NETWORK_TOAST_GAP_MS = 5000
let lastToast = 0

/** True only when the device says so itself. */
export const isOffline = () => navigator.onLine === false

/** One notice for a whole burst of failures. */
export function notifyNetworkError(text: string) {
  if (Date.now() - lastToast < NETWORK_TOAST_GAP_MS) return
  lastToast = Date.now()
  showToast(text, 'error')
}

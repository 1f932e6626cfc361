import { isNative, reason } from '@/native/shell'
import { store } from '@/store'

const LONGEST_WAIT = 5000

/** Withdraws the device from push while the user is still known, and then ends the session. */
export async function logout() {
  if (isNative()) {
    const withdrawn = import('@/native/push').then(({ pushService }) => pushService.onUserLogout())
    const late = new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT))
    await Promise.race([withdrawn, late]).catch((error: unknown) =>
      console.warn('[MinePage] push logout failed', reason(error)),
    )
  }
  store.logout()
}

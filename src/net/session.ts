import { isOfflinePage } from '@/lib/page'
import { local } from '@/lib/storage'
import { alertDialog } from '@/ui/dialog'

let authModalShown = false

/** Tells that the login has ended, once however many calls notice it, and then goes on with `next`. */
export async function showAuthErrorModal(
  message = '用户不存在或已被删除，请重新注册登录',
  next: () => void = isOfflinePage ? exitToExperience : redirectToLogin,
) {
  if (authModalShown) return
  authModalShown = true
  try {
    await alertDialog({
      title: '登录已失效',
      body: message,
      confirmText: '重新登录',
      maskClosable: false,
    })
  } catch {
    // whoever is signed out finds the way in also without the explanation
  } finally {
    authModalShown = false
  }
  next()
}

export function redirectToLogin() {
  import('@/app/router').then(
    ({ router }) => router.replace({ name: 'Login' }).catch(() => undefined),
    () => window.location.assign('/login'),
  )
}

/** The offline page keeps its user and stays where it is. */
export function exitToExperience() {}

/** The backend has ended the login: whoever it was is signed out, then the dialog explains it. */
export async function endLogin(message: string) {
  if (!isOfflinePage)
    await import('@/store').then(
      ({ store }) => store.logout(),
      () => ['user', 'loginToken'].forEach(local.remove),
    )
  await showAuthErrorModal(message)
}

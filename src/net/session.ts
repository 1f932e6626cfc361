import { isOfflinePage } from '@/lib/page'
import { local } from '@/lib/storage'

let authModalShown = false

/** Tells that the login has ended, once however many calls notice it, and then goes on with `next`. */
export async function showAuthErrorModal(
  message = '用户不存在或已被删除，请重新注册登录',
  next: () => void = isOfflinePage ? exitToExperience : redirectToLogin,
) {
  if (authModalShown) return
  authModalShown = true
  try {
    const { alertDialog } = await import('@/ui/dialog')
    await alertDialog({
      title: '登录已失效',
      body: message,
      confirmText: '重新登录',
      maskClosable: false,
    })
  } catch {
    return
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

/** The backend has ended the login: whoever it was is signed out at once, the dialog explains it. */
export function endLogin(message: string) {
  void showAuthErrorModal(message)
  if (isOfflinePage) return
  import('@/store').then(
    ({ store }) => store.logout(),
    () => ['user', 'loginToken'].forEach(local.remove),
  )
}

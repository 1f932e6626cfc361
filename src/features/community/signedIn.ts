import { store } from '@/store'
import { promptLogin } from '@/ui/loginPrompt'

/** True for people with an account; others are asked to sign in first. */
export function signedInFor(action: string) {
  if (!store.isRealUser) promptLogin({ title: `请先登录后再${action}`, features: [] })
  return store.isRealUser
}

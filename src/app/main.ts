import { createApp, nextTick } from 'vue'
import '@/ui/theme.css'
import { ADMIN_CACHE_KEY } from '@/lib/adminCache'
import { repeatEarlyTap } from '@/lib/earlyTap'
import { later } from '@/lib/later'
import { local } from '@/lib/storage'
import { hasShellRuntime } from '@/native/shell'
import { pinia, store } from '@/store'
import App from './App.vue'
import { closeAppUntilConsent } from './gates/firstRun'
import { loadWaitingPages } from './pageLoading'
import { router } from './router'
import { painted } from './useStart'

if (hasShellRuntime()) {
  // the first page waits for the insets, or its header would jump
  const insets = import('@/native/safeArea').then((area) => area.captureSafeArea()).catch(() => undefined)
  router.beforeResolve(() => insets)
  later(async () => (await import('./nativeServices')).startInShell())
}

if (store.isRealUser && local.get(ADMIN_CACHE_KEY))
  later(async () => (await import('@/features/account/adminIdentity')).maybeBootIntoAdmin())

// every call waits for the handshake, so it runs while the page itself still loads
if (store.user) later(async () => (await import('@/net/secureTransport')).ensureHandshake())

closeAppUntilConsent()
const app = createApp(App).use(router).use(pinia)
const place = document.getElementById('app')!
// what public/start.js has drawn stands until the page itself can
const pageReady = place.hasChildNodes() ? router.isReady().catch(() => undefined) : undefined
void Promise.resolve(pageReady)
  .then(() => app.mount(place))
  .then(nextTick)
  .then(() => repeatEarlyTap(place))

const removeSign = () => document.getElementById('starting')?.remove()
router.isReady().then(removeSign, removeSign)

void painted(router).then(() => {
  later(async () => (await import('./pageBehaviour')).installPageBehaviour())
  later(async () => (await import('@/native/appLog')).installAppLogger({ router }))
  if (router.currentRoute.value.matched.length) loadWaitingPages()
})

// lets browser tests walk the whole route table
if (import.meta.env.MODE === 'test') Object.assign(window, { appRouter: router })

/*
 * Creates the app's router and ties access, titles, scroll positions and loading feedback to its
 * navigation hooks. The guard settles the target first, then the sign of a coming page is switched
 * on; afterEach or onError switches it off again. The scroll position is stored just before the
 * switch and read back in scrollBehavior.
 */
import {
  createRouter,
  createWebHistory,
  isNavigationFailure,
  NavigationFailureType,
  START_LOCATION,
  type RouteLocationNormalized,
  type RouteLocationRaw,
} from 'vue-router'
import { local } from '@/lib/storage'
import { store } from '@/store'
import { endExpired } from '@/store/session'
import { showToast } from '@/ui/toast'
import { openingScroll, rememberScroll } from './keptPages'
import { pageFailed, showPageComing } from './pageLoading'
import { routes } from './routes'

const PRODUCT = '云岐舟'

/** Who may go where: the redirect for this visitor, or true. */
export function guard(to: RouteLocationNormalized): true | RouteLocationRaw {
  const { title, devOnly, requiresAuth, guestAllowed } = to.meta
  document.title = title ? `${title} - ${PRODUCT}` : PRODUCT
  if (devOnly && local.get('yqzDevMode') !== '1') return '/settings/system'
  if (to.name === 'Home' || to.name === 'Login') {
    // Must run before isRealUser is read, or an expired login would be sent on to the dashboard
    // and never see the login page.
    endExpired()
    // A guest may stay on Login, as that is the way to a real account.
    const welcomeBack = store.isRealUser || (to.name === 'Home' && store.isGuest)
    return welcomeBack ? { name: 'HomeDashboard' } : true
  }
  if (!requiresAuth || store.isRealUser || (store.isGuest && guestAllowed)) return true
  // Consultation has to stay open to guests, or this redirect would lead back to itself.
  return { name: store.isGuest ? 'Consultation' : 'Home' }
}

export const router = createRouter({
  history: createWebHistory(),
  routes,
  // the first page stands at its top already, and asking for it would lay it out twice
  scrollBehavior: (to, from, saved) =>
    saved ?? (from === START_LOCATION ? false : { top: openingScroll(to, from) }),
})

router.beforeEach(guard)
router.beforeEach(() => showPageComing(true))
// By now the new page's component has loaded but the old page is still on screen, so scrollY still
// belongs to the page being left.
router.beforeResolve((_, from) => rememberScroll(from))
router.afterEach((to, _, failure) => {
  // a newer navigation is still on its way
  if (isNavigationFailure(failure, NavigationFailureType.cancelled)) return
  showPageComing(false)
  // redirectedFrom is the address first asked for, so its flags tell that the guest was turned
  // away.
  const refused = to.redirectedFrom?.meta
  if (store.isGuest && refused?.requiresAuth && !refused.guestAllowed)
    showToast(`「${refused.title}」登录后可用`)
})
router.onError((error: Error, to, from) => {
  showPageComing(false)
  console.warn('[App] page failed to load:', to.path, error.message)
  if (from !== START_LOCATION) void pageFailed(to)
})

import { computed, shallowRef } from 'vue'
import { useRoute, useRouter, type RouteLocationRaw } from 'vue-router'
import { later } from '@/lib/later'
import { local } from '@/lib/storage'
import { FRONTEND_VERSION } from '@/lib/version'

const DEFAULT_FALLBACK = '/'
const OWNERS_KEY = 'yqz_page_back_owners'

const historyState = () =>
  typeof window === 'undefined' ? null : (window.history.state as Record<string, unknown> | null)

export const hasInternalHistory = () => (historyState()?.back ?? null) !== null
export const openedFromNotification = () => Boolean(historyState()?.fromNotify)

/** Opens a page from anywhere. When it doesn't load, the user has been told already. */
export async function go(to: RouteLocationRaw, { replace = false } = {}) {
  const { router } = await import('@/app/router')
  await router[replace ? 'replace' : 'push'](to).catch(() => undefined)
}

/** Back inside the app; a page that was opened from outside gives way to its fallback. */
export function useSmartBack() {
  const route = useRoute()
  const router = useRouter()
  return {
    showBack: computed(() => !route.meta.isMain),
    goBack(fallback?: RouteLocationRaw) {
      if (hasInternalHistory() && !openedFromNotification()) return router.back()
      const target = fallback || route.meta.parent || DEFAULT_FALLBACK
      later(() => router.replace(target))
    },
  }
}

function storedOwners() {
  const stored = local.read<{ v?: unknown; names?: unknown }>(OWNERS_KEY)
  return stored?.v === FRONTEND_VERSION && Array.isArray(stored.names) ? (stored.names as string[]) : []
}

/** Names of the routes whose page draws its own back button. */
export const pageBackOwners = shallowRef<ReadonlySet<string>>(new Set(storedOwners()))

export function registerPageBack(name: unknown) {
  if (typeof name !== 'string' || !name || pageBackOwners.value.has(name)) return
  pageBackOwners.value = new Set([...pageBackOwners.value, name])
  local.write(OWNERS_KEY, { v: FRONTEND_VERSION, names: [...pageBackOwners.value] })
}

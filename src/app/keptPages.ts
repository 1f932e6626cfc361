import { computed, nextTick, ref, watch } from 'vue'
import { useRoute, type RouteLocationNormalized } from 'vue-router'
import type { PageName } from '@/lib/pages'
import { store } from '@/store'

const MAIN_TAB_ROUTES: PageName[] = ['HomeDashboard', 'Consultation', 'MedicalCase', 'Exam', 'Market']
const KEEP_ALIVE_PAGES = MAIN_TAB_ROUTES.map((name) => `${name}Page`)

const scrolledTo = new Map<unknown, number>()

const isMainTab = (name: unknown) => MAIN_TAB_ROUTES.some((tab) => tab === name)

/** Which pages live on when they are left, and for whom. */
export function useKeptPages() {
  const route = useRoute()
  const kept = ref(KEEP_ALIVE_PAGES)
  // An expired login changes nothing: the same person finds what they typed.
  const owner = ref(store.userId)

  watch(
    () => store.userId,
    async (id) => {
      if (!id || id === owner.value) return
      scrolledTo.clear()
      // destroys every page that was left, with its clean-up
      kept.value = []
      await nextTick()
      owner.value = id
      kept.value = KEEP_ALIVE_PAGES
    },
  )

  const pageKey = computed(() =>
    isMainTab(route.name) ? `${String(route.name)}:${owner.value ?? 'anon'}` : route.path,
  )
  return { kept, pageKey }
}

export function rememberScroll({ name }: RouteLocationNormalized) {
  if (isMainTab(name)) scrolledTo.set(name, window.scrollY)
}

/** Where a page opens: a kept one where it was left, any other at its top. */
export const openingScroll = (to: RouteLocationNormalized, from: RouteLocationNormalized) =>
  (to.name !== from.name && scrolledTo.get(to.name)) || 0

/*
 * Keeps the starred departments as a loaded list plus the changes made on top of it, and shows
 * both merged. A toggle records its change first, loads the list if needed, then folds the change
 * in and saves the whole result to the device or the server.
 */
import { computed, reactive, ref } from 'vue'
import { userAPI } from '@/api/user'
import { limited } from '@/lib/limited'
import { refuseFailed } from '@/lib/reply'
import { local } from '@/lib/storage'
import { store } from '@/store'
import { userTicket } from '@/store/userTicket'
import { showToast } from '@/ui/toast'
import { useLoaded } from '@/ui/useLoaded'
import { useRun } from '@/ui/useRun'

const GUEST_KEY = 'dept_favorites_guest'

/** Saves carry the whole list, so an older one must never arrive last. */
let saves = Promise.resolve()

/** Departments marked with a star: a guest's on the device, a user's on the server. */
export function useFavoriteDepartments() {
  const { userId, isGuest } = store
  const stillHere = userTicket()
  const run = useRun()
  const onDevice = isGuest || !userId
  /** Stars set or taken before the list was there. */
  const early = ref(new Map<string, boolean>())

  const saved = useLoaded(async () => {
    if (!onDevice) return refuseFailed(await userAPI.getFavoriteDepartments(userId)).departments
    const stored = local.read<string[]>(GUEST_KEY)
    return Array.isArray(stored) ? stored : []
  })
  const loaded = computed(() => Boolean(saved.value))

  const favorites = computed(() => {
    const kept = (saved.value ?? []).filter((name) => early.value.get(name) !== false)
    const added = [...early.value].flatMap(([name, starred]) => (starred && !kept.includes(name) ? name : []))
    return [...kept, ...added]
  })

  function save(names: string[]) {
    if (onDevice) return void local.write(GUEST_KEY, names)
    // Each save waits for the one before, and the ticket is asked only when its turn comes. The
    // catch keeps one failed save from blocking all later ones.
    saves = saves
      .then(
        async () =>
          void (stillHere() && (await limited(() => userAPI.updateFavoriteDepartments(userId, names)))),
      )
      .catch(() => undefined)
  }

  async function toggle(name: string) {
    early.value.set(name, !favorites.value.includes(name))
    if (!loaded.value) await saved.fetch()
    // Two stars set during one load both wait here. The first to go on saves both and clears the
    // map, so the second finds it empty and has nothing left to do.
    if (!early.value.size) return
    if (loaded.value) {
      saved.value = favorites.value
      save(favorites.value)
    } else if (run.shown()) showToast('收藏没有加载出来，请稍后再试', 'error')
    early.value.clear()
  }

  return reactive({ favorites, loaded, state: computed(() => saved.state), reload: saved.reload, toggle })
}

import { computed, reactive, ref, shallowRef } from 'vue'
import { userAPI } from '@/api/user'
import { local } from '@/lib/storage'
import { store } from '@/store'
import { userTicket } from '@/store/userTicket'
import { showToast } from '@/ui/toast'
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
  const saved = shallowRef<string[]>([])
  const loaded = ref(false)
  const failed = ref(false)
  /** Stars set or taken before the list was there. */
  const early = ref(new Map<string, boolean>())

  const favorites = computed(() => {
    const kept = saved.value.filter((name) => early.value.get(name) !== false)
    const added = [...early.value].flatMap(([name, starred]) => (starred && !kept.includes(name) ? name : []))
    return [...kept, ...added]
  })

  async function fetchList() {
    if (onDevice) {
      const stored = local.read<string[]>(GUEST_KEY)
      return Array.isArray(stored) ? stored : []
    }
    const { success, departments } = await userAPI.getFavoriteDepartments(userId)
    return success ? departments : null
  }

  let running: Promise<void> | undefined
  const load = () =>
    (running ??= fetchList()
      .catch(() => null)
      .then((names) => {
        loaded.value = Array.isArray(names)
        failed.value = !loaded.value
        if (names && loaded.value) saved.value = names
        running = undefined
      }))

  function save() {
    const names = saved.value
    if (onDevice) return void local.write(GUEST_KEY, names)
    saves = saves
      .then(async () => void (stillHere() && (await userAPI.updateFavoriteDepartments(userId, names))))
      .catch(() => undefined)
  }

  async function toggle(name: string) {
    early.value.set(name, !favorites.value.includes(name))
    if (!loaded.value) await load()
    if (!early.value.size) return
    if (loaded.value) {
      saved.value = favorites.value
      save()
    } else if (run.shown()) showToast('收藏没有加载出来，请稍后再试', 'error')
    early.value.clear()
  }

  return reactive({ favorites, loaded, failed, load, toggle })
}

import { computed, reactive, ref, shallowRef } from 'vue'
import { userAPI } from '@/api/user'
import { local } from '@/lib/storage'
import { store } from '@/store'
import { userTicket } from '@/store/userTicket'

const GUEST_KEY = 'dept_favorites_guest'

const toggled = (names: string[], name: string) =>
  names.includes(name) ? names.filter((other) => other !== name) : [...names, name]

/** Saves carry the whole list, so an older one must never arrive last. */
let saves = Promise.resolve()

/** Departments marked with a star: a guest's on the device, a user's on the server. */
export function useFavoriteDepartments() {
  const { userId, isGuest } = store
  const stillHere = userTicket()
  const onDevice = isGuest || !userId
  const saved = shallowRef<string[]>([])
  const loaded = ref(false)
  const failed = ref(false)
  /** Stars tapped before the list was there. */
  const early = ref<string[]>([])
  const favorites = computed(() => early.value.reduce(toggled, saved.value))

  async function fetchList() {
    if (onDevice) {
      const stored = local.read<string[]>(GUEST_KEY)
      saved.value = Array.isArray(stored) ? stored : []
      return true
    }
    try {
      const { success, departments } = await userAPI.getFavoriteDepartments(userId)
      if (!success || !Array.isArray(departments)) return false
      saved.value = departments
      return true
    } catch {
      return false
    }
  }

  let running: Promise<boolean> | undefined
  const load = () =>
    (running ??= fetchList().then((done) => {
      loaded.value = done
      failed.value = !done
      running = undefined
      return done
    }))

  function save() {
    const names = saved.value
    if (onDevice) return void local.write(GUEST_KEY, names)
    saves = saves
      .then(async () => void (stillHere() && (await userAPI.updateFavoriteDepartments(userId, names))))
      .catch(() => undefined)
  }

  async function toggle(name: string) {
    if (!loaded.value) {
      early.value = [...early.value, name]
      const done = await load()
      const first = early.value.indexOf(name)
      early.value = early.value.filter((_, index) => index !== first)
      if (!done) return
    }
    saved.value = toggled(saved.value, name)
    save()
  }

  return reactive({ favorites, loaded, failed, load, toggle })
}

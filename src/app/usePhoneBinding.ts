/*
 * Keeps a flag that turns true when the server's profile holds no phone for a signed-in user who
 * isn't a guest. Checks are scheduled through useCheck and asked for again when the user id
 * changes. A phone that reaches the store, from the check or from elsewhere, clears the flag.
 */
import { computed, ref, watch } from 'vue'
import { quietNetwork, seconds } from '@/api/call'
import { userAPI } from '@/api/user'
import { dataOf } from '@/lib/reply'
import { store } from '@/store'
import { userTicket } from '@/store/userTicket'
import { useCheck } from './useCheck'

/** Whether the signed-in user still has to bind a phone number, as the server knows it. */
export function usePhoneBinding() {
  const needsPhoneBinding = ref(false)
  const storedPhone = computed(() => store.user?.phone?.trim())
  let running = false

  async function checkPhoneBinding() {
    if (running) return
    if (!store.userId || store.isGuest || storedPhone.value) {
      needsPhoneBinding.value = false
      return
    }
    const same = userTicket()
    running = true
    try {
      const reply = await userAPI.getProfile(store.userId, { ...quietNetwork, ...seconds(20) })
      const phone = dataOf<{ phone?: string | null } | null>(reply)?.phone?.trim()
      if (same()) {
        needsPhoneBinding.value = !phone
        if (phone && !storedPhone.value) store.keepOnUser({ phone })
      }
    } catch (error) {
      console.warn('[App] check phone completeness failed:', (error as Error).message)
    }
    running = false
    // A check asked for during the request returned at the running guard. The new user's check
    // therefore starts here, once running is false again.
    if (!same()) await checkPhoneBinding()
  }

  const checkIn = useCheck(checkPhoneBinding, { start: 2500, back: 600 })
  watch(
    () => store.userId,
    (id) => {
      needsPhoneBinding.value = false
      if (id) checkIn(1200)
    },
  )
  watch(storedPhone, (phone) => {
    if (phone) needsPhoneBinding.value = false
  })
  return { needsPhoneBinding }
}

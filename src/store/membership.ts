import { computed, shallowRef, watch } from 'vue'
import { local } from '@/lib/storage'
import { store } from '.'

export interface MembershipStatus {
  is_vip: boolean
  expire_at?: string | null
  remaining_days?: number
}

const KEY = 'membership'
const NONE: MembershipStatus = { is_vip: false }

function stored() {
  const kept = local.read<{ userId: string; status: MembershipStatus }>(KEY)
  return kept && kept.userId === store.userId ? kept.status : null
}

const heard = shallowRef(stored())
watch(
  () => store.userId,
  () => (heard.value = stored()),
  { flush: 'sync' },
)

/** The user's membership, as the server last told it; null while nobody knows. */
export const membership = computed(() => {
  if (store.isGuest) return NONE
  const { is_vip, expire_at } = heard.value ?? {}
  return is_vip && expire_at && Date.parse(expire_at) < Date.now() ? null : heard.value
})

/** Keeps what the server said of this user, for all pages and for the next start. */
export function keepMembership(userId: string, status: MembershipStatus | null | undefined) {
  if (!status || userId !== store.userId) return
  heard.value = status
  local.write(KEY, { userId, status })
}

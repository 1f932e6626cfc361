import { computed, type ShallowRef } from 'vue'
import { membershipAPI, type MemberAccess } from '@/api/membership'
import { limited } from '@/lib/limited'
import { formatQuotaText, type PrivilegeAccess } from '@/lib/memberAccess'
import { granted } from '@/lib/reply'
import { store } from '@/store'
import { remembered } from '@/store/remembered'

export const MEMBER_FEATURE_KEYS = { MEDICAL_QC: 'medical_qc_practice' }

const FRESH_MS = 60_000

interface Known extends MemberAccess {
  at: number
}

const known = () => remembered<Known>('memberAccess')
const current = computed(() => (store.userId ? known().value : null))
const running = new WeakMap<ShallowRef, Promise<void>>()

/** Asks again when the answer is older than a minute; callers at the same time share one call. Never rejects. */
async function load(force = false) {
  const place = known()
  const fresh = place.value && Date.now() - place.value.at < FRESH_MS
  if (!store.isRealUser || (fresh && !force)) return
  let call = running.get(place)
  if (!call) {
    call = limited(() => membershipAPI.access().then(granted))
      .then((access) => void (place.value = { ...access, at: Date.now() }))
      .catch(() => console.warn('加载会员权益失败'))
      .finally(() => running.delete(place))
    running.set(place, call)
  }
  await call
}

const accessOf = (key: string): PrivilegeAccess =>
  current.value?.privileges?.[key] ?? { key, allowed: false, source: 'none' }

/** What an entry of a member feature carries; members see nothing on it. */
function badgeOf(key: string) {
  const { free_now, free_label, is_vip } = accessOf(key)
  if (free_now) return { badge: free_label || '限免', badgeType: 'free' }
  return is_vip ? null : { badge: 'VIP', badgeType: 'vip' }
}

/** The user's rights to member features, one answer of the server for all pages. */
export const useMemberAccess = () => ({
  load,
  accessOf,
  badgeOf,
  quotaTextOf: (key: string) => formatQuotaText(accessOf(key)),
  isVip: computed(() => Boolean(current.value?.is_vip)),
  loaded: computed(() => current.value !== null),
})

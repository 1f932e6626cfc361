import { computed, onActivated } from 'vue'
import { consultationAPI, type ConsultationRecord } from '@/api/consultation'
import { store } from '@/store'
import { GUEST_LIMITS } from '@/store/guestLimits'
import { useRefreshSignal } from '@/store/useRefreshSignal'
import { usePagedList } from '@/ui/usePagedList'
import { recordsSummary } from '../model/summary'

/** The latest consultations of this user, fresh at every display and soon after a new evaluation. */
export function useRecords() {
  const { userId } = store
  const list = usePagedList<ConsultationRecord>({
    size: 100,
    immediate: false,
    load: (page, size) => consultationAPI.getHistory(userId ?? '', page, size),
  })
  const records = computed(() =>
    store.isGuest ? list.items.slice(0, GUEST_LIMITS.MAX_CONSULTATIONS) : list.items,
  )
  const summary = computed(() => recordsSummary(records.value))

  const reload = async () => (userId && userId === store.userId ? list.reload() : false)
  onActivated(reload)
  useRefreshSignal('consultations', reload)

  return { list, records, summary, reload }
}

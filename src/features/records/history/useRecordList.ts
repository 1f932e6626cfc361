/*
 * Keeps the paged records of one user together with a summary of them. Guests see no more than the
 * first MAX_MEDICAL_CASES of the loaded items, and the summary is drawn from that shortened list,
 * so the two agree.
 */
import { computed, onActivated, reactive } from 'vue'
import { medicalAPI, type MedicalRecord } from '@/api/medical'
import { store } from '@/store'
import { GUEST_LIMITS } from '@/store/guestLimits'
import { useRefreshSignal } from '@/store/useRefreshSignal'
import { usePagedList } from '@/ui/usePagedList'
import { recordsSummary } from '../model/record'

/** The records of this user, fresh at every display and soon after a new evaluation. */
export function useRecordList() {
  const { userId } = store
  const list = usePagedList<MedicalRecord>({
    size: 50,
    name: 'records',
    immediate: false,
    load: (page, size) => medicalAPI.listRecords(userId ?? '', page, size),
  })
  const records = computed(() =>
    store.isGuest ? list.items.slice(0, GUEST_LIMITS.MAX_MEDICAL_CASES) : list.items,
  )
  // The user is fixed at setup. If nobody was signed in then, or somebody else is now, nothing is
  // reloaded and the result is false.
  const reload = async () => (userId && userId === store.userId ? list.reload() : false)
  onActivated(reload)
  useRefreshSignal('medicalCases', reload)

  return reactive({ list, records, summary: computed(() => recordsSummary(records.value)), reload })
}
export type RecordList = ReturnType<typeof useRecordList>

import { computed, onActivated } from 'vue'
import { consultationAPI, type ConsultationRecord } from '@/api/consultation'
import { store } from '@/store'
import { GUEST_LIMITS } from '@/store/guestLimits'
import { useRefreshSignal } from '@/store/useRefreshSignal'
import { usePagedList } from '@/ui/usePagedList'
import { useRun } from '@/ui/useRun'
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
  /** There are older ones, which only the server has counted. */
  const older = computed(() => !store.isGuest && list.more)

  const run = useRun()
  const reload = async () => (userId && userId === store.userId ? list.reload() : false)
  const awaitsScore = () =>
    records.value.some(({ status, ai_score }) => status === 'ended' && ai_score == null)

  onActivated(async () => {
    await reload()
    // nobody tells a guest when the score is there
    if (!store.isGuest || !awaitsScore()) return
    await run.wait(5000)
    if (run.shown()) await reload()
  })
  useRefreshSignal('consultations', reload)

  return { list, records, summary, older, reload }
}

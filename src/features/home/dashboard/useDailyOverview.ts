import { ref } from 'vue'
import { local } from '@/lib/storage'
import { localDay } from '@/lib/time'
import { useRun } from '@/ui/useRun'

const KEY = 'yqz_daily_overview_date'

export const loadOverviewCard = () => import('./DailyOverview.vue')

/** The overview opens once a local day, and only before the eyes of somebody. */
export function useDailyOverview(known: () => boolean) {
  const { shown } = useRun()
  const open = ref(false)
  let due = true

  async function offerOverview() {
    if (!due || !known()) return
    await loadOverviewCard()
    if (!due || !shown()) return
    due = false
    const today = localDay(new Date())
    if (local.get(KEY) === today) return
    local.set(KEY, today)
    open.value = true
  }

  return { open, offerOverview }
}

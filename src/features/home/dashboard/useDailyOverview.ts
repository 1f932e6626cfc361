import { ref, shallowRef } from 'vue'
import { local } from '@/lib/storage'
import { localDay } from '@/lib/time'
import { useRun } from '@/ui/useRun'

const KEY = 'yqz_daily_overview_date'

/** The overview opens once a local day, and only before the eyes of somebody. */
export function useDailyOverview(known: () => boolean) {
  const { shown } = useRun()
  const open = ref(false)
  const card = shallowRef<typeof import('./DailyOverview.vue').default>()
  let due = true

  async function offer() {
    if (!due || !known()) return
    const { default: loaded } = await import('./DailyOverview.vue')
    if (!due || !shown()) return
    due = false
    const today = localDay(new Date())
    if (local.get(KEY) === today) return
    local.set(KEY, today)
    card.value = loaded
    open.value = true
  }

  return { card, open, offer }
}

import { ref } from 'vue'
import { consultationAPI, type CoachHints } from '@/api/consultation'
import { limited } from '@/lib/limited'
import { store } from '@/store'
import { useRun } from '@/ui/useRun'

/** Which points the trainee has asked about and which are missing. A hidden disease has no coach. */
export function useCoachHints() {
  const run = useRun()
  const hints = ref<CoachHints>({})

  async function refresh() {
    const { consultationId, diseaseMode } = store
    if (!consultationId || diseaseMode === 'blind') return
    const alive = run.begin()
    const reply = await limited(
      () => consultationAPI.coach({ consultationId }),
      undefined,
      alive.signal,
    ).catch(() => null)
    if (alive() && reply?.success) hints.value = reply
  }

  return { hints, refresh }
}

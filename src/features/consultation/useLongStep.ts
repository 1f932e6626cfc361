import { ref } from 'vue'
import { platformAlert } from '@/ui/platformDialog'
import { useReloadHold } from '@/ui/useReloadHold'
import { useRun } from '@/ui/useRun'
import { handleQuotaExceeded } from './model/quota'

/**
 * A step towards a consultation that takes a while: one at a time, and no reload of the app until it has ended.
 * `failed` is said when the call failed and the backend gave no reason of its own.
 */
export function useLongStep(failed: string, onStop: () => void) {
  const run = useRun()
  const busy = ref(false)
  useReloadHold(busy)

  /** Gives the step up; whatever still comes of it is dropped. */
  function stop() {
    run.begin()
    busy.value = false
    onStop()
  }

  /** `work` tells what went wrong, or nothing. */
  async function take(work: (alive: () => boolean) => Promise<string>) {
    if (busy.value) return
    const alive = run.begin()
    busy.value = true
    let fault: string
    try {
      fault = await work(alive)
    } catch (error) {
      if (!alive()) return
      fault = (await handleQuotaExceeded(error)) ? '' : failed
    }
    if (!alive()) return
    stop()
    if (fault) await platformAlert(fault)
  }

  return { busy, take, stop, wait: run.wait }
}

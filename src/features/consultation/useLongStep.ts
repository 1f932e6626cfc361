import { ref } from 'vue'
import { refusalOf } from '@/lib/reply'
import { platformAlert } from '@/ui/platformDialog'
import { useReloadHold } from '@/ui/useReloadHold'
import { useRun } from '@/ui/useRun'
import { handleQuotaExceeded } from './model/quota'

interface Texts {
  /** Begins the log line of a failure. */
  log: string
  /** Said when the call failed and the backend gave no reason of its own. */
  failed: string
}

/** A step towards a consultation that takes a while: one at a time, and no reload of the app until it has ended. */
export function useLongStep({ log, failed }: Texts, onStop: () => void) {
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
      console.error(`${log}:`, refusalOf(error).status ?? '')
      fault = (await handleQuotaExceeded(error)) ? '' : failed
    }
    if (!alive()) return
    stop()
    if (fault) await platformAlert(fault)
  }

  return { busy, take, stop, wait: run.wait }
}

import { useOnline } from '@vueuse/core'
import { watch } from 'vue'

/** Runs each load until it has brought its part: now, with the user's next step, and when the network returns. */
export function useLoads(loads: Array<() => Promise<boolean>>, step: () => unknown) {
  const missing = new Set(loads)
  let steps = 0

  async function attempt(load: () => Promise<boolean>) {
    const begun = steps
    missing.delete(load)
    if (await load()) return
    missing.add(load)
    // the next step came while this load was still failing
    if (steps !== begun) void attempt(load)
  }

  function attemptMissing() {
    steps++
    for (const load of missing) void attempt(load)
  }
  watch([step, useOnline()], attemptMissing, { immediate: true })
}

import { useOnline } from '@vueuse/core'
import { watch } from 'vue'

/** Runs each load until it has brought its part: now, with the user's next step, and when the network returns. */
export function useLoads(loads: Array<() => Promise<boolean>>, step: () => unknown) {
  const missing = new Set(loads)

  async function attempt(load: () => Promise<boolean>) {
    missing.delete(load)
    if (!(await load())) missing.add(load)
  }

  watch([step, useOnline()], () => [...missing].forEach((load) => void attempt(load)), { immediate: true })
}

import { onUnmounted } from 'vue'
import { store } from '.'
import type { RefreshArea } from './types'

/** Reloads a list shortly after something new of its area was announced, also while its kept page is left. */
export function useRefreshSignal(area: RefreshArea, reload: () => unknown) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const stop = store.$onAction(({ name, args, after }) => {
    if (name !== 'triggerRefresh' || args[0] !== area) return
    after(() => {
      clearTimeout(timer)
      timer = setTimeout(reload, 800)
    })
  }, true)
  onUnmounted(() => {
    stop()
    clearTimeout(timer)
  })
}

import { getCurrentInstance, onActivated, onDeactivated, ref } from 'vue'

/** False while the kept-alive page around this component is left. */
export function usePageShown() {
  let left = false
  for (let around = getCurrentInstance()?.parent; around; around = around.parent)
    left ||= around.isDeactivated
  const shown = ref(!left)
  onActivated(() => (shown.value = true))
  onDeactivated(() => (shown.value = false))
  return shown
}

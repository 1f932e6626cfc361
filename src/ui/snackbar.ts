import AppSnackbar from './AppSnackbar.vue'
import { mountOnBody } from './mount'

export interface SnackbarOptions {
  message: string
  action?: string
  /** Milliseconds on screen; 0 leaves it to the snackbar. */
  duration?: number
  onAction?: () => void
}

let removeCurrent = () => {}

/** Shows a notice in place of the current one; the result takes it away at once. */
export function showSnackbar(options: SnackbarOptions | string) {
  const {
    message,
    action = '',
    duration = 0,
    onAction,
  }: SnackbarOptions = typeof options === 'string' ? { message: options } : options
  if (!message) return () => {}
  removeCurrent()
  const remove = mountOnBody(AppSnackbar, { message, action, duration, onAction, onClose: () => remove() })
  removeCurrent = remove
  return remove
}

/*
 * Puts a short message on screen as a snackbar and also logs errors and warnings to the console;
 * the members of `toast` are showToast with the kind filled in.
 */
import { showSnackbar } from './snackbar'

export type ToastKind = 'success' | 'error' | 'warning' | 'info'

/** A short notice. Without a duration faults stay 4 s and everything else 3 s. */
export function showToast(message: string | null | undefined, kind: ToastKind = 'info', duration = 0) {
  if (!message) return
  const fault = kind === 'error' || kind === 'warning'
  if (fault) console.warn(`[${kind}]`, message)
  // A duration of 0 counts as none given, so an error then gets 4000.
  showSnackbar({ message: String(message), duration: duration || (fault ? 4000 : 3000) })
}

const toastOf = (kind: ToastKind) => (message: string | null | undefined, duration?: number) =>
  showToast(message, kind, duration)

export const toast = {
  success: toastOf('success'),
  error: toastOf('error'),
  warning: toastOf('warning'),
  info: toastOf('info'),
}

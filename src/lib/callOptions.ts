import type { AxiosRequestConfig } from 'axios'

export interface AddedOptions extends AxiosRequestConfig {
  /** Hears how many milliseconds a call may take by its own limit. */
  mayTake?: (ms: number) => void
}

let added: AddedOptions = {}

/** What a call that starts just now takes along beside its own options. */
export const addedOptions = () => added

/**
 * Adds options to the calls that `start` makes before it first waits:
 * `withOptions(quietNetwork, () => userAPI.getProfile(id))`.
 */
export function withOptions<Started>(options: AddedOptions, start: () => Started): Started {
  const before = added
  added = { ...before, ...options }
  try {
    return start()
  } finally {
    added = before
  }
}

import type { InternalAxiosRequestConfig } from 'axios'
import { later } from '@/lib/later'

/** What may be told about a call: never its headers, its body or the reply. */
export interface FinishedCall {
  method: string
  path: string
  requestId: string
  /** Missing when no reply arrived. */
  status?: number
  code?: string
  message?: string
  ms: number
}

type Listener = (call: FinishedCall) => void
const listeners = new Set<Listener>()

/** Tells the listener of every finished call until the returned function is called. */
export function onCallFinished(listener: Listener) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export function callFinished(
  options: InternalAxiosRequestConfig,
  outcome: Pick<FinishedCall, 'status' | 'code' | 'message'>,
) {
  const call = {
    method: (options.method ?? 'get').toUpperCase(),
    path: (options.url ?? '').replace(/\?.*/s, ''),
    requestId: String(options.headers.get('X-Request-ID') ?? ''),
    ms: Math.round(performance.now() - (options._logT0 ?? performance.now())),
    ...outcome,
  }
  for (const listener of listeners) later(() => listener(call))
  return call
}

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
  /** When it ended. */
  at: number
}

type Listener = (call: FinishedCall) => void
const listeners = new Set<Listener>()

const MOST_EARLY_CALLS = 50
/** What ended before anybody listened. */
let early: FinishedCall[] | null = []

/**
 * Tells the listener of every finished call until the returned function is called. The first one also hears what
 * came before.
 */
export function onCallFinished(listener: Listener) {
  listeners.add(listener)
  early?.forEach(listener)
  early = null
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
    at: Date.now(),
    ...outcome,
  }
  if (early && early.length < MOST_EARLY_CALLS) early.push(call)
  for (const listener of listeners) later(() => listener(call))
  return call
}

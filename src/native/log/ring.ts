import { local } from '@/lib/storage'
import { stringify } from './text'

export const LEVELS = ['info', 'warn', 'error'] as const
export type Level = (typeof LEVELS)[number]

/** The keys are short because hundreds of entries are stored and sent. */
export interface AppLogEntry {
  /** Time in ms. */
  t: number
  /** Level. */
  l: string
  /** Category. */
  c: string
  /** Message. */
  m: string
  /** Route, and the page life it was written in. */
  r?: string
  s?: string
  /** Data. */
  d?: string
  /** Request id. */
  q?: string
  /** Where it comes from, when not from this page. */
  o?: 'native'
}

const STORAGE_KEY = 'yunqizhou_app_log'
const MAX_ENTRIES = 800
const MAX_AGE_MS = 3 * 24 * 3_600_000
const MAX_BYTES = 300_000
const PERSIST_DELAY_MS = 2000
const FEWEST_KEPT = 100
export const MAX_MSG = 500
const MAX_DATA = 1000

export const SESSION_ID = `${Date.now().toString(36)}${Math.random().toString(36).slice(2, 8)}`

let entries = load()
let persistTimer: ReturnType<typeof setTimeout> | undefined

const whenIdle = (action: () => void) =>
  'requestIdleCallback' in window ? requestIdleCallback(action, { timeout: 2000 }) : setTimeout(action)

const errorListeners: Array<() => void> = []

function load(): AppLogEntry[] {
  const stored = local.read<AppLogEntry[]>(STORAGE_KEY)
  if (!Array.isArray(stored)) return []
  return stored.filter((entry) => entry?.t >= Date.now() - MAX_AGE_MS).slice(-MAX_ENTRIES)
}

export const clip = (text: string, length: number) => text.slice(0, length)
export const levelOf = (level: unknown) => LEVELS.find((known) => known === level) ?? 'info'
export const getLogCount = () => entries.length
export const lastEntries = (count: number) => (count > 0 ? entries.slice(-count) : [...entries])
export const onErrorEntry = (listener: () => void) => errorListeners.push(listener)

function currentRoute() {
  const { hash, pathname } = window.location
  return (hash ? hash.slice(1).replace(/\?.*/s, '') : pathname) || '/'
}

export function persistNow() {
  clearTimeout(persistTimer)
  persistTimer = undefined
  let text = JSON.stringify(entries)
  while (text.length > MAX_BYTES && entries.length > FEWEST_KEPT) {
    entries = entries.slice(Math.ceil(entries.length / 5))
    text = JSON.stringify(entries)
  }
  // a full storage: the next, smaller log may fit
  if (!local.set(STORAGE_KEY, text))
    entries = entries.slice(-Math.max(FEWEST_KEPT, Math.ceil(entries.length / 2)))
}

export function appLog(
  level: string,
  category: string,
  message: unknown,
  data?: unknown,
  requestId?: string,
  time = Date.now(),
) {
  try {
    const shown = stringify(data)
    const entry: AppLogEntry = {
      t: time,
      l: levelOf(level),
      c: category || 'app',
      m: clip(stringify(message), MAX_MSG),
      r: currentRoute(),
      s: SESSION_ID,
      ...(shown && { d: clip(shown, MAX_DATA) }),
      ...(requestId && { q: requestId }),
    }
    entries.push(entry)
    if (entries.length > MAX_ENTRIES) entries.shift()
    persistTimer ??= setTimeout(whenIdle, PERSIST_DELAY_MS, persistNow)
    if (entry.l === 'error') for (const listener of errorListeners) listener()
  } catch {
    // a log must never be the reason why something fails
  }
}

const at = (level: Level) => (category: string, message: unknown, data?: unknown) =>
  appLog(level, category, message, data)

export const logInfo = at('info')
export const logWarn = at('warn')
export const logError = at('error')

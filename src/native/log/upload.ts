import { dataOf } from '@/lib/reply'
import { local } from '@/lib/storage'
import { FRONTEND_VERSION } from '@/lib/version'
import { request } from '@/net/http'
import { APP_VERSION_KEY, DEVICE_BRAND_KEY, DEVICE_MODEL_KEY } from '../deviceKeys'
import { bridge, isAndroid, isIOS, plugin, shellPlatform } from '../shell'
import {
  appLog,
  clip,
  lastEntries,
  levelOf,
  MAX_MSG,
  onErrorEntry,
  persistNow,
  SESSION_ID,
  type AppLogEntry,
} from './ring'
import { stringify } from './text'

interface AppLogConfig {
  auto_upload_enabled?: boolean
  ble_log_enabled?: boolean
  pending_request_id?: string
}

interface Upload {
  trigger?: 'manual' | 'auto' | 'remote'
  note?: string
  requestId?: string | null
  /** So many of the newest entries; 0 for all. */
  last?: number
}

const AUTO_UPLOAD_KEY = 'yunqizhou_app_log_auto_upload'
const AUTO_UPLOAD_GAP_MS = 30 * 60_000
const AUTO_UPLOAD_DELAY_MS = 5000
const REMOTE_CHECK_GAP_MS = 5 * 60_000
const MAX_UPLOAD_ENTRIES = 1500
/** How far before the first uploaded entry native ones still belong to it. */
const NATIVE_WINDOW_MS = 60_000

let uploading = false
let autoUpload = false
let autoTimer: ReturnType<typeof setTimeout> | undefined
/** Also kept in storage, which may be full. */
let lastAutoUpload = 0
let lastRemoteCheck = 0

export const uploadMeta = () => ({
  platform: shellPlatform(),
  app_version: local.get(APP_VERSION_KEY) ?? '',
  frontend_version: FRONTEND_VERSION,
  device_model: local.get(DEVICE_MODEL_KEY) ?? '',
  device_brand: local.get(DEVICE_BRAND_KEY) ?? '',
  session_id: SESSION_ID,
})

interface LogBody {
  trigger: string
  note: string
  request_id: string | null
  meta: ReturnType<typeof uploadMeta>
  entries: AppLogEntry[]
}

/** Nobody waits for a log but who sends it by hand: only then a network failure is shown. */
export const postLog = (body: LogBody) =>
  request.post('/app-logs/upload', body, {
    timeout: 30_000,
    _skipAuthErrorHandling: true,
    _silentNetworkError: body.trigger !== 'manual',
  })

async function fetchNativeLogs(): Promise<AppLogEntry[]> {
  try {
    let rows: unknown
    if (isAndroid())
      rows = JSON.parse(
        bridge<{ getLogs?: (since: number) => string }>('AndroidNativeLog')?.getLogs?.(0) || '[]',
      )
    else if (isIOS())
      rows = (
        await plugin<{ getLogs: (options: { since: number }) => Promise<{ entries: unknown }> }>(
          'NativeLog',
        )?.getLogs({ since: 0 })
      )?.entries
    return ((rows ?? []) as AppLogEntry[])
      .filter((entry) => Number(entry.t) > 0)
      .map(({ t, l, c, m }) => ({
        t: Number(t),
        l: levelOf(l),
        c: c ? String(c) : 'native',
        m: clip(stringify(m), MAX_MSG),
        o: 'native',
      }))
  } catch {
    return []
  }
}

export async function uploadAppLogs({
  trigger = 'manual',
  note = '',
  requestId = null,
  last = 0,
}: Upload = {}) {
  if (uploading) throw new Error('正在上传，请稍候')
  uploading = true
  try {
    appLog('info', 'app', `上传诊断日志（${trigger}）`)
    const own = lastEntries(last)
    persistNow()
    let native = await fetchNativeLogs()
    if (last > 0) {
      const from = (own[0]?.t ?? Date.now()) - NATIVE_WINDOW_MS
      native = native.filter((entry) => entry.t >= from).slice(-last)
    }
    const entries = native.length
      ? [...own, ...native].sort((one, other) => one.t - other.t).slice(-MAX_UPLOAD_ENTRIES)
      : own
    return (
      dataOf<object>(await postLog({ trigger, note, request_id: requestId, meta: uploadMeta(), entries })) ??
      {}
    )
  } finally {
    uploading = false
  }
}

/** Asks the server whether it wants logs: after errors, from the Bluetooth keyboard, or now. */
export async function checkRemoteRequest(force = false) {
  if (!force && Date.now() - lastRemoteCheck < REMOTE_CHECK_GAP_MS) return
  lastRemoteCheck = Date.now()
  try {
    const quiet = { _skipAuthErrorHandling: true, _silentNetworkError: true }
    const config = dataOf<AppLogConfig>(await request.get('/app-logs/config', quiet))
    autoUpload = Boolean(config.auto_upload_enabled)
    if ('ble_log_enabled' in config)
      (await import('../bleLog')).setBleLogEnabled(Boolean(config.ble_log_enabled))
    if (config.pending_request_id)
      await uploadAppLogs({ trigger: 'remote', requestId: config.pending_request_id })
  } catch {
    // asked again when the app comes back to the front
  }
}

function maybeAutoUpload() {
  if (!autoUpload || autoTimer || uploading) return
  const last = Math.max(lastAutoUpload, Number(local.get(AUTO_UPLOAD_KEY)) || 0)
  if (Date.now() - last < AUTO_UPLOAD_GAP_MS) return
  autoTimer = setTimeout(() => {
    autoTimer = undefined
    lastAutoUpload = Date.now()
    local.set(AUTO_UPLOAD_KEY, String(lastAutoUpload))
    uploadAppLogs({ trigger: 'auto', last: 100 }).catch(() => undefined)
  }, AUTO_UPLOAD_DELAY_MS)
}

onErrorEntry(maybeAutoUpload)

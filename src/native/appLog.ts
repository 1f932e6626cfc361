/*
 * Starts the page's diagnostic log and gathers its functions in one object. Installing hooks the
 * sources first, then writes a start entry with session and device details, and last schedules the
 * first question to the server. Entries are kept by the ring module and sent by the upload module.
 */
import type { Router } from 'vue-router'
import { local } from '@/lib/storage'
import { FRONTEND_VERSION } from '@/lib/version'
import { onCallFinished } from '@/net/http'
import { APP_VERSION_KEY } from './deviceKeys'
import { hookConsole, hookLifecycle, hookRouter, logApiResponse } from './log/hooks'
import { appLog, getLogCount, logError, logInfo, logWarn, SESSION_ID } from './log/ring'
import { checkRemoteRequest, uploadAppLogs, uploadMeta } from './log/upload'
import { shellPlatform } from './shell'

const FIRST_CHECK_MS = 8000

/**
 * Makes a second install do nothing; otherwise the hooks and the call listener would be set up
 * twice.
 */
let installed = false

/** Starts the diagnostic log: calls, navigations, life-cycle events, console warnings and errors. */
export function installAppLogger({ router }: { router?: Router } = {}) {
  if (installed) return
  installed = true
  hookConsole()
  hookLifecycle()
  hookRouter(router)
  onCallFinished(logApiResponse)
  const { width, height } = window.screen
  // Not every browser has `navigator.connection`; where it is missing, the network type is logged
  // as empty.
  const { connection } = navigator as { connection?: { effectiveType?: string } }
  appLog('info', 'life', `启动 会话 ${SESSION_ID}，JS 就绪 ${Math.round(performance.now())}ms`, {
    platform: shellPlatform(),
    app: local.get(APP_VERSION_KEY) ?? '',
    web: FRONTEND_VERSION,
    screen: `${width}x${height}@${window.devicePixelRatio || 1}`,
    net: connection?.effectiveType ?? '',
  })
  setTimeout(() => void checkRemoteRequest(true), FIRST_CHECK_MS)
}

export { appLog }

/** The app's own diagnostic log, one per page life. */
export const appLogger = {
  appLog,
  logInfo,
  logWarn,
  logError,
  getLogCount,
  logApiResponse,
  installAppLogger,
  uploadMeta,
  uploadAppLogs,
  checkRemoteRequest,
}

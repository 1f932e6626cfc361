import type { RouteLocationNormalized, Router } from 'vue-router'
import type { FinishedCall } from '@/net/http'
import { appLog, persistNow } from './ring'
import { stringify } from './text'
import { checkRemoteRequest } from './upload'

const SLOW_API_MS = 3000
const paced = (ms: number) => (ms >= SLOW_API_MS ? 'warn' : 'info')

function levelOfCall({ status, code, ms }: FinishedCall) {
  // whoever asked has lost interest
  if (code === 'ERR_CANCELED') return 'info'
  if (!status || status >= 500) return 'error'
  return status >= 400 ? 'warn' : paced(ms)
}

/** One line for a finished call; the log's own calls leave none. */
export function logApiResponse(call: FinishedCall) {
  const { method, path, status, code = '', message = '', ms, requestId, at } = call
  if (path.includes('/app-logs/')) return
  const line = `${method} ${path} ${status ?? 'ERR'} ${ms}ms`
  const told = status ? line : `${line} ${code} ${message}`.trim()
  appLog(levelOfCall(call), 'api', told, undefined, requestId, at)
}

type Hooked = typeof console.warn & { __appLogHooked?: boolean }

export function hookConsole() {
  for (const level of ['warn', 'error'] as const) {
    const own: Hooked = console[level]
    if (own.__appLogHooked) continue
    const hooked: Hooked = (...said: unknown[]) => {
      own.apply(console, said)
      const [message, ...rest] = said
      appLog(level, 'console', message, rest.map((one) => stringify(one)).join(' '))
    }
    hooked.__appLogHooked = true
    console[level] = hooked
  }
}

export function hookLifecycle() {
  const life = (level: string, message: string) => () => appLog(level, 'life', message)
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden') {
      appLog('info', 'life', '切到后台')
      persistNow()
    } else {
      appLog('info', 'life', '回到前台')
      void checkRemoteRequest()
    }
  })
  window.addEventListener('pagehide', persistNow)
  window.addEventListener('online', life('info', '网络恢复'))
  window.addEventListener('offline', life('warn', '网络断开'))
  const loaded = () => appLog('info', 'life', `页面 load 完成 ${Math.round(performance.now())}ms`)
  if (document.readyState !== 'complete') window.addEventListener('load', loaded)
}

export function hookRouter(router?: Router) {
  if (!router) return
  let start = performance.now()
  router.beforeEach(() => {
    start = performance.now()
  })
  router.afterEach((to: RouteLocationNormalized, from: RouteLocationNormalized, failure) => {
    const line = `${from.path} → ${to.path}`
    if (failure) return appLog('warn', 'nav', `${line} 未完成`, failure.message)
    const ms = Math.round(performance.now() - start)
    appLog(paced(ms), 'nav', `${line} ${ms}ms`)
  })
  router.onError((error: unknown) => appLog('error', 'nav', '路由加载失败', error))
}

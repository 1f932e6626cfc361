/*
 * Watches the page, and the app shell if there is one, for events such as leaving, pasting or
 * losing the network, and reports them to the server. Events gather in one queue that a debounced
 * sender empties; the replies update the risk state and can end the attempt. Listeners and
 * heartbeat live in a scope that `start` opens and `stop` closes, and disposing of the caller's
 * scope stops them for good. The returned object is the reactive state itself with the methods
 * added, so its fields stay live.
 */
import { useEventListener, useIntervalFn } from '@vueuse/core'
import { effectScope, onScopeDispose, reactive, toValue, type EffectScope, type MaybeRefOrGetter } from 'vue'
import { assessmentAPI, type EventsReply, type ProctorEvent } from '@/api/assessment'
import type { Id } from '@/api/call'
import { bridge, hasShellRuntime, plugin, reason } from '@/native/shell'
import { useShellEvent } from '@/native/useShellEvent'
import { debounceWithFlush } from './debounceWithFlush'

type Severity = 'warn' | 'critical'
/**
 * A plain value, a ref or a getter; null counts as not given.
 */
type Switch = MaybeRefOrGetter<unknown> | null

interface AntiCheatOptions {
  assessmentId?: Id
  initialSection?: string
  heartbeatIntervalSec?: number
  /** False watches and reports nothing. */
  enabled?: Switch
  forbidCopyPaste?: Switch
  showInlineWarning?: (level: Severity, text: string) => void
  /** The server has ended the attempt. */
  onEnded?: (text: string, reply: EventsReply) => void
}

interface NetworkState {
  connected?: boolean
  connectionType?: string
}

/**
 * Milliseconds of quiet before a batch is sent, so a run of events makes one request.
 */
const BURST = 1200
const LONG_ABSENCE = 5000
/**
 * Types that are not held back for the burst; sending one of them takes the whole waiting queue
 * along.
 */
const AT_ONCE = ['paste', 'screenshot', 'screen_recording', 'session_taken', 'device_changed']
const SOURCE = 'app_state'

/** Reads a switch each time anew; one that is missing or fails counts as `fallback`. */
export function toBooleanGetter(option: Switch | undefined, fallback: boolean) {
  return () => {
    try {
      return option === undefined || option === null ? fallback : Boolean(toValue(option))
    } catch {
      return fallback
    }
  }
}

/**
 * Swallows a synchronous throw as well as a rejected promise, so an optional feature cannot break
 * the watching. The action itself runs at once, so what it assigns synchronously can be used on
 * the next line.
 */
const attempt = (action: () => unknown) => {
  try {
    void Promise.resolve(action()).catch(() => undefined)
  } catch {
    // a shell without it
  }
}

/** Watches what happens around the answer pages, tells the server and warns the user. */
export function useAntiCheat({
  assessmentId,
  initialSection = 'global',
  heartbeatIntervalSec = 30,
  showInlineWarning,
  onEnded,
  ...options
}: AntiCheatOptions = {}) {
  if (!assessmentId) console.warn('[anti-cheat] useAntiCheat: assessmentId is required')
  const enabled = toBooleanGetter(options.enabled, true)
  const forbidCopyPaste = toBooleanGetter(options.forbidCopyPaste, true)

  const state = reactive({
    riskScore: 0,
    riskLevel: 'normal',
    isOnline: navigator.onLine !== false,
    isStarted: false,
    currentSection: initialSection,
    lastWarning: null as { level: Severity; text: string; at: number } | null,
    stats: {
      visibility_hidden_count: 0,
      paste_count: 0,
      copy_count: 0,
      fullscreen_exit_count: 0,
      screenshot_count: 0,
    },
  })

  let queue: ProctorEvent[] = []
  // Time at which the page was last hidden; 0 means that no absence is open.
  let hiddenAt = 0
  let blurredAt = 0
  let watching: EffectScope | undefined
  // Set once the owner's scope is gone; `start` then does nothing, even when a late reply calls
  // it.
  let left = false

  function warn(level: Severity, text: string) {
    state.lastWarning = { level, text, at: Date.now() }
    attempt(() => showInlineWarning?.(level, text))
  }

  function endedBy(text: string, reply: EventsReply) {
    warn('critical', text)
    onEnded?.(text, reply)
  }

  // Takes the queue before waiting, so events reported during the request land in a new one and
  // are not sent twice. After an error the batch goes back in front, which keeps the order; no
  // retry is scheduled, so it waits for the next report or flush. A reply without success does not
  // bring the batch back.
  async function sendQueue() {
    if (!queue.length || !assessmentId) return null
    const events = queue
    queue = []
    try {
      const reply = await assessmentAPI.sendEvents(assessmentId, events)
      if (reply.success) {
        if (typeof reply.risk_score === 'number') state.riskScore = reply.risk_score
        state.riskLevel = reply.risk_level || state.riskLevel
        if (reply.auto_submitted) endedBy('检测到严重违规，系统已自动交卷', reply)
      } else if (reply.code === 'SESSION_TAKEN')
        endedBy('您的账号已在其他设备进入本场考核，本端已失效，请退出。', reply)
      return reply
    } catch (error) {
      queue = [...events, ...queue]
      console.warn('[anti-cheat] flush events failed:', reason(error))
      return null
    }
  }
  const sender = debounceWithFlush(sendQueue, BURST)

  // Needs an id and the switch to be on, but not a running watch: a section change may be reported
  // before `start`. The switch is read anew for each event.
  function report(type: string, payload: object = {}, severity?: Severity) {
    if (!assessmentId || !enabled()) return
    queue.push({
      type,
      section: state.currentSection || 'global',
      payload,
      client_time: new Date().toISOString(),
      ...(severity && { severity }),
    })
    void (AT_ONCE.includes(type) ? sender.flush() : sender())
  }

  function hidden(payload: object, text: string) {
    hiddenAt = Date.now()
    state.stats.visibility_hidden_count++
    report('visibility_hidden', payload)
    warn('warn', text)
  }

  /** How long the page was away, or null when nobody saw it go. */
  function shownAgain(payload: object = {}) {
    // The page and the shell can both announce the same return. The first to do so measures the
    // absence and clears `hiddenAt`, so the second finds 0 and reports nothing.
    if (!hiddenAt) return null
    const duration_ms = Date.now() - hiddenAt
    hiddenAt = 0
    report('visibility_visible', { ...payload, duration_ms })
    return duration_ms
  }

  function onVisibility() {
    if (document.hidden)
      return hidden({ at: Date.now() }, '检测到切换至其他页面/应用，相关记录将提交给阅卷老师审核')
    const away = shownAgain()
    // An absence of exactly 5000 ms gives no warning; one of 5500 ms is shown as 6 seconds.
    if (away && away > LONG_ABSENCE) warn('warn', `已切屏 ${Math.round(away / 1000)} 秒，请勿再切换`)
  }

  function onFocus() {
    // A focus without an earlier blur has no duration and is not reported.
    if (blurredAt) report('focus', { duration_ms: Date.now() - blurredAt })
    blurredAt = 0
  }

  function onPaste(event: ClipboardEvent) {
    if (!enabled()) return
    const blocked = forbidCopyPaste()
    let content_len = 0
    // Only the length of the pasted text is reported, not the text; if the clipboard cannot be
    // read, it stays 0.
    attempt(() => (content_len = event.clipboardData?.getData('text').length ?? 0))
    state.stats.paste_count++
    if (blocked) {
      event.preventDefault()
      warn('critical', '已禁止粘贴外部内容到考核中')
    }
    report('paste', { content_len, blocked }, 'critical')
  }

  function onCopy(event: ClipboardEvent) {
    if (!enabled()) return
    const blocked = forbidCopyPaste()
    if (blocked) event.preventDefault()
    state.stats.copy_count++
    report('copy', { blocked })
  }

  // The shell passes a payload and the browser events do not; only the latter carry a severity and
  // warn the user when the connection is lost.
  function online(connected: boolean, payload?: object) {
    state.isOnline = connected
    if (connected) return report('network_online', payload)
    report('network_offline', payload, payload ? undefined : 'warn')
    if (!payload) warn('warn', '网络已断开，请尽快恢复后继续作答')
  }

  function onFullscreen() {
    const inside = Boolean(
      document.fullscreenElement ??
      (document as { webkitFullscreenElement?: Element | null }).webkitFullscreenElement,
    )
    if (!inside) state.stats.fullscreen_exit_count++
    report(inside ? 'fullscreen_enter' : 'fullscreen_exit')
  }

  // Has to run inside the `watching` scope, since stopping that scope is what removes these
  // listeners.
  function watchPage() {
    useEventListener(document, 'visibilitychange', onVisibility)
    useEventListener(window, 'blur', () => {
      blurredAt = Date.now()
      report('blur', { at: blurredAt })
    })
    useEventListener(window, 'focus', onFocus)
    // Listens in the capture phase, so the event is seen before an input inside the page can stop
    // it.
    useEventListener(document, 'paste', onPaste, true)
    useEventListener(document, 'copy', onCopy, true)
    useEventListener(window, 'online', () => online(true))
    useEventListener(window, 'offline', () => online(false))
    useEventListener(document, ['fullscreenchange', 'webkitfullscreenchange'], onFullscreen)
    useEventListener(document, 'contextmenu', (event) => {
      if (enabled() && forbidCopyPaste()) event.preventDefault()
    })
    // Nothing may wait for the burst here, as the page and its timers are about to go.
    useEventListener(window, 'beforeunload', () => void sender.flush())
  }

  function watchShell() {
    useShellEvent<{ isActive?: boolean }>('App', 'appStateChange', ({ isActive }) => {
      if (isActive) shownAgain({ source: SOURCE })
      else hidden({ source: SOURCE }, '检测到 App 进入后台，相关记录将提交给阅卷老师审核')
    })
    // The shell announces only changes, so the state at the start has to be asked for.
    attempt(async () => {
      const status = await plugin<{ getStatus?: () => Promise<NetworkState> }>('Network')?.getStatus?.()
      if (typeof status?.connected === 'boolean') state.isOnline = status.connected
    })
    useShellEvent<NetworkState>('Network', 'networkStatusChange', ({ connected, connectionType }) =>
      online(connected === true, { type: connectionType }),
    )
    Object.assign(window, { __nativeAntiCheat: { report: nativeReport } })
  }

  // Called by the shell with JSON text. Text that cannot be parsed, or that holds a bare number,
  // string or null, becomes an empty payload, and the event is still reported.
  function nativeReport(type?: string, text?: string) {
    let payload: unknown
    attempt(() => (payload = JSON.parse(text || '{}')))
    if (type === 'screenshot') state.stats.screenshot_count++
    report(type || 'unknown', payload && typeof payload === 'object' ? payload : {}, 'critical')
  }

  function secureScreen(on: boolean) {
    attempt(() => bridge<{ setSecureFlag?: (on: boolean) => void }>('AndroidAntiCheat')?.setSecureFlag?.(on))
    attempt(() =>
      plugin<{ setEnabled?: (given: { enabled: boolean }) => unknown }>('AntiCheat')?.setEnabled?.({
        enabled: on,
      }),
    )
  }

  function beat() {
    if (assessmentId) attempt(() => assessmentAPI.heartbeat(assessmentId, state.currentSection))
  }

  // Counts as started even when the switch is off, though nothing is watched then. Turning the
  // switch on later has no effect on the listeners until `stop` and `start` are called again.
  function start() {
    if (state.isStarted || left) return
    state.isStarted = true
    if (!enabled()) return
    secureScreen(true)
    // Detached, because `start` may run long after setup and outside the owner's scope;
    // `onScopeDispose` below ends it through `stop`.
    watching = effectScope(true)
    watching.run(() => {
      watchPage()
      if (hasShellRuntime()) watchShell()
      // The first beat goes out at once. An interval under 5 seconds is raised: 2 gives 5000 ms.
      useIntervalFn(beat, Math.max(5, heartbeatIntervalSec) * 1000, { immediateCallback: true })
    })
  }

  // Closes the watch before the last flush, so no listener adds events behind it. A second call
  // does nothing.
  async function stop() {
    if (!state.isStarted) return
    state.isStarted = false
    secureScreen(false)
    watching?.stop()
    await sender.flush()
  }

  onScopeDispose(() => {
    left = true
    void stop()
  })

  return Object.assign(state, {
    start,
    stop,
    report,
    flush: () => sender.flush(),
    setSection(section: string) {
      if (!section) return
      // Set before the report, so that the event is filed under the section being entered.
      state.currentSection = section
      report('section_entered', { section })
    },
  })
}

import { bridge, hasShellRuntime, reason } from './shell'

type Side = 'top' | 'bottom'

interface AndroidSafeArea {
  getSafeAreaTop: () => number
  getSafeAreaBottom: () => number
}

const GLOBALS = { top: '__ANDROID_SAFE_AREA_TOP__', bottom: '__ANDROID_SAFE_AREA_BOTTOM__' }
const globals = window as unknown as Record<string, number | undefined>
const announced = (side: Side) => Number(globals[GLOBALS[side]]) || 0

let lockedSafeAreaTop: number | null = null

/** Written twice: the sheet wins over whatever a page or the shell writes inline later. */
function writeLock(side: Side, px: number) {
  const name = `--safe-area-${side}`
  const id = `safe-area-${side}-lock`
  const existing = document.getElementById(id)
  if (!px) {
    document.documentElement.style.removeProperty(name)
    return existing?.remove()
  }
  document.documentElement.style.setProperty(name, `${px}px`)
  const sheet = existing ?? document.head.appendChild(Object.assign(document.createElement('style'), { id }))
  sheet.textContent = `:root { ${name}: ${px}px !important; }`
}

export function lockSafeAreaTop(px?: number | null) {
  if (!px || !(px > 0)) return
  lockedSafeAreaTop = px
  writeLock('top', px)
}

export function lockSafeAreaBottom(px?: number | null) {
  if (typeof px === 'number' && px >= 0) writeLock('bottom', Math.round(px))
}

const lockers = { top: lockSafeAreaTop, bottom: lockSafeAreaBottom }

/** Never 0: an inset that the shell doesn't know yet must not undo a known one. */
function lockKnown(side: Side, px: number) {
  if (px > 0) lockers[side](px)
}

/** Measures the platform's own top inset until one is locked. */
export function probeSafeAreaTop() {
  if (lockedSafeAreaTop) {
    writeLock('top', lockedSafeAreaTop)
    return lockedSafeAreaTop
  }
  const probe = document.createElement('div')
  probe.style.cssText =
    'position:fixed;top:0;left:0;visibility:hidden;pointer-events:none;padding-top:env(safe-area-inset-top,0px)'
  document.body.append(probe)
  const px = Number.parseInt(getComputedStyle(probe).paddingTop, 10) || 0
  probe.remove()
  if (px > 0) {
    lockSafeAreaTop(px)
    console.info('[SafeArea] --safe-area-top 锁定为固定值:', px)
  }
  return px
}

/** The Android shell may write its insets long after the page has loaded; each one counts at that moment. */
function trap(side: Side) {
  let value = announced(side)
  lockKnown(side, value)
  Object.defineProperty(window, GLOBALS[side], {
    configurable: true,
    get: () => value,
    set(px: number) {
      value = px
      if (!(px > 0)) return
      lockers[side](px)
      console.info(`[SafeArea] Android ${side} 陷阱捕获:`, px)
    },
  })
}

/** Takes the insets that are known when the page starts, before its first screen. */
export function captureSafeArea() {
  if (hasShellRuntime()) {
    try {
      trap('top')
      trap('bottom')
    } catch (error) {
      console.warn('[SafeArea] 属性陷阱设置失败，将依赖轮询机制:', reason(error))
    }
  }
  const area = bridge<AndroidSafeArea>('AndroidSafeArea')
  if (!area) return
  try {
    const top = area.getSafeAreaTop()
    if (!lockedSafeAreaTop && top > 0) {
      lockSafeAreaTop(top)
      console.info(`[SafeArea] Android JSBridge 同步获取: top=${top}`)
    }
    lockKnown('bottom', area.getSafeAreaBottom())
  } catch (error) {
    console.warn('[SafeArea] Android JSBridge 调用失败:', reason(error))
  }
}

/** iOS tells its inset only once the page runs under the status bar, a moment after it was asked to. */
export function followIOSSafeArea() {
  let probes = 16
  const probe = () => {
    if (!probeSafeAreaTop() && --probes > 0) setTimeout(probe, 80)
  }
  requestAnimationFrame(probe)
}

function pollAndroidSafeArea(retries: number) {
  if (!lockedSafeAreaTop) {
    const px = announced('top')
    if (px > 0) {
      lockSafeAreaTop(px)
      console.info('[SafeArea] --safe-area-top 锁定为固定值（轮询）:', px)
    } else if (!probeSafeAreaTop()) {
      if (retries > 0) return void setTimeout(pollAndroidSafeArea, 150, retries - 1)
      console.warn('[SafeArea] Android: 未能获取 safe-area-top 值，可能原生注入尚未生效')
    }
  }
  lockKnown('bottom', announced('bottom'))
}

export function followAndroidSafeArea() {
  try {
    const area = bridge<AndroidSafeArea>('AndroidSafeArea')
    lockKnown('top', area?.getSafeAreaTop() ?? 0)
    lockKnown('bottom', area?.getSafeAreaBottom() ?? 0)
  } catch {
    // the polling finds them
  }
  requestAnimationFrame(() => pollAndroidSafeArea(30))
}

/** Some web views lose the insets while the app is in the background. */
export function relockAndroidSafeArea() {
  requestAnimationFrame(() => {
    if (lockedSafeAreaTop) writeLock('top', lockedSafeAreaTop)
    lockKnown('bottom', announced('bottom'))
    console.info(
      `[SafeArea] Android 从后台恢复，重新锁定 safe-area: top=${lockedSafeAreaTop} bottom=${announced('bottom')}`,
    )
  })
}

import { session } from '@/lib/storage'
import { FRONTEND_VERSION } from '@/lib/version'
import { reloadHeld } from '@/ui/useReloadHold'

const RELOADED_TO = 'fe_version_reloaded_to'
/** Carries the version that a reload asked for, past every cache. */
const PARAM = '_v'

let running = false

const isLocalHost = () =>
  /^(localhost|127\.0\.0\.1)$|^(192\.168|10)\.|\.local$/.test(window.location.hostname)

async function servedVersion() {
  const reply = await fetch(`/version.json?t=${Date.now()}`, { cache: 'no-store' })
  const info = reply.ok ? ((await reply.json()) as { v?: unknown } | null) : null
  return String(info?.v ?? '')
}

/** The router keeps the address in the entry's state too, and would write it back on the way back. */
function stripVersionParam(url: URL) {
  if (!url.searchParams.has(PARAM)) return
  url.searchParams.delete(PARAM)
  const current = url.pathname + url.search + url.hash
  window.history.replaceState({ ...window.history.state, current }, '', current)
}

function reloadWithVersion(url: URL, version: string) {
  session.set(RELOADED_TO, version)
  console.warn(`[versionWatchdog] 检测到前端新版本 ${FRONTEND_VERSION} → ${version}，强制刷新`)
  url.searchParams.set(PARAM, version)
  window.location.replace(url)
}

/** Reloads the page for another version of the site: once for each, and never over unfinished work. */
export async function versionWatchdog() {
  if (running || isLocalHost()) return
  running = true
  try {
    const version = await servedVersion()
    const url = new URL(window.location.href)
    // either mark may be missing: storage can refuse, and the address changes with the page
    const wasTried = [session.get(RELOADED_TO), url.searchParams.get(PARAM)].includes(version)
    if (version === FRONTEND_VERSION) stripVersionParam(url)
    else if (version && !wasTried && !reloadHeld()) reloadWithVersion(url, version)
  } catch {
    // offline, or no such file: the page goes on as it is
  } finally {
    running = false
  }
}

import type { Component } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { showToast } from '@/ui/toast'

export type LoadPage = () => Promise<Component | { default: Component }>

const waiting: LoadPage[] = []
const failed = new Set<string>()

/** Marks a page that opens without waiting for the network: it is fetched while the first screen is read. */
export function soon(load: LoadPage) {
  if (!waiting.includes(load)) waiting.push(load)
  return load
}

const whenIdle = (action: () => void) =>
  'requestIdleCallback' in window ? requestIdleCallback(action, { timeout: 4000 }) : setTimeout(action, 60)

/** Fetches and evaluates the waiting pages one after the other, each in an idle moment. */
export function loadWaitingPages() {
  const load = waiting.shift()
  if (!load) return
  whenIdle(() => {
    void load()
      .catch(() => undefined)
      .then(loadWaitingPages)
  })
}

let timer: ReturnType<typeof setTimeout>

/** On a slow network a tap must not look lost. */
export function showPageComing(coming: boolean) {
  clearTimeout(timer)
  const show = () => document.documentElement.classList.toggle('page-coming', coming)
  if (coming) timer = setTimeout(show, 300)
  else show()
}

const siteAnswers = () =>
  fetch('/version.json', { cache: 'no-store', signal: AbortSignal.timeout(4000) }).then(
    ({ ok }) => ok,
    () => false,
  )

/**
 * A page didn't load: the current one stays and says so. Many web views remember a failed import until the app is
 * loaded again, so a second failure loads the address afresh, unless that would end at the browser's error page.
 */
export async function pageFailed({ fullPath }: RouteLocationNormalized) {
  const here = window.location.href
  if (failed.has(fullPath) && (await siteAnswers())) {
    if (window.location.href === here) window.location.assign(fullPath)
    return
  }
  failed.add(fullPath)
  showToast('页面没能加载，请检查网络后再点一次', 'error')
}

import type { Component } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { later } from '@/lib/later'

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

/** A page that didn't load: the current one stays and says so. */
export function pageFailed(to: RouteLocationNormalized) {
  failed.add(to.path)
  later(async () => (await import('@/ui/toast')).showToast('页面没能加载，请检查网络后再点一次', 'error'))
}

/**
 * Many web views remember a failed import until the page is loaded again, so the next tap on the same target
 * loads its address afresh. True when it does.
 */
export function loadedAfresh(to: RouteLocationNormalized) {
  if (!failed.has(to.path) || navigator.onLine === false) return false
  window.location.assign(to.fullPath)
  return true
}

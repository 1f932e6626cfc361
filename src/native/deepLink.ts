import { reason } from './shell'

/** The address inside this app that a link from outside means, or null when it names none. */
export function deepLinkTarget(url: string, origin = window.location.origin) {
  const path = new URL(url).pathname.replace(/^[/\\]+/, '/')
  if (path === '/' || !path) return null
  const target = new URL(path, origin)
  return target.origin === origin ? target.href : null
}

export function handleDeepLink(url: string) {
  try {
    const target = deepLinkTarget(url)
    if (target) window.location.assign(target)
  } catch (error) {
    console.error('[Shell] 深度链接处理失败:', reason(error))
  }
}

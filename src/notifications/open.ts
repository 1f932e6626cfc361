import { CENTRE, getNotificationRoute, isPushDeepLinkPayload, type RoutedNotification } from './routes'

/** Where a notification leads; a path that no page answers leads to the centre, with a word about it. */
export async function openTarget(target: string | null, state: { fromNotify?: true } = {}) {
  try {
    const { router } = await import('@/app/router')
    await router.isReady().catch(() => undefined)
    const { path, query, hash, matched } = router.resolve(target ?? CENTRE)
    const known = matched.length > 0
    await router.push(known ? { path, query, hash, state } : { path: CENTRE, state })
    if (!known) (await import('@/ui/toast')).showToast('该页面暂未开放')
  } catch (error) {
    console.warn('[NotificationRouter] Navigation failed:', (error as Error).message)
  }
}

/**
 * Opens the page of a tapped push. True once a navigation has been started. Its history entry is marked, so that
 * "back" doesn't lead into whatever was open before.
 */
export function navigateToNotification(notification: RoutedNotification | null) {
  if (!isPushDeepLinkPayload(notification)) {
    console.log('[NotificationRouter] 忽略非深链载荷，避免误跳消息页')
    return false
  }
  const target = getNotificationRoute(notification)
  if (!target) return false
  void openTarget(target, { fromNotify: true })
  return true
}

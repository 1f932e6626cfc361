import { plugin, reason, type AppPlugin } from './shell'

async function loadRouter() {
  try {
    return (await import('@/app/router')).router
  } catch (error) {
    console.warn('[Shell] 无法导入 router:', reason(error))
    return null
  }
}

/** Android's back key. The shell does nothing of its own while the page listens; a tab root never closes the app. */
export async function onBackButton() {
  const router = await loadRouter()
  const { path, meta } = router?.currentRoute.value ?? { path: window.location.pathname, meta: {} }
  if (!router || meta.isMain) {
    console.info('[Shell]', path, '按返回键 → 最小化应用')
    return plugin<AppPlugin>('App')?.minimizeApp()
  }
  if ((window.history.state as { back?: string | null } | null)?.back != null) {
    console.info('[Shell]', path, '按返回键 → 返回上一页')
    return router.back()
  }
  const target = meta.parent ?? '/'
  console.info(`[Shell] 无应用内历史 → replace(${target})`)
  await router.replace(target)
}

import { isNative, plugin, reason } from './shell'

export interface StatusBarPlugin {
  setStyle: (options: { style: 'LIGHT' | 'DARK' }) => Promise<void>
  setOverlaysWebView: (options: { overlay: boolean }) => Promise<void>
  show: () => Promise<void>
}

/** The plugin names what lies behind the bar: over "DARK" its text is light. */
let style: 'LIGHT' | 'DARK' = 'LIGHT'

export async function showStatusBar(statusBar: StatusBarPlugin) {
  await statusBar.setStyle({ style })
  await statusBar.setOverlaysWebView({ overlay: true })
  await statusBar.show()
}

/** Keeps clock and battery readable over the top of the page. */
export async function adaptStatusBar(overDark: boolean) {
  const wanted = overDark ? 'DARK' : 'LIGHT'
  if (wanted === style) return
  style = wanted
  try {
    if (isNative()) await plugin<StatusBarPlugin>('StatusBar')?.setStyle({ style })
  } catch (error) {
    console.warn('[Shell] 状态栏样式设置失败:', reason(error))
  }
}

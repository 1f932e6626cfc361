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

const behind = { darkPage: false, lightLayer: false }

/** Keeps clock and battery readable: over a page's dark top, or a light layer that covers all of it. */
export async function adaptStatusBar(change: { darkPage?: boolean; lightLayer?: boolean }) {
  Object.assign(behind, change)
  const wanted = behind.darkPage && !behind.lightLayer ? 'DARK' : 'LIGHT'
  if (wanted === style) return
  style = wanted
  try {
    if (isNative()) await plugin<StatusBarPlugin>('StatusBar')?.setStyle({ style })
  } catch (error) {
    console.warn('[Shell] 状态栏样式设置失败:', reason(error))
  }
}

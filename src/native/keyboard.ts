import { getKeyboardHeight, scrollFocusedIntoView, visibleHeight } from '@/lib/keyboard'
import { probeSafeAreaTop } from './safeArea'
import { isIOS, reason, type PluginEvents } from './shell'

export interface KeyboardPlugin extends PluginEvents {
  setAccessoryBarVisible: (options: { isVisible: boolean }) => Promise<void>
  setResizeMode: (options: { mode: 'none' | 'native' }) => Promise<void>
  hide: () => Promise<void>
}

type MaybeScrolling = Element & { scrollIntoViewIfNeeded?: (center: boolean) => void }

let lastHeight = 0

function publish(height: number) {
  lastHeight = height
  document.documentElement.style.setProperty('--keyboard-height', `${height}px`)
  document.body.classList.toggle('keyboard-visible', height > 0)
}

function onShow({ keyboardHeight }: { keyboardHeight: number }) {
  if (isIOS()) probeSafeAreaTop()
  const isFirst = !lastHeight
  publish(keyboardHeight)
  if (isFirst) setTimeout(scrollFocusedIntoView, 100, keyboardHeight)
}

function onHide() {
  if (isIOS()) probeSafeAreaTop()
  publish(0)
}

/**
 * Android shrinks the page before or after it announces the keyboard, so the height that the page has without
 * one is read only when both are settled.
 */
function watchFullHeight() {
  const look = () => {
    if (!document.body.classList.contains('keyboard-visible')) visibleHeight(0)
  }
  look()
  window.addEventListener('resize', () => setTimeout(look, 300), { passive: true })
}

/** A tap on another field while the keyboard is up brings no new keyboard event. */
export function keepTappedFieldVisible({ target }: Event) {
  if (!document.body.classList.contains('keyboard-visible')) return
  const field: MaybeScrolling | null = (target as Element).closest('textarea, input')
  if (!field) return
  setTimeout(() => {
    const height = getKeyboardHeight()
    if (document.activeElement !== field || height <= 0) return
    const { top, bottom } = field.getBoundingClientRect()
    if (top >= 0 && bottom <= visibleHeight(height) - 10) return
    if (field.scrollIntoViewIfNeeded) field.scrollIntoViewIfNeeded(false)
    else field.scrollIntoView({ block: 'center', behavior: 'smooth' })
  }, 150)
}

/** iOS pushes the window further up than the page is long when a field gets the focus. */
export function pinWindowScroll() {
  const end = Math.max(0, document.documentElement.scrollHeight - window.innerHeight)
  if (window.scrollY <= end) return
  const lists = [...document.querySelectorAll('.overflow-y-auto, .overflow-auto, [class*="login-page"]')]
  const offsets = lists.filter((list) => list.scrollTop).map((list) => [list, list.scrollTop] as const)
  window.scrollTo(0, end)
  requestAnimationFrame(() => {
    for (const [list, offset] of offsets) list.scrollTop = offset
  })
}

export async function startKeyboard(keyboard: KeyboardPlugin) {
  watchFullHeight()
  await keyboard.addListener('keyboardWillShow', onShow)
  await keyboard.addListener('keyboardWillHide', onHide)
  await keyboard
    .setAccessoryBarVisible({ isVisible: false })
    .catch((error: unknown) => console.warn('[Shell] 隐藏键盘辅助栏失败:', reason(error)))
  // iOS keeps the page's full height and the pages lift what stands at their bottom
  await keyboard.setResizeMode({ mode: isIOS() ? 'none' : 'native' })
  document.addEventListener('click', keepTappedFieldVisible, { passive: true })
}

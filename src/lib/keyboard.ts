const SCROLLERS = [
  '.overflow-y-auto',
  '.overflow-auto',
  '.overflow-y-scroll',
  '[class*="login-page"]',
  '.assessment-form-scroll',
  '[data-kb-scroll]',
].join()

let fullHeight = 0

/** The on-screen keyboard's height in px, 0 while it is hidden. */
export function getKeyboardHeight() {
  const height = getComputedStyle(document.documentElement).getPropertyValue('--keyboard-height')
  return Number.parseInt(height, 10) || 0
}

/**
 * How much of the page shows above a keyboard of this height. Some shells shrink the page themselves, so the
 * keyboard only comes off the height that the page had without it.
 */
export function visibleHeight(keyboardHeight: number) {
  if (!fullHeight || !document.body.classList.contains('keyboard-visible')) fullHeight = window.innerHeight
  return Math.min(window.innerHeight, fullHeight - keyboardHeight)
}

/** Scrolls the field somebody types into to a calm place above the keyboard. */
export function scrollFocusedIntoView(
  keyboardHeight?: number,
  field: Element | null = document.activeElement,
) {
  const multiline = field instanceof HTMLTextAreaElement
  if (!(multiline || field instanceof HTMLInputElement)) return
  if (field.hasAttribute('data-no-kb-scroll') || field.closest('[data-kb-manual]')) return
  const visible = visibleHeight(keyboardHeight ?? getKeyboardHeight())
  const { top, bottom } = field.getBoundingClientRect()
  const distance = multiline ? bottom - 0.7 * visible : top - 0.38 * visible
  const misplaced = bottom > visible - 10 || (multiline ? distance > 30 : top < 0 || distance > 20)
  if (!misplaced) return
  const scroller = field.closest(SCROLLERS)
  if (!scroller) field.scrollIntoView({ block: 'center', behavior: 'smooth' })
  else if (Math.abs(distance) > 10) scroller.scrollBy({ top: distance, behavior: 'smooth' })
}

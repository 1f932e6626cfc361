import { afterEach, beforeEach, expect, it, vi } from 'vitest'

/** Heights in px: the page without a keyboard 800, the keyboard 300. */
const FULL = 800
const KEYBOARD = 300

beforeEach(() => {
  vi.resetModules()
  document.body.innerHTML = '<div data-kb-scroll><input><textarea></textarea></div><input id="bare">'
  document.body.className = ''
  document.documentElement.style.setProperty('--keyboard-height', `${KEYBOARD}px`)
})
afterEach(() => vi.unstubAllGlobals())

function place(selector: string, top: number, bottom: number) {
  const field = document.querySelector<HTMLElement>(selector)!
  field.getBoundingClientRect = () => ({ top, bottom }) as DOMRect
  return field
}

/** iOS keeps the page's height under the keyboard, Android takes the keyboard off it. */
it.each([
  // shell, field, top, bottom, expected scroll
  ['ios', 'input', 450, 490, 260],
  ['ios', 'input', 200, 240, null],
  ['ios', 'input', -20, 20, -210],
  ['ios', 'textarea', 300, 380, null],
  ['ios', 'textarea', 300, 381, 31],
  ['android', 'input', 450, 490, 260],
  ['android', 'input', 200, 240, null],
  ['android', 'textarea', 300, 381, 31],
])('%s: %s from %i to %i scrolls by %s', async (shell, selector, top, bottom, expected) => {
  const { scrollFocusedIntoView, visibleHeight } = await import('@/lib/keyboard')
  vi.stubGlobal('innerHeight', FULL)
  visibleHeight(0)
  document.body.classList.add('keyboard-visible')
  if (shell === 'android') vi.stubGlobal('innerHeight', FULL - KEYBOARD)
  const scrollBy = vi.fn<(options: ScrollToOptions) => void>()
  document.querySelector('div')!.scrollBy = scrollBy as typeof Element.prototype.scrollBy
  scrollFocusedIntoView(undefined, place(selector, top, bottom))
  expect(scrollBy.mock.calls[0]?.[0].top ?? null).toBe(expected)
})

it('brings a tapped field back above the keyboard, and only when it is hidden', async () => {
  vi.useFakeTimers()
  const { keepTappedFieldVisible } = await import('./keyboard')
  vi.stubGlobal('innerHeight', FULL)
  const field = place('#bare', 480, 520)
  field.scrollIntoView = vi.fn<() => void>()
  const tap = () => {
    field.focus()
    keepTappedFieldVisible({ target: field } as unknown as Event)
    vi.advanceTimersByTime(150)
  }
  tap()
  expect(field.scrollIntoView).not.toHaveBeenCalled()
  document.body.classList.add('keyboard-visible')
  tap()
  expect(field.scrollIntoView).toHaveBeenCalledOnce()
  place('#bare', 400, 440)
  tap()
  expect(field.scrollIntoView).toHaveBeenCalledOnce()
})

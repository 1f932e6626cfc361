import { isPlainEnter } from '@/lib/keys'
import { getKeyboardHeight, scrollFocusedIntoView } from '@/lib/keyboard'
import { hasShellRuntime } from '@/native/shell'
import { detectInputPreset, getInputPreset } from '@/ui/inputPresets'

type Field = HTMLInputElement | HTMLTextAreaElement

const isField = (target: unknown): target is Field =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

const enhanced = new WeakSet<Element>()

/** Gives a field the keyboard it needs; what the page set itself stays. */
export function enhanceInput(field: Element) {
  if (enhanced.has(field)) return
  const kind = detectInputPreset(field)
  if (!kind) return
  for (const [name, value] of Object.entries(getInputPreset(kind)))
    if (name !== 'type' && value !== undefined && !field.hasAttribute(name)) field.setAttribute(name, value)
  enhanced.add(field)
}

function enhanceInputsIn(node: Node) {
  if (!(node instanceof Element)) return
  if (isField(node)) enhanceInput(node)
  node.querySelectorAll('input, textarea').forEach(enhanceInput)
}

function installInputEnhancer() {
  document.addEventListener('keydown', (event) => {
    const { target } = event
    if (!isPlainEnter(event) || !(target instanceof HTMLInputElement)) return
    if (target.getAttribute('enterkeyhint') !== 'done') return
    event.preventDefault()
    target.blur()
  })
  enhanceInputsIn(document.body)
  new MutationObserver((changes) => {
    for (const change of changes) change.addedNodes.forEach(enhanceInputsIn)
  }).observe(document.body, { childList: true, subtree: true })
  if (hasShellRuntime()) return
  document.addEventListener('focusin', ({ target }) => {
    if (!isField(target)) return
    setTimeout(() => {
      if (document.activeElement === target) scrollFocusedIntoView(getKeyboardHeight(), target)
    }, 300)
  })
}

/** In a plain browser only the visual viewport tells that the on-screen keyboard is up. */
export function trackKeyboard(viewport: Pick<VisualViewport, 'width' | 'height'>) {
  const root = document.documentElement
  let { width, height: baseline } = viewport
  let pageHeight = root.clientHeight
  const publish = (height: number) => {
    // Some browsers take the keyboard off the page's own height, and on a computer somebody made the window
    // smaller: nothing is covered then, and what stands at the bottom needs no lift.
    const covered = height - Math.max(0, pageHeight - root.clientHeight)
    root.style.setProperty('--keyboard-height', `${height}px`)
    root.style.setProperty('--keyboard-lift', `${Math.max(0, covered)}px`)
    document.body.classList.toggle('keyboard-visible', height > 0)
  }
  return function onViewportResize() {
    // turning the phone is no keyboard
    if (viewport.width !== width) {
      width = viewport.width
      baseline = viewport.height
      pageHeight = root.clientHeight
      return publish(0)
    }
    const shrunk = Math.round(baseline - viewport.height)
    if (shrunk > 100) publish(shrunk)
    else if (shrunk < -100 || Math.abs(shrunk) < 50) publish(0)
  }
}

/** What every screen relies on, whichever page is open. */
export function installPageBehaviour() {
  document.addEventListener('contextmenu', (event) => {
    const { target } = event
    if (!isField(target) && !(target instanceof HTMLElement && target.isContentEditable))
      event.preventDefault()
  })
  installInputEnhancer()
  if (window.visualViewport && !hasShellRuntime())
    window.visualViewport.addEventListener('resize', trackKeyboard(window.visualViewport))
}

const FOCUSABLE =
  'a[href], button:not(:disabled), input:not(:disabled), textarea:not(:disabled), [tabindex="0"]'

const focus = (element: Element | null | undefined) => {
  if (element instanceof HTMLElement) element.focus({ preventScroll: true })
}

/** Remembers who has the focus; the result gives it back unless it has moved on elsewhere. */
export function rememberFocus(panel: () => HTMLElement | null) {
  const before = document.activeElement
  return () => {
    const now = document.activeElement
    if (!now || now === document.body || panel()?.contains(now)) focus(before)
  }
}

/** Moves the focus to the panel's `autofocus` field, or to the panel itself, where no keyboard opens. */
export function focusInto(panel: HTMLElement | null) {
  if (panel && !panel.contains(document.activeElement)) focus(panel.querySelector('[autofocus]') ?? panel)
}

/** Tab goes round inside the panel. */
export function keepTabInside(event: KeyboardEvent, panel: HTMLElement | null) {
  const stops = [...(panel?.querySelectorAll(FOCUSABLE) ?? [])].filter((stop) => stop.getClientRects().length)
  const edges: unknown[] = event.shiftKey ? [panel, stops[0]] : [stops.at(-1)]
  if (stops.length && !edges.includes(document.activeElement)) return
  event.preventDefault()
  focus(event.shiftKey ? stops.at(-1) : stops[0])
}

let holds = 0

/** The page behind a layer doesn't scroll; the result lets it go again. */
export function holdScroll() {
  const mark = () => document.documentElement.classList.toggle('layer-open', holds > 0)
  holds++
  mark()
  return () => {
    holds--
    mark()
  }
}

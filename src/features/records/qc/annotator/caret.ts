// Places in a text are measured: WebKit knows no caret in text that can't be selected.

function textNodes(element: Element) {
  const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  const nodes: Text[] = []
  for (let node = walker.nextNode(); node; node = walker.nextNode()) nodes.push(node as Text)
  return nodes
}

/** Measures single characters of an element's text, each as high as its line. */
function measure(element: Element) {
  const nodes = textNodes(element)
  const range = document.createRange()
  const lineHeight = Number.parseFloat(getComputedStyle(element).lineHeight) || 0
  return function boxOf(index: number) {
    let at = index
    for (const node of nodes) {
      if (at < node.length) {
        range.setStart(node, at)
        range.setEnd(node, at + 1)
        const box = [...range.getClientRects()].at(-1)
        if (!box) return null
        const air = Math.max(0, lineHeight - box.height) / 2
        return { left: box.left, right: box.right, top: box.top - air, bottom: box.bottom + air, air }
      }
      at -= node.length
    }
    return null
  }
}

/** How many characters of the element's text stand before a point on the screen; null above and below it. */
export function caretOffsetAt(element: Element, x: number, y: number) {
  const { top, bottom } = element.getBoundingClientRect()
  if (y < top || y > bottom) return null
  const text = element.textContent ?? ''
  const boxOf = measure(element)
  const standsBefore = (index: number) => {
    const box = boxOf(index)
    if (!box || box.bottom <= y) return true
    return box.top <= y && text[index] !== '\n' && (box.left + box.right) / 2 <= x
  }
  let from = 0
  let to = text.length
  while (from < to) {
    const middle = (from + to) >> 1
    if (standsBefore(middle)) from = middle + 1
    else to = middle
  }
  return from
}

/** The feet of the first and the last character of a range, measured from the element's corner. */
export function edgesOf(element: Element, { start, end }: { start: number; end: number }) {
  const { left, top } = element.getBoundingClientRect()
  const boxOf = measure(element)
  const first = boxOf(start)
  const last = boxOf(end - 1)
  const foot = (box: NonNullable<typeof first>, x: number) => ({
    x: x - left,
    y: box.bottom - box.air - top,
    /** Up to the middle of the line. */
    toLine: (box.bottom - box.top) / 2 - box.air,
  })
  return first && last && { start: foot(first, first.left), end: foot(last, last.right) }
}

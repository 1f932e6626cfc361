import { useEventListener } from '@vueuse/core'
import { onScopeDispose, ref, shallowRef, type Ref } from 'vue'
import type { QcBlock, QcDocument } from '@/api/medicalQc'
import { caretOffsetAt } from './caret'
import { findSentenceRange, mergeRange, type TextRange } from './textRange'

const LONG_PRESS_MS = 300
const MOVE_TOLERANCE_PX = 10
const CLICK_FOLLOWS_MS = 400
const EDGE_SCROLL_ZONE_PX = 56
const EDGE_SCROLL_PX = 8
const EDGE_SCROLL_MS = 16

export interface Paragraph {
  document: QcDocument
  block: QcBlock
}

export interface TextSelection extends Paragraph, TextRange {
  quote: string
}

interface Drag extends Paragraph {
  element: HTMLElement
  /** Always stays inside the selection. */
  first: TextRange
  /** From the finger to the text that it moves; a handle hangs below its line. */
  lift: number
}

/**
 * Selects a sentence by a long press and widens it while the finger moves; at the edges of `body` the text
 * scrolls along. Presses inside an element marked `data-keeps-selection` leave the selection alone.
 */
export function useTextSelection(body: Readonly<Ref<HTMLElement | null>>) {
  const selection = shallowRef<TextSelection | null>(null)
  const dragging = ref(false)

  let pointer: number | null = null
  let pressedAt = { x: 0, y: 0 }
  let at = pressedAt
  let drag: Drag | null = null
  let pressTimer: ReturnType<typeof setTimeout> | undefined
  let clickTimer: ReturnType<typeof setTimeout> | undefined
  let edgeTimer: ReturnType<typeof setInterval> | undefined
  let direction = 0
  let clickBelongsToPress = false

  function select({ document, block }: Paragraph, { start, end }: TextRange) {
    const quote = block.text.slice(start, end).trim()
    selection.value = quote ? { document, block, start, end, quote } : null
  }

  function beginDrag(next: Drag) {
    drag = next
    dragging.value = true
  }

  function beginSelection(paragraph: Paragraph, element: HTMLElement) {
    const offset = caretOffsetAt(element, at.x, at.y)
    if (offset === null) return
    const { text } = paragraph.block
    const first = findSentenceRange(text, offset) ?? {
      start: offset,
      end: Math.min(offset + 1, text.length),
    }
    clickBelongsToPress = true
    beginDrag({ ...paragraph, element, first, lift: 0 })
    select(paragraph, first)
    navigator.vibrate?.(10)
  }

  function widen() {
    if (!drag || !body.value) return
    const { top, bottom } = body.value.getBoundingClientRect()
    // beyond the edge counts the text that is just in view
    const y = Math.min(Math.max(at.y + drag.lift, top + 1), bottom - 1)
    const offset = caretOffsetAt(drag.element, at.x, y)
    if (offset !== null) select(drag, mergeRange(drag.first, offset))
  }

  function scrollAtEdge() {
    const { top = 0, bottom = 0 } = body.value?.getBoundingClientRect() ?? {}
    const next = at.y < top + EDGE_SCROLL_ZONE_PX ? -1 : at.y > bottom - EDGE_SCROLL_ZONE_PX ? 1 : 0
    if (next === direction) return
    stopScrolling()
    direction = next
    if (!next) return
    edgeTimer = setInterval(() => {
      body.value?.scrollBy(0, next * EDGE_SCROLL_PX)
      widen()
    }, EDGE_SCROLL_MS)
  }

  function stopScrolling() {
    clearInterval(edgeTimer)
    direction = 0
  }

  function release() {
    clearTimeout(pressTimer)
    stopScrolling()
    pointer = drag = null
    dragging.value = false
    clearTimeout(clickTimer)
    if (clickBelongsToPress) clickTimer = setTimeout(() => (clickBelongsToPress = false), CLICK_FOLLOWS_MS)
  }

  function follow(event: PointerEvent) {
    release()
    pointer = event.pointerId
    pressedAt = at = { x: event.clientX, y: event.clientY }
  }

  /** A press on a paragraph's text. */
  function press(event: PointerEvent, paragraph: Paragraph) {
    if (!event.isPrimary || event.button !== 0) return
    const element = event.currentTarget as HTMLElement
    follow(event)
    if (event.pointerType === 'mouse') beginSelection(paragraph, element)
    else pressTimer = setTimeout(() => beginSelection(paragraph, element), LONG_PRESS_MS)
  }

  /** A press on a handle: the selection's other end stays where it is. */
  function pressHandle(event: PointerEvent, element: HTMLElement, side: 'start' | 'end', lift: number) {
    if (!selection.value || !event.isPrimary || event.button !== 0) return
    const { document, block, start, end } = selection.value
    follow(event)
    const first = side === 'start' ? { start: end - 1, end } : { start, end: start + 1 }
    beginDrag({ document, block, element, first, lift })
  }

  useEventListener(window, 'pointermove', (event) => {
    if (event.pointerId !== pointer) return
    at = { x: event.clientX, y: event.clientY }
    if (drag) {
      widen()
      scrollAtEdge()
    } else if (Math.max(Math.abs(at.x - pressedAt.x), Math.abs(at.y - pressedAt.y)) > MOVE_TOLERANCE_PX) {
      clearTimeout(pressTimer)
    }
  })
  useEventListener(window, ['pointerup', 'pointercancel'], (event) => {
    if (event.pointerId === pointer) release()
  })
  // stands from the start: WebKit ignores one that is added under the finger
  useEventListener(body, 'touchmove', (event) => drag && event.cancelable && event.preventDefault(), {
    passive: false,
  })
  useEventListener(
    document,
    'pointerdown',
    ({ target, isPrimary }) => {
      const keeps = target instanceof Element && target.closest('[data-keeps-selection]')
      if (isPrimary && !keeps) selection.value = null
    },
    { capture: true },
  )
  onScopeDispose(() => {
    release()
    clearTimeout(clickTimer)
  })

  return {
    selection,
    dragging,
    press,
    pressHandle,
    drop: () => (selection.value = null),
    /** Whether a click is a tap; the one that ends a long press is none. */
    isTap() {
      const tap = !clickBelongsToPress
      clickBelongsToPress = false
      return tap && !selection.value
    },
  }
}

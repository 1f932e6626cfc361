/*
 * Turns pointer and wheel events on a picture into a scale and a shift, handed back as a style.
 * The pointer handlers share the fingers now down, the last measurement and the distance
 * travelled: a move is compared with the last one, and lifting the final finger decides between
 * tap, double tap and neither. Scale and shift are written only in `transform`, which holds the
 * limits.
 */
import { computed, onScopeDispose, ref, type Ref } from 'vue'

const LARGEST = 4
const DOUBLE_TAP = 2.5
const DOUBLE_TAP_MS = 260

interface Point {
  x: number
  y: number
}

/** Pinch, double tap, wheel and drag on a picture; a single tap is handed on. */
export function useZoom(picture: Ref<HTMLElement | null>, onTap: () => void) {
  const scale = ref(1)
  const shift = ref<Point>({ x: 0, y: 0 })
  const moving = ref(false)
  const fingers = new Map<number, Point>()
  let last: { middle: Point; spread: number } | null = null
  let travelled = 0
  let tapTimer: ReturnType<typeof setTimeout> | undefined

  // Without a picture this is an empty rectangle; sizes then count as 0 and the shift ends at 0.
  const frame = () => picture.value?.parentElement?.getBoundingClientRect() ?? new DOMRect()

  /** The finger's place, seen from the middle of the frame. */
  function pointOf(event: MouseEvent): Point {
    const { left, top, width, height } = frame()
    return { x: event.clientX - left - width / 2, y: event.clientY - top - height / 2 }
  }

  // Only the two oldest fingers count. One finger alone has spread 0, which `onPointermove` takes
  // as no change of scale.
  function measure() {
    const [first, second] = [...fingers.values()]
    if (!first) return null
    if (!second) return { middle: first, spread: 0 }
    return {
      middle: { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 },
      spread: Math.hypot(first.x - second.x, first.y - second.y),
    }
  }

  /** Scales so that what lay under `from` comes to lie under `to`, and the picture still fills the frame. */
  function transform(wanted: number, from: Point, to = from) {
    const next = Math.min(LARGEST, Math.max(1, wanted))
    const growth = next / scale.value
    const { width, height } = frame()
    // A picture 300 wide at scale 2.5 in a frame 300 wide may shift (750 - 300) / 2 = 225 either
    // way; one smaller than its frame stays centred.
    const within = (place: number, size = 0, room = 0) => {
      const overhang = Math.max(0, (size * next - room) / 2)
      return Math.min(overhang, Math.max(-overhang, place))
    }
    // Going from scale 1 to 2.5 at x = 40 with no shift gives 40 - 40 * 2.5 = -60.
    shift.value = {
      x: within(to.x - (from.x - shift.value.x) * growth, picture.value?.offsetWidth, width),
      y: within(to.y - (from.y - shift.value.y) * growth, picture.value?.offsetHeight, height),
    }
    scale.value = next
  }

  function onPointerdown(event: PointerEvent) {
    if (!fingers.size) travelled = 0
    fingers.set(event.pointerId, pointOf(event))
    // Measured anew when a finger comes or goes, or the next move would take the jump of the
    // middle for a drag.
    last = measure()
  }

  function onPointermove(event: PointerEvent) {
    if (!fingers.has(event.pointerId) || !last) return
    fingers.set(event.pointerId, pointOf(event))
    const now = measure()!
    travelled += Math.hypot(now.middle.x - last.middle.x, now.middle.y - last.middle.y)
    // Keeps a pinch from ending as a tap, however short its way.
    if (fingers.size > 1) travelled = Infinity
    if (fingers.size > 1 || scale.value > 1) {
      moving.value = true
      transform(scale.value * (last.spread ? now.spread / last.spread : 1), last.middle, now.middle)
    }
    last = now
  }

  function onPointerup(event: PointerEvent) {
    if (!fingers.delete(event.pointerId)) return
    last = measure()
    if (fingers.size) return
    moving.value = false
    if (event.type !== 'pointerup' || travelled > 8) return
    // The first tap waits; a second one in time cancels it, so a double tap never reaches `onTap`.
    if (tapTimer) {
      clearTimeout(tapTimer)
      tapTimer = undefined
      transform(scale.value > 1 ? 1 : DOUBLE_TAP, pointOf(event))
    } else
      tapTimer = setTimeout(() => {
        tapTimer = undefined
        onTap()
      }, DOUBLE_TAP_MS)
  }

  // The exponential lets equal turns cancel out: a deltaY of -300 multiplies by e, 300 divides by
  // it.
  const onWheel = (event: WheelEvent) =>
    transform(scale.value * Math.exp(-event.deltaY / 300), pointOf(event))

  onScopeDispose(() => clearTimeout(tapTimer))

  return {
    zoomed: computed(() => scale.value > 1),
    style: computed(() => ({
      transform: `translate(${shift.value.x}px, ${shift.value.y}px) scale(${scale.value})`,
      transition: moving.value ? 'none' : 'transform 0.2s var(--ease-out)',
    })),
    reset: () => transform(1, { x: 0, y: 0 }),
    listeners: {
      pointerdown: onPointerdown,
      pointermove: onPointermove,
      pointerup: onPointerup,
      pointercancel: onPointerup,
      wheel: onWheel,
    },
  }
}

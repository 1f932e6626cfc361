const TAP_MOVE_PX = 10
const TAP_MAX_MS = 700

/** Listeners for a whole card that opens something: a drag or a long press across it opens nothing. */
export function useTap(action: () => unknown) {
  let press: PointerEvent | undefined
  return {
    pointerdown: (event: PointerEvent) => void (press = event),
    click(event: MouseEvent) {
      const from = press
      press = undefined
      if (!from || event.timeStamp - from.timeStamp > TAP_MAX_MS) return
      const moved = Math.max(Math.abs(event.clientX - from.clientX), Math.abs(event.clientY - from.clientY))
      if (moved <= TAP_MOVE_PX) action()
    },
  }
}

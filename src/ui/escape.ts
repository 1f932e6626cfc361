type EscHandler = () => void

const stack: EscHandler[] = []
let listening = false

function onKeydown(event: KeyboardEvent) {
  // an input method takes Escape for itself, and a held key means one layer
  if (event.key === 'Escape' && !event.isComposing && !event.repeat) stack.at(-1)?.()
}

/** Escape calls only the handler that was pushed last; it stays until it is popped. */
export function pushEscHandler(handler: EscHandler) {
  if (typeof handler !== 'function' || stack.includes(handler)) return
  if (!listening) window.addEventListener('keydown', onKeydown)
  listening = true
  stack.push(handler)
}

export function popEscHandler(handler: EscHandler) {
  const index = stack.lastIndexOf(handler)
  if (index >= 0) stack.splice(index, 1)
}

/** Enter that means "go": not the Enter that ends a Chinese input method's composition. */
export const isPlainEnter = (event: KeyboardEvent) =>
  event.key === 'Enter' && !event.isComposing && event.keyCode !== 229

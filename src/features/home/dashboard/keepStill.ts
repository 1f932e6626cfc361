import { nextTick } from 'vue'

/** Something is about to push in above this element: whoever is reading it finds it where it was. */
export async function keepStill(element: HTMLElement | null) {
  const top = () => element?.getBoundingClientRect().top ?? Infinity
  const before = top()
  if (before > innerHeight / 2) return
  await nextTick()
  window.scrollBy({ top: top() - before, behavior: 'instant' })
}

/*
 * Drives one keyboard tracker through a series of viewport sizes, where each row builds on the
 * baseline and the published values that earlier rows left.
 */
import { expect, it, vi } from 'vitest'
import { trackKeyboard } from './pageBehaviour'

it('follows the keyboard, and lifts bars only over what it covers', () => {
  const root = document.documentElement
  const page = vi.spyOn(root, 'clientHeight', 'get')
  const viewport = { width: 390, height: 800 }
  page.mockReturnValue(800)
  const onResize = trackKeyboard(viewport)
  const value = (name: string) => root.style.getPropertyValue(`--keyboard-${name}`)

  // The baseline is 800: 699 is 101 less and counts as a keyboard, 730 is 70 less and changes
  // nothing, 760 is 40 less and clears it.
  for (const [width, height, pageHeight, keyboard, lift] of [
    [390, 699, 800, '101px', '101px'],
    [390, 730, 800, '101px', '101px'],
    [390, 760, 800, '0px', '0px'],
    // the browser shrinks the page itself
    [390, 500, 500, '300px', '0px'],
    [390, 800, 800, '0px', '0px'],
    // the phone is turned, and then a keyboard comes
    [800, 390, 390, '0px', '0px'],
    [800, 190, 390, '200px', '200px'],
  ] as const) {
    Object.assign(viewport, { width, height })
    page.mockReturnValue(pageHeight)
    onResize()
    expect([height, value('height'), value('lift')]).toEqual([height, keyboard, lift])
  }
})

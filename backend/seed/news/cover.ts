// oxlint-disable-next-line house/backend -- drawings only, no code
import { ICONS, type IconName } from '../../../src/ui/icons'

/**
 * Each tint lists its colours in a fixed order, which drawCover takes apart by position: the start
 * of the background gradient, its end, and the faint fill of the icon.
 */
const TINTS = {
  jade: ['#0f5550', '#449c91', '#d5ebe7'],
  sky: ['#0c4a6e', '#3b93c4', '#d9eefb'],
  amber: ['#8a4708', '#dd9a3c', '#fdeed0'],
  rose: ['#881337', '#d9607c', '#fde1e6'],
  violet: ['#45307f', '#8f78cf', '#e9e3fa'],
}

export type Cover = [IconName, keyof typeof TINTS]

/** A title picture; what matters stands in the middle square, because cards cut the sides off. */
export function drawCover([icon, tint]: Cover) {
  const [deep, bright, pale] = TINTS[tint]
  // The same paths are drawn twice, first filled with the pale colour and then as a white outline.
  // The transform puts the icon's point (12, 12) at (320, 196), the centre of the light circle; at
  // scale 6.6 a 24-unit icon is about 158 wide, well inside the middle square.
  const strokes = ICONS[icon].map((stroke) => `<path d="${stroke}"/>`).join('')
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 640 400">
<defs><linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${deep}"/><stop offset="1" stop-color="${bright}"/></linearGradient></defs>
<path fill="url(#g)" d="M0 0H640V400H0Z"/>
<g fill="#fff"><circle cx="470" cy="70" r="150" opacity=".07"/><circle cx="150" cy="370" r="130" opacity=".06"/><path d="M0 330C120 270 210 290 330 330S560 380 640 310V400H0Z" opacity=".1"/></g>
<circle cx="320" cy="196" r="118" fill="#fff" opacity=".14"/>
<g transform="translate(320 196) scale(6.6) translate(-12 -12)" stroke-linecap="round" stroke-linejoin="round">
<g fill="${pale}" opacity=".28">${strokes}</g><g fill="none" stroke="#fff" stroke-width="1.25">${strokes}</g></g>
</svg>`
}

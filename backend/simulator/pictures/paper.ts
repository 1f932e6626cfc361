/**
 * Gives the pictures their common size and the small builders they are put together from. The
 * builders return pieces of SVG text that can simply be joined, and film wraps the joined pieces
 * into a full document. Pieces that use the soft, hazy or fuzzy filter depend on film, because it
 * defines them.
 */
export const SIZE = 640

/** The dark sheet that every film is drawn on, with its grain. */
export function film(content: string, grain = 0.16) {
  // The grain comes after the content so that it covers the whole film. Its fixed seeds keep the
  // noise the same from one drawing to the next.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${SIZE} ${SIZE}" width="${SIZE}" height="${SIZE}">
<defs>
<filter id="soft" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="5"/></filter>
<filter id="hazy" x="-30%" y="-30%" width="160%" height="160%"><feGaussianBlur stdDeviation="16"/></filter>
<filter id="fuzzy" x="-30%" y="-30%" width="160%" height="160%"><feTurbulence type="fractalNoise" baseFrequency=".03" numOctaves="3" seed="4"/><feDisplacementMap in="SourceGraphic" scale="46"/><feGaussianBlur stdDeviation="8"/></filter>
<filter id="grain"><feTurbulence type="fractalNoise" baseFrequency=".8" numOctaves="2" seed="7"/><feColorMatrix values="0 0 0 0 .6  0 0 0 0 .6  0 0 0 0 .6  .9 0 0 0 -.25"/></filter>
<radialGradient id="edge"><stop offset=".6" stop-opacity="0"/><stop offset="1" stop-opacity=".75"/></radialGradient>
</defs>
<rect width="${SIZE}" height="${SIZE}" fill="#050608"/>
${content}
<rect width="${SIZE}" height="${SIZE}" filter="url(#grain)" opacity="${grain}"/>
</svg>`
}

/**
 * Blue is 3 higher for a cool tint, capped at 255: 190 gives rgb(190,190,193).
 */
export const grey = (level: number) => `rgb(${level},${level},${Math.min(255, level + 3)})`
export const ellipse = (x: number, y: number, rx: number, ry: number, fill: string, rest = '') =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}" ${rest}/>`
export const path = (d: string, fill: string, rest = '') => `<path d="${d}" fill="${fill}" ${rest}/>`
/**
 * Without the explicit "none" SVG would fill the open curve with black.
 */
export const line = (d: string, stroke: string, width: number, rest = '') =>
  `<path d="${d}" fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${rest}/>`
/**
 * Flips x first and then moves it back onto the sheet, so 126 becomes 514. Lettering inside would
 * come out reversed.
 */
export const mirrored = (content: string) => `<g transform="translate(${SIZE} 0) scale(-1 1)">${content}</g>`
export const label = (x: number, y: number, text: string) =>
  `<text x="${x}" y="${y}" fill="#cfd6dd" font-family="monospace" font-size="20">${text}</text>`

/** Steps from 0 to count - 1. */
export const times = <T>(count: number, make: (step: number) => T) =>
  Array.from({ length: count }, (_, step) => make(step))

/*
 * Paints the view through an endoscope as a complete SVG with its own colours, filters and rounded
 * window, without using film. The folds appear in every kind, and a crater or stripes are laid
 * over them when asked for. The fragments name the filter "w", which is defined only in the final
 * text, so they cannot be used outside it.
 */
import { line, SIZE, times } from './paper'

/** What an endoscope sees: a lit, moist tube with folds. */
export function scope(kind: 'plain' | 'crater' | 'stripes' = 'plain') {
  const rings = times(7, (step) => {
    // Radii grow from 60 to 264 while the centre drifts left and down. The outer rings are thicker
    // but fainter, which gives the tube its depth.
    const r = 60 + step * 34
    return `<ellipse cx="${326 - step * 2}" cy="${300 + step * 4}" rx="${r * 1.06}" ry="${r}" fill="none" stroke="#8e2f28" stroke-opacity="${0.5 - step * 0.05}" stroke-width="${9 + step * 2}"/>`
  }).join('')
  const crater = `<ellipse cx="420" cy="390" rx="92" ry="66" fill="#b8322a" filter="url(#w)" opacity=".8"/><ellipse cx="420" cy="390" rx="54" ry="36" fill="#f0e6cf" filter="url(#w)"/><ellipse cx="434" cy="396" rx="9" ry="7" fill="#3a0d0b"/>`
  const stripes = times(4, (step) => {
    // In radians: 0.7, 2.2, 3.7 and 5.2. The step is a little under a quarter turn, so the four
    // stripes sit slightly unevenly.
    const turn = 0.7 + step * 1.5
    const [x, y] = [Math.cos(turn), Math.sin(turn)]
    // The pale streak is shorter and thinner than the red one and drawn over it, so a red border
    // remains all round.
    return (
      line(
        `M${320 + x * 96} ${310 + y * 92} L${320 + x * 196} ${310 + y * 188}`,
        '#b01f1a',
        17,
        'filter="url(#w)"',
      ) +
      line(
        `M${320 + x * 112} ${310 + y * 106} L${320 + x * 180} ${310 + y * 172}`,
        '#f2dfc6',
        5,
        'filter="url(#w)"',
      )
    )
  }).join('')
  // The highlights come last because moist shine has to lie over the folds and the finding alike.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${SIZE} ${SIZE}" width="${SIZE}" height="${SIZE}">
<defs><radialGradient id="m" cx=".5" cy=".47"><stop offset="0" stop-color="#1c0503"/><stop offset=".2" stop-color="#7d2a22"/><stop offset=".55" stop-color="#d8786a"/><stop offset="1" stop-color="#e9a092"/></radialGradient>
<filter id="w" x="-40%" y="-40%" width="180%" height="180%"><feTurbulence type="fractalNoise" baseFrequency=".04" numOctaves="2" seed="3"/><feDisplacementMap in="SourceGraphic" scale="20"/><feGaussianBlur stdDeviation="2"/></filter>
<filter id="v"><feTurbulence type="turbulence" baseFrequency=".018" numOctaves="4" seed="9"/><feColorMatrix values="0 0 0 0 .6  0 0 0 0 .12  0 0 0 0 .1  .8 0 0 0 -.18"/></filter>
<clipPath id="c"><rect x="36" y="36" width="568" height="568" rx="150"/></clipPath></defs>
<rect width="${SIZE}" height="${SIZE}" fill="#0a0a0b"/>
<g clip-path="url(#c)"><rect width="${SIZE}" height="${SIZE}" fill="url(#m)"/><rect width="${SIZE}" height="${SIZE}" filter="url(#v)" opacity=".4"/><g filter="url(#w)">${rings}</g>
${kind === 'crater' ? crater : kind === 'stripes' ? stripes : ''}
<g fill="#fff" opacity=".75" filter="url(#w)"><ellipse cx="214" cy="206" rx="17" ry="7"/><ellipse cx="446" cy="190" rx="11" ry="5"/><ellipse cx="262" cy="470" rx="13" ry="5"/></g></g></svg>`
}

/*
 * Draws ultrasound pictures as SVG text. Each exported function chooses shapes for its case and
 * passes them to fan, which lays them over a speckled background, cuts everything to the shape of
 * the beam and sends the result to film. Later shapes cover earlier ones, so a cavity is a dark
 * shape painted over a larger lighter one.
 */
import { ellipse, film, grey, label, line, path, times } from './paper'

/** The fan that an ultrasound probe sees, with its speckle. */
function fan(content: string) {
  // The content goes inside the clipped group, after the speckle, while the depth ticks and the
  // label stay outside it so that they aren't cut off. The fixed seed gives the same grain every
  // time. The last matrix row makes opacity 1.7 times the red noise minus 0.62, so noise below
  // about 0.36 leaves no speck.
  return film(
    `<clipPath id="fan"><path d="M250 60 L390 60 C470 250 560 400 600 470 C480 600 160 600 40 470 C80 400 170 250 250 60Z"/></clipPath>
<filter id="speckle" x="0" y="0" width="100%" height="100%"><feTurbulence type="fractalNoise" baseFrequency=".14 .3" numOctaves="3" seed="11"/><feColorMatrix values="0 0 0 0 .62  0 0 0 0 .64  0 0 0 0 .66  1.7 0 0 0 -.62"/></filter>
<g clip-path="url(#fan)"><rect width="640" height="640" fill="${grey(26)}"/><rect width="640" height="640" filter="url(#speckle)"/>${content}</g>
${times(6, (step) => line(`M614 ${80 + step * 84} h14`, grey(200), 3)).join('')}${label(24, 40, 'B 3.5MHz')}`,
    0.05,
  )
}

/**
 * Widens downwards and leans to the right. With x 410 and width 20 it runs from 390 to 430 at the
 * top and from 386 to 452 at y 620. That is below the lowest edge of the fan, so the clip trims
 * its end.
 */
const shadow = (x: number, y: number, width: number) =>
  path(
    `M${x - width} ${y} L${x + width} ${y} L${x + width * 2.1} 620 L${x - width * 1.2} 620Z`,
    '#050608',
    'filter="url(#soft)" opacity=".9"',
  )

export function ultrasound(kind: 'plain' | 'tube' | 'stone' | 'ring' = 'plain') {
  const walls = { fill: 'none', bright: grey(220) }
  switch (kind) {
    // The shadow is painted before the stone, or it would darken the stone's lower part.
    case 'stone':
      return fan(
        ellipse(320, 280, 158, 84, grey(210), 'filter="url(#soft)" opacity=".8"') +
          ellipse(320, 280, 138, 66, '#060709') +
          shadow(410, 300, 20) +
          path('M384 304 C392 282 428 282 436 304 C420 314 400 314 384 304Z', '#fff', 'filter="url(#soft)"'),
      )
    // Two strokes follow one curve, 70 and then 48 wide, which leaves a wall of 11 on each side. A
    // thin one then runs along the middle.
    case 'tube':
      return fan(
        ellipse(320, 330, 176, 92, grey(200), 'filter="url(#fuzzy)" opacity=".55"') +
          line('M196 300 C270 288 380 300 438 350', grey(170), 70, 'filter="url(#soft)" opacity=".85"') +
          line('M196 300 C270 288 380 300 438 350', '#0a0b0d', 48) +
          line('M200 300 C270 290 378 302 432 348', grey(170), 12, 'opacity=".75"') +
          path('M440 380 C470 390 480 420 460 440 C440 430 430 400 440 380Z', '#07080a'),
      )
    case 'ring':
      return fan(
        ellipse(250, 300, 108, 74, grey(150), 'filter="url(#soft)" opacity=".75"') +
          line('M176 300 C220 288 280 288 326 302', walls.bright, 9, 'opacity=".8"') +
          ellipse(452, 330, 66, 54, grey(168), 'filter="url(#fuzzy)" opacity=".9"') +
          `<circle cx="452" cy="328" r="25" fill="#07080a" stroke="${grey(240)}" stroke-width="9"/>` +
          path(
            'M180 430 C280 400 420 420 520 440 C480 500 240 510 180 430Z',
            '#060709',
            'filter="url(#soft)"',
          ),
      )
    default:
      return fan(
        path(
          'M90 420 C150 260 300 190 430 230 C520 300 500 420 400 470 C280 500 160 490 90 420Z',
          grey(120),
          'filter="url(#soft)" opacity=".45"',
        ) +
          ellipse(300, 300, 92, 34, '#07080a', 'filter="url(#soft)"') +
          line('M360 380 C420 370 470 390 500 420', '#0a0b0d', 15, 'filter="url(#soft)"'),
      )
  }
}

/** Four chambers of the heart; a weak one is wide and round. */
export function heartUltrasound(weak = false) {
  // Centre and radii of the one chamber that changes. Weak gives 92 by 122 against 66 by 116, a
  // ratio of 0.75 instead of 0.57, hence rounder. The other three chambers stay as they are.
  const left = weak ? [404, 250, 92, 122] : [396, 254, 66, 116]
  return fan(
    ellipse(330, 320, 214, 224, grey(176), 'filter="url(#soft)" opacity=".6"') +
      ellipse(left[0] ?? 0, left[1] ?? 0, left[2] ?? 0, left[3] ?? 0, '#060709') +
      ellipse(262, 268, 50, 96, '#060709') +
      ellipse(392, 446, 62, 54, '#060709') +
      ellipse(262, 442, 54, 50, '#060709') +
      line('M346 372 L384 386 L440 376 M226 372 L262 384 L312 374', grey(240), 6),
  )
}

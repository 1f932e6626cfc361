/*
 * Draws cross-sections of the body as SVG text. Each exported function glues shapes together with
 * + and hands the string to film. SVG paints in document order, so the order of the terms is the
 * layering: background first, then organs, then whatever the chosen kind adds, with the label
 * last. The chest and the belly share the skin and spine constants, while the head is built
 * separately around the same axis at x = 320. The coordinates are fixed numbers on a sheet 640
 * wide, so moving one shape means checking those around it.
 */
import { ellipse, film, grey, label, line, path, times } from './paper'

/**
 * Callers pass radii larger than those of the next ellipse, and the difference is the visible rim.
 * For the chest that is 290 against 256, which leaves 34 at each side.
 */
const skin = (x: number, y: number) => ellipse(320, 330, x, y, grey(74), 'filter="url(#soft)"')
/**
 * Built once when the module loads and reused as text. It has to come after the organs in both
 * slices, or they would cover it.
 */
const spine =
  ellipse(320, 484, 44, 36, grey(214), 'filter="url(#soft)"') +
  ellipse(320, 522, 15, 13, grey(64)) +
  path(
    'M306 536 L334 536 L326 586 L314 586Z M276 520 L232 548 L240 560 L290 538Z M364 520 L408 548 L400 560 L350 538Z',
    grey(206),
    'filter="url(#soft)"',
  )

/** A slice through the chest. */
export function chestSlice(kind: 'plain' | 'patch' | 'cave' = 'plain') {
  // The two outlines are drawn separately and aren't mirror images: this one spans roughly x 96 to
  // 286, the other 354 to 544. The R label stands on this side, so what patch and cave add lies in
  // the lung marked R.
  const lung =
    'M286 190 C200 170 112 230 96 330 C88 420 130 500 214 512 C268 506 282 440 276 400 C262 340 272 260 286 190Z'
  const other =
    'M354 190 C440 170 528 230 544 330 C552 420 510 500 426 512 C372 506 352 452 372 400 C420 340 376 250 354 190Z'
  // The branches fan out from one root at (262, 350). At step 0, turn is 0.5 and the tip lands
  // near (143, 241); larger steps swing the tip downwards and across.
  const branches = times(9, (step) => {
    const turn = 0.5 + step * 0.34
    const x = 240 - Math.cos(turn) * 110
    const y = 350 + Math.sin(turn - 1.5) * 130
    // The control point is the midpoint between root and tip, lifted by 12, which gives each
    // branch a slight bend.
    return line(`M262 350 Q${(262 + x) / 2} ${(350 + y) / 2 - 12} ${x} ${y}`, grey(150), 3, 'opacity=".55"')
  }).join('')
  // The same branches serve the other lung: the group maps x to 640 - x, so the root at 262
  // reappears at 378. Both sets come before the heart shape and the spine, which hide the inner
  // ends.
  return film(
    skin(290, 226) +
      ellipse(320, 330, 256, 196, grey(116), 'filter="url(#soft)"') +
      path(lung, grey(14)) +
      path(other, grey(14)) +
      branches +
      `<g transform="translate(640 0) scale(-1 1)">${branches}</g>` +
      path(
        'M290 220 C330 196 400 220 424 290 C430 360 380 404 330 398 C284 380 274 280 290 220Z',
        grey(164),
        'filter="url(#soft)"',
      ) +
      ellipse(352, 440, 22, 22, grey(172)) +
      spine +
      times(
        6,
        (step) =>
          ellipse(70 + step * 6, 250 + step * 40, 9, 20, grey(212), 'opacity=".7"') +
          ellipse(570 - step * 6, 250 + step * 40, 9, 20, grey(212), 'opacity=".7"'),
      ).join('') +
      (kind === 'patch'
        ? ellipse(190, 426, 66, 54, grey(176), 'filter="url(#fuzzy)" opacity=".95"') +
          line('M236 400 L176 430 M214 412 L190 458', grey(14), 5, 'opacity=".8"')
        : '') +
      (kind === 'cave'
        ? ellipse(176, 286, 46, 40, grey(168), 'filter="url(#fuzzy)" opacity=".9"') +
          ellipse(172, 284, 22, 19, grey(10)) +
          times(8, (step) =>
            ellipse(
              146 + ((step * 37) % 90),
              326 + ((step * 53) % 64),
              4 + (step % 3),
              4 + (step % 2),
              grey(170),
              'opacity=".8"',
            ),
          ).join('')
        : '') +
      label(36, 52, 'R'),
  )
}

/**
 * Centre, radii and a rotation in degrees about that centre.
 */
type Loop = readonly [x: number, y: number, rx: number, ry: number, turn: number]
/**
 * The position in the list matters as well as the numbers: every third loop, starting with the
 * first, gets a small gas bubble.
 */
const CALM_LOOPS: readonly Loop[] = [
  [150, 300, 30, 44, 12],
  [222, 222, 44, 24, -18],
  [306, 196, 40, 22, 6],
  [396, 208, 46, 25, 14],
  [478, 256, 28, 42, -24],
  [500, 346, 26, 46, 8],
  [250, 286, 34, 24, 28],
  [334, 268, 42, 24, -12],
  [416, 294, 32, 26, 30],
  [282, 350, 40, 22, -8],
  [378, 358, 38, 23, 10],
  [456, 410, 32, 24, -30],
]
/**
 * Fewer loops than in the calm list but larger ones. Their index sets the height of the gas level
 * and the id of the clip path.
 */
const WIDE_LOOPS: readonly Loop[] = [
  [158, 300, 44, 66, 14],
  [236, 212, 64, 40, -20],
  [352, 196, 62, 38, 5],
  [462, 238, 56, 42, 28],
  [512, 340, 36, 60, -6],
  [268, 300, 56, 40, 18],
  [384, 292, 58, 42, -14],
  [230, 388, 46, 34, -16],
  [420, 380, 52, 36, 20],
]

/** A slice through the belly. */
export function bellySlice(kind: 'plain' | 'tube' | 'sac' | 'loops' | 'blur' = 'plain') {
  // These two kinds show bowel in place of the upper organs. Both strings are built in any case,
  // and only one is used.
  const low = kind === 'tube' || kind === 'loops'
  const upper =
    path(
      'M110 250 C150 160 300 150 350 220 C330 300 270 330 240 420 C180 460 110 420 100 340Z',
      grey(150),
      'filter="url(#soft)"',
    ) +
    ellipse(460, 270, 62, 44, grey(96), 'filter="url(#soft)"') +
    ellipse(530, 340, 30, 66, grey(158), 'filter="url(#soft)"') +
    path(
      'M270 340 C330 310 420 320 470 350 C440 370 350 366 280 368Z',
      grey(kind === 'blur' ? 172 : 140),
      'filter="url(#soft)"',
    ) +
    ellipse(214, 452, 40, 46, grey(172), 'filter="url(#soft)"') +
    ellipse(430, 452, 40, 46, grey(172), 'filter="url(#soft)"')
  // Only loops takes the wide table; tube draws the calm one.
  const bowel = (kind === 'loops' ? WIDE_LOOPS : CALM_LOOPS)
    .map(([x, y, rx, ry, turn], index) => {
      const wide = kind === 'loops'
      // The wall is 7 thick, so a radius in the tables must stay above 7. The smallest now is 22,
      // which leaves 15.
      const inner = [rx - 7, ry - 7] as const
      // The level sits 5, 19 or 33 percent of ry above the centre, by index modulo 3, so that
      // neighbours differ. For the second wide loop that is 212 - 40 * 0.19 = 204.4. The gas
      // rectangle reaches 70 from the centre, more than the largest inner radius of 59, so its
      // outer edges never show.
      const level = y - ry * (0.05 + (index % 3) * 0.14)
      // Gas rises in a person lying down, so every level is flat, however the loop lies.
      const gas = `<clipPath id="b${index}">${ellipse(x, y, ...inner, '#fff', `transform="rotate(${turn} ${x} ${y})"`)}</clipPath><rect x="${x - 70}" y="${y - 70}" width="140" height="${level - y + 70}" fill="${grey(14)}" clip-path="url(#b${index})"/>`
      // Applied to the wall and the lumen, and written out again inside the clip path. The gas
      // rectangle itself isn't turned.
      const tilt = `transform="rotate(${turn} ${x} ${y})"`
      return (
        ellipse(x, y, rx, ry, grey(wide ? 142 : 126), `filter="url(#soft)" ${tilt}`) +
        ellipse(x, y, ...inner, grey(wide ? 100 : 92), `${tilt}${wide ? '' : ' filter="url(#soft)"'}`) +
        (wide ? gas : index % 3 ? '' : ellipse(x, y - 4, rx / 3, ry / 4, grey(18), 'filter="url(#soft)"'))
      )
    })
    .join('')
  // The additions for tube, sac and blur come after the organs and the spine, because they have to
  // lie on top. In tube, a stroke 27 wide is followed by one 11 wide on nearly the same curve,
  // which leaves a wall of about 8 on either side.
  return film(
    skin(296, 238) +
      ellipse(320, 330, 262, 206, grey(104), 'filter="url(#soft)"') +
      ellipse(320, 320, 236, 178, grey(48), 'filter="url(#soft)"') +
      (low ? bowel : upper) +
      ellipse(346, 424, 17, 17, grey(196)) +
      ellipse(300, 424, 20, 15, grey(170)) +
      spine +
      (kind === 'tube'
        ? ellipse(176, 388, 60, 42, grey(104), 'filter="url(#fuzzy)" opacity=".7"') +
          line('M206 356 C180 372 150 384 150 410', grey(206), 27) +
          line('M204 360 C182 374 158 386 156 408', grey(84), 11) +
          ellipse(176, 379, 7, 6, grey(250))
        : '') +
      (kind === 'sac'
        ? ellipse(236, 322, 58, 44, grey(176), 'filter="url(#soft)"') +
          ellipse(236, 322, 44, 31, grey(66)) +
          `<circle cx="266" cy="334" r="11" fill="${grey(90)}" stroke="${grey(250)}" stroke-width="5"/>`
        : '') +
      (kind === 'blur' ? ellipse(386, 366, 116, 46, grey(112), 'filter="url(#fuzzy)" opacity=".75"') : '') +
      label(36, 52, 'R'),
  )
}

/** A slice through the head: X-ray or magnetic. */
export function headSlice(kind: 'plain' | 'pale' | 'crescent' = 'plain', magnetic = false, bright = false) {
  // Short strokes pointing inwards all round, from radii 190 by 232 to 158 by 196. They stay
  // inside the brain ellipse of 204 by 248.
  const folds = times(26, (step) => {
    // Dividing by the number of strokes spaces them evenly over a full turn without one falling on
    // another. The 26 here must match the count given to times.
    const turn = (step / 26) * Math.PI * 2
    const [x, y] = [Math.cos(turn), Math.sin(turn)]
    return line(
      `M${320 + x * 190} ${320 + y * 232} L${320 + x * 158} ${320 + y * 196}`,
      grey(magnetic ? 40 : 76),
      7,
      'opacity=".55"',
    )
  }).join('')
  // The crescent lies on the left of the picture, so the paired hollows in the middle are pushed
  // 22 to the right, away from it.
  const shift = kind === 'crescent' ? 22 : 0
  // Three nested ellipses leave rings 12 and 20 wide at the sides. The ring between them is where
  // the two methods differ most: 250 by X-ray, 14 by magnetic. The bright spot depends on its own
  // flag, so it can be combined with any kind.
  return film(
    ellipse(320, 320, 236, 282, grey(magnetic ? 150 : 66)) +
      ellipse(320, 320, 224, 270, grey(magnetic ? 14 : 250)) +
      ellipse(320, 320, 204, 248, grey(magnetic ? 92 : 112), 'filter="url(#soft)"') +
      folds +
      line('M320 82 L320 556', grey(magnetic ? 44 : 134), 3, 'opacity=".7"') +
      path(
        `M${306 + shift} 226 C${272 + shift} 214 ${256 + shift} 262 ${286 + shift} 316 C${300 + shift} 300 ${310 + shift} 270 ${306 + shift} 226Z M${334 + shift} 226 C${368 + shift} 214 ${384 + shift} 262 ${354 + shift} 316 C${340 + shift} 300 ${330 + shift} 270 ${334 + shift} 226Z`,
        grey(magnetic ? 30 : 42),
        'filter="url(#soft)"',
      ) +
      path(
        'M286 372 C262 410 256 440 262 470 M354 372 C378 410 384 440 378 470',
        'none',
        `stroke="${grey(50)}" stroke-width="12" filter="url(#soft)"`,
      ) +
      (kind === 'pale' ? ellipse(446, 312, 58, 78, grey(88), 'filter="url(#fuzzy)" opacity=".75"') : '') +
      (bright ? ellipse(446, 318, 56, 66, grey(248), 'filter="url(#fuzzy)"') : '') +
      (kind === 'crescent'
        ? path(
            'M170 160 C104 240 100 400 176 488 C162 400 160 250 170 160Z',
            grey(92),
            'filter="url(#soft)"',
          ) +
          path(
            'M150 360 C156 420 166 456 176 486 C140 450 128 410 128 366Z',
            grey(176),
            'filter="url(#soft)" opacity=".8"',
          )
        : '') +
      label(36, 52, 'R'),
    magnetic ? 0.1 : 0.16,
  )
}

/*
 * Draws chest, belly, forearm, spine and knee films from fixed coordinates on a square of 640
 * units. Each function builds SVG fragments and hands them to film, which makes them a document
 * and defines the soft, hazy and fuzzy filters they refer to. Later shapes cover earlier ones, so
 * the order of joining is the order of depth. Repeated parts are placed by step arithmetic without
 * chance, and the same flags give the same film.
 */
import { ellipse, film, grey, label, line, mirrored, path, times } from './paper'

/**
 * The flags are independent and may be combined. With both long and bigHeart the lungs are
 * lengthened, but the heart takes the wide form.
 */
interface Chest {
  /** Hazy whitening of the right lower field. */
  patch?: boolean
  bigHeart?: boolean
  /** Left lung fallen together. */
  air?: boolean
  /** Over-inflated lungs with a narrow heart. */
  long?: boolean
}

/** A chest film from the front; the patient's right is on the left. */
export function chestFilm({ patch, bigHeart, air, long }: Chest = {}) {
  // The height of the lung base; a larger number lies lower. The lung outline and the diaphragm
  // both use it, so they move together when the lungs are long.
  const floor = long ? 520 : 478
  // Only the lung on the left of the picture, from its top beside the spine down the outer side
  // and back. The other one is its mirror image.
  const lung = `M292 118 C232 96 176 150 150 236 C128 312 118 400 126 ${floor} C180 ${floor - 34} 240 ${floor - 40} 284 ${floor - 8} C296 400 300 220 292 118Z`
  // Each rib is two strokes. The second, thinner and fainter, begins where the first ends, at
  // (112, 226) for the first rib.
  const ribs = times(
    8,
    (step) =>
      line(
        `M304 ${118 + step * 44} C220 ${96 + step * 46} 132 ${150 + step * 46} 112 ${226 + step * 44}`,
        grey(190),
        11,
        'opacity=".2"',
      ) +
      line(
        `M112 ${226 + step * 44} C160 ${262 + step * 42} 216 ${262 + step * 40} 262 ${240 + step * 40}`,
        grey(190),
        7,
        'opacity=".1"',
      ),
  ).join('')
  // The vessels start close together, 6 units apart, and end 36 apart, which spreads them out like
  // a fan towards the outer side.
  const vessels = times(7, (step) =>
    line(
      `M276 ${300 + step * 6} C240 ${270 + step * 26} 208 ${240 + step * 34} ${176 - step * 3} ${230 + step * 36}`,
      grey(170),
      3,
      'opacity=".22"',
    ),
  ).join('')
  // Whatever is put in here appears on both sides. A finding on one side has to be drawn
  // separately, after the mirrored copy. The dark lung comes first so that vessels and ribs show
  // on it.
  const half = path(lung, grey(22), 'filter="url(#soft)"') + vessels + ribs
  const width = bigHeart ? 1.5 : long ? 0.8 : 1
  // The width scales only the distances from the middle. The lower right corner lies at 330 + 110
  // = 440 for a plain heart, at 495 for a big one and at 418 for a narrow one, so the growth goes
  // mainly to the right of the picture.
  const heart = `M300 250 C${300 - 34 * width} 320 ${300 - 36 * width} 420 ${300 - 20 * width} 484 L${330 + 110 * width} 486 C${340 + 124 * width} 430 ${330 + 70 * width} 340 350 250Z`
  // The trapped air comes after the lungs to black out their vessels and ribs, and before the
  // heart, which must stay visible over it. The diaphragm follows the lungs and covers their lower
  // edge. The patch comes late because it has to whiten what lies below, and its dark airways are
  // drawn on top of it.
  return film(
    path(
      'M70 640 C60 360 96 150 200 84 L270 60 L270 0 L370 0 L370 60 L440 84 C544 150 580 360 570 640Z',
      grey(104),
      'filter="url(#soft)"',
    ) +
      half +
      mirrored(half) +
      (air
        ? path(
            'M352 132 C430 110 500 190 514 300 C524 380 520 440 512 470 C470 440 430 430 400 440 C446 360 430 220 352 132Z',
            '#030405',
            'filter="url(#soft)"',
          ) + line('M352 140 C426 200 452 330 404 440', grey(200), 3, 'opacity=".7"')
        : '') +
      path(heart, grey(176), 'filter="url(#soft)" opacity=".92"') +
      path('M296 0 L344 0 L350 640 L290 640Z', grey(168), 'filter="url(#soft)" opacity=".55"') +
      times(13, (step) =>
        line(`M298 ${60 + step * 40} L342 ${60 + step * 40}`, grey(60), 3, 'opacity=".35"'),
      ).join('') +
      line(
        'M310 112 C240 88 170 92 110 122 M330 112 C400 88 470 92 530 122',
        grey(205),
        14,
        'opacity=".5" filter="url(#soft)"',
      ) +
      path(
        `M70 640 L78 ${floor + 10} C150 ${floor - 40} 240 ${floor - 50} 300 ${floor} L340 ${floor + 6} C400 ${floor - 30} 500 ${floor - 20} 562 ${floor + 20} L570 640Z`,
        grey(150),
        'filter="url(#soft)"',
      ) +
      (patch
        ? ellipse(196, 390, 78, 64, grey(178), 'filter="url(#fuzzy)" opacity=".5"') +
          ellipse(206, 404, 60, 52, grey(190), 'filter="url(#hazy)" opacity=".7"') +
          line('M262 380 L212 404 M236 392 L222 424', grey(40), 4, 'opacity=".45" filter="url(#soft)"')
        : '') +
      (bigHeart
        ? ellipse(240, 300, 60, 46, grey(180), 'filter="url(#hazy)" opacity=".6"') +
          ellipse(408, 296, 60, 46, grey(180), 'filter="url(#hazy)" opacity=".6"')
        : '') +
      label(36, 52, 'R'),
  )
}

/** A film of the standing belly; with trapped gas it shows levels like a staircase. */
export function abdomenFilm(levels = false) {
  // Centre and radii of the swollen loops, used only when levels are wanted. Their differing
  // heights make the staircase.
  const gas: Array<[x: number, y: number, rx: number, ry: number]> = [
    [196, 208, 62, 40],
    [322, 246, 92, 52],
    [462, 210, 52, 36],
    [238, 352, 84, 46],
    [418, 366, 74, 50],
    [322, 462, 66, 34],
  ]
  const loops = gas
    .map(([x, y, rx, ry], index) => {
      // The loop is cut flat halfway down its lower half: the first one, at y 208 with a radius of
      // 40, ends at 228. The bright line of the fluid level is drawn at the same height.
      const floor = y + ry * 0.5
      // Tilts the domes in turn, the first about 10 units to the left and the second about 18 to
      // the right, so they do not look stamped.
      const lean = (index % 2 ? 0.2 : -0.16) * rx
      // The closing Z draws the straight bottom from the right end of the floor back to the left.
      const dome = `M${x - rx} ${floor} C${x - rx * 1.06} ${y - ry * 0.7} ${x - rx * 0.5 + lean} ${y - ry * 1.2} ${x + lean} ${y - ry} C${x + rx * 0.6 + lean} ${y - ry * 0.9} ${x + rx * 1.08} ${y - ry * 0.4} ${x + rx} ${floor}Z`
      // The folds of the small bowel, thin and bent, reaching in from the wall.
      const folds = times(6, (step) => {
        // Six folds run from 0.72 of the radius left of the centre to 0.73 right of it, which
        // keeps their starting points within the loop.
        const at = x - rx * 0.72 + step * rx * 0.29
        return line(
          `M${at} ${y - ry * 0.62} q${6 + step} ${ry * 0.4} ${2 - step} ${ry * 0.8}`,
          grey(120),
          2.5,
        )
      }).join('')
      // The folds share one group so that fading and blur apply to them as a whole. The level
      // follows unblurred to stay a sharp edge, and stops 3 units short of each wall.
      return (
        path(dome, grey(30), 'filter="url(#soft)" opacity=".9"') +
        `<g opacity=".32" filter="url(#soft)">${folds}</g>` +
        line(`M${x - rx + 3} ${floor} L${x + rx - 3} ${floor}`, grey(176), 2.5, 'opacity=".6"')
      )
    })
    .join('')
  // Ordinary gas pockets, distorted by the fuzzy filter and without a flat lower edge. The zero
  // defaults only satisfy the type of the rows, as each row holds four numbers.
  const calm = [
    [150, 360, 30, 74],
    [176, 236, 34, 30],
    [300, 196, 84, 20],
    [452, 172, 46, 34],
    [494, 330, 24, 82],
    [346, 330, 30, 16],
    [262, 300, 22, 14],
    [356, 486, 40, 26],
  ]
    .map(([x = 0, y = 0, rx = 0, ry = 0]) =>
      ellipse(x, y, rx, ry, grey(34), 'filter="url(#fuzzy)" opacity=".62"'),
    )
    .join('')
  // The spine lies under the gas, so pockets in the middle darken it.
  return film(
    path('M90 0 C70 220 70 430 110 640 L530 640 C570 430 570 220 550 0Z', grey(112), 'filter="url(#soft)"') +
      path('M298 0 L342 0 L346 520 L294 520Z', grey(186), 'filter="url(#soft)" opacity=".7"') +
      times(9, (step) =>
        line(`M298 ${40 + step * 54} L342 ${40 + step * 54}`, grey(70), 4, 'opacity=".5"'),
      ).join('') +
      path(
        'M140 500 C180 450 260 500 300 540 C280 620 200 640 150 610Z M500 500 C460 450 380 500 340 540 C360 620 440 640 490 610Z',
        grey(190),
        'filter="url(#soft)" opacity=".6"',
      ) +
      line(
        'M120 70 C190 40 260 60 300 90 M520 70 C450 40 380 60 340 90',
        grey(180),
        10,
        'opacity=".35" filter="url(#soft)"',
      ) +
      (levels ? loops : calm) +
      label(36, 52, 'R'),
  )
}

/** The forearm and the wrist, whole or broken. */
export function limbFilm(broken = false) {
  // SVG applies the right-hand step first: the broken end turns 9 degrees about (270, 330), then
  // moves 16 right and 6 up. Hand, wrist and bone end share the group and shift as one piece.
  const far = broken ? 'translate(16 -6) rotate(9 270 330)' : ''
  const hand = times(5, (step) => {
    // The upper ends stand 66 apart and the lower ones 30, so the five rays spread out from the
    // wrist.
    const x = 180 + step * 66
    // The distance from the middle ray lowers the others: its joint is at y 96, the outermost at
    // 128. The tips lean outwards by up to 16 units, from 180 to 164 on the left.
    return (
      line(`M${250 + step * 30} 230 L${x} ${96 + Math.abs(step - 2) * 16}`, grey(196), 22, 'opacity=".8"') +
      line(`M${x} ${82 + Math.abs(step - 2) * 16} L${x - (2 - step) * 8} 18`, grey(188), 18, 'opacity=".7"')
    )
  }).join('')
  const wrist = [
    [272, 262],
    [312, 250],
    [352, 258],
    [290, 296],
    [332, 292],
    [370, 292],
  ]
    .map(([x = 0, y = 0]) => ellipse(x, y, 23, 19, grey(200), 'opacity=".85"'))
    .join('')
  // When broken, the shaft begins lower, at 412 instead of 396 on its left side. This opens a gap
  // below the shifted end, and the jagged dark line is drawn last to run across it.
  return film(
    path(
      'M130 0 C150 180 200 280 214 380 L206 640 L440 640 L424 380 C440 270 500 170 520 0Z',
      grey(66),
      'filter="url(#soft)"',
    ) +
      `<g filter="url(#soft)" transform="${far}">${hand}${wrist}${path('M238 324 C270 312 330 312 340 330 L330 396 L250 400Z', grey(208))}</g>` +
      path(
        `M250 ${broken ? 412 : 396} L330 ${broken ? 404 : 394} C322 480 318 560 320 640 L262 640 C262 560 258 480 250 400Z`,
        grey(200),
        'filter="url(#soft)"',
      ) +
      path(
        'M352 330 C372 322 392 330 394 350 C386 440 384 540 388 640 L346 640 C348 540 350 430 352 330Z',
        grey(192),
        'filter="url(#soft)"',
      ) +
      (broken ? line('M240 408 L262 398 L284 410 L306 396 L338 404', '#050608', 5, 'opacity=".85"') : ''),
  )
}

/** The lower spine from the side; on magnetic resonance one disc may bulge backwards. */
export function spineFilm(magnetic = false, bulge = false) {
  const bones = times(6, (step) => {
    const y = 70 + step * 92
    // Bends the column in a gentle curve: x is 270 at the top, about 236 at the fourth bone and
    // about 258 at the last.
    const x = 270 - Math.sin(step / 1.8) * 34
    // The fifth disc, whose top is at y 504, is the one that bulges.
    const disc = bulge && step === 4
    // A bone and the disc under it. On the plain film bone is bright at 196 and the disc space
    // dark at 40; on magnetic resonance the disc is brighter than the bone, 188 against 120, and
    // the bulging one dark at 52.
    return (
      path(
        `M${x} ${y} h104 c6 20 6 44 0 62 h-104 c6 -20 6 -42 0 -62Z`,
        grey(magnetic ? 120 : 196),
        'filter="url(#soft)"',
      ) +
      path(
        `M${x + 4} ${y + 66} h98 ${disc ? 'c34 4 34 20 0 22' : 'c8 4 8 16 0 20'} h-96 c-8 -6 -8 -14 -2 -20Z`,
        grey(magnetic ? (disc ? 52 : 188) : 40),
        'filter="url(#soft)" opacity=".9"',
      )
    )
  }).join('')
  // On magnetic resonance the bright canal goes over the bones, the darker cord over the canal,
  // and the bulge last so that it dents the canal. The plain film has five bony processes in their
  // place.
  return film(
    path(
      'M120 0 C90 240 100 460 150 640 L560 640 C590 420 580 200 540 0Z',
      grey(magnetic ? 58 : 84),
      'filter="url(#soft)"',
    ) +
      bones +
      (magnetic
        ? line(
            'M398 0 C366 180 356 300 384 430 C394 500 420 560 440 640',
            grey(210),
            26,
            'opacity=".75" filter="url(#soft)"',
          ) +
          line('M398 0 C366 180 360 280 378 380', grey(110), 11, 'opacity=".9"') +
          (bulge ? ellipse(372, 494, 20, 14, grey(52), 'filter="url(#soft)"') : '')
        : times(5, (step) =>
            path(
              `M${384 - step * 2} ${110 + step * 92} l70 26 l-8 26 l-66 -14Z`,
              grey(170),
              'filter="url(#soft)" opacity=".7"',
            ),
          ).join('')),
  )
}

/** The knee on magnetic resonance. */
export const jointFilm = () =>
  film(
    path(
      'M160 0 C136 220 140 420 172 640 L486 640 C512 420 508 200 478 0Z',
      grey(52),
      'filter="url(#soft)"',
    ) +
      path(
        'M248 0 C250 120 214 176 192 236 C176 292 214 322 262 318 C296 314 304 286 322 272 C340 286 350 314 384 318 C434 322 470 290 452 234 C430 176 398 120 396 0Z',
        grey(158),
        'filter="url(#soft)"',
      ) +
      path(
        'M190 352 C230 336 296 344 322 328 C348 344 414 336 456 352 C450 416 412 470 404 640 L246 640 C240 470 198 416 190 352Z',
        grey(150),
        'filter="url(#soft)"',
      ) +
      // Cartilage is bright, menisci and ligaments are dark.
      line(
        'M196 306 C214 330 282 330 304 296 M340 296 C362 330 432 330 450 306',
        grey(214),
        8,
        'opacity=".7"',
      ) +
      line(
        'M196 344 C232 332 284 338 312 328 M334 328 C362 338 412 332 450 344',
        grey(206),
        6,
        'opacity=".6"',
      ) +
      path(
        'M188 318 C208 330 232 336 256 336 L190 344Z M458 318 C438 330 414 336 390 336 L456 344Z',
        grey(10),
      ) +
      path(
        'M300 282 C316 300 336 316 346 330 L326 330 C314 314 300 300 294 292Z',
        grey(14),
        'filter="url(#soft)"',
      ) +
      line(
        'M176 210 C168 290 174 390 206 452 M470 210 C478 290 470 390 438 452',
        grey(12),
        7,
        'opacity=".85"',
      ) +
      times(22, (step) =>
        ellipse(
          230 + ((step * 61) % 190),
          60 + ((step * 97) % 170),
          16,
          9,
          grey(120),
          'filter="url(#hazy)" opacity=".3"',
        ),
      ).join(''),
    0.12,
  )

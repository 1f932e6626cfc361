/*
 * Draws the recorded curves, which are the heart's leads, the breathing loop and the brain waves,
 * as complete SVG texts on one shared grid. For the heart, shape chooses the wave heights of a
 * lead, beat turns them into path steps, and strip repeats the beats and cuts them to the lead's
 * width. Variation comes from fixed lists and step arithmetic, so the same call gives the same
 * picture.
 */
import { line, SIZE, times } from './paper'

/** Pink millimetre paper. */
const paper = (
  content: string,
) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${SIZE} ${SIZE}" width="${SIZE}" height="${SIZE}">
<defs><pattern id="mm" width="8" height="8" patternUnits="userSpaceOnUse"><path d="M8 0H0V8" fill="none" stroke="#f3b9b4" stroke-width=".6"/></pattern>
<pattern id="cm" width="40" height="40" patternUnits="userSpaceOnUse"><path d="M40 0H0V40" fill="none" stroke="#e58a84" stroke-width="1"/></pattern></defs>
<rect width="${SIZE}" height="${SIZE}" fill="#fff5f2"/><rect width="${SIZE}" height="${SIZE}" fill="url(#mm)"/><rect width="${SIZE}" height="${SIZE}" fill="url(#cm)"/>
${content}</svg>`
const text = (x: number, y: number, words: string, size = 15) =>
  `<text x="${x}" y="${y}" font-family="sans-serif" font-size="${size}" font-weight="600" fill="#3b2a2a">${words}</text>`

/**
 * Heights are in drawing units. Positive r, st and t go up and positive s goes down, since y grows
 * downwards on the sheet.
 */
interface Beat {
  /** Height of the R wave and depth of the S wave. */
  r: number
  s: number
  /** Lift of the ST segment. */
  st: number
  t: number
  p: boolean
}

/** One heart beat as path steps from (x, y). */
function beat(x: number, y: number, { r, s, st, t, p }: Beat) {
  // Both forms are 12 wide and end back at y, so the spike after them starts at the same place
  // with or without the P wave.
  const atrium = p ? `Q${x + 6} ${y - 7} ${x + 12} ${y}` : `l3 -3 l3 4 l3 -3 l3 2`
  const segment = y - st
  return `L${x} ${y}${atrium} L${x + 18} ${y} l3 3 L${x + 24} ${y - r} L${x + 28} ${y + s} L${x + 32} ${segment} Q${x + 40} ${segment - st * 0.5} ${x + 46} ${segment - t} Q${x + 54} ${segment - t} ${x + 60} ${y}`
}

/** Twelve leads, four to a row. */
export function ecg(kind: 'plain' | 'anterior' | 'irregular' = 'plain') {
  const leads = ['Ⅰ', 'aVR', 'V1', 'V4', 'Ⅱ', 'aVL', 'V2', 'V5', 'Ⅲ', 'aVF', 'V3', 'V6']
  const shape = (name: string): Beat => {
    // 1 to 6 for the chest leads and 0 for the others, which lets the number double as the test
    // below.
    const chest = name.startsWith('V') ? Number(name.slice(1)) : 0
    const lifted = kind === 'anterior' && chest > 0 && chest < 6
    const sunk = kind === 'anterior' && ['Ⅱ', 'Ⅲ', 'aVF'].includes(name)
    const down = name === 'aVR'
    // In the anterior kind the lift peaks in V3 at 14 + 3 * 5 = 29 and falls to 19 in V1 and V5.
    // The negative values turn aVR upside down.
    return {
      r: down ? -22 : chest ? 8 + chest * 8 : 32,
      s: down ? -6 : chest ? Math.max(4, 30 - chest * 5) : 7,
      st: lifted ? 14 + (3 - Math.abs(3 - chest)) * 5 : sunk ? -8 : 0,
      t: down ? -8 : sunk ? -4 : 10,
      p: kind !== 'irregular',
    }
  }
  const gaps = kind === 'irregular' ? [46, 92, 58, 118, 40, 76, 104] : [70, 70, 70, 70, 70, 70, 70]
  // The shift sets where in the list of gaps a lead begins, so irregular leads do not all share
  // one rhythm.
  const strip = (name: string, from: number, y: number, width: number, shift: number) => {
    let x = from + 18
    let d = `M${from + 8} ${y}`
    for (let step = shift; x < from + width; step++) {
      d += beat(x, y, shape(name))
      // A beat is 60 wide, so a gap of 46 is raised to 62; otherwise the path would run backwards
      // into the beat before.
      x += Math.max(62, gaps[step % gaps.length] ?? 70)
    }
    // The last beat may overrun the width and is cut off here. The id comes from the position,
    // which must differ for each strip in the picture.
    const clip = `r${from}-${y}`
    return `<clipPath id="${clip}"><rect x="${from}" y="0" width="${width - 6}" height="${SIZE}"/></clipPath>${line(d, '#1d1a1a', 1.7, `clip-path="url(#${clip})"`)}${text(from + 10, y - 52, name)}`
  }
  // Index 6, V2, lands in column 2 and row 1, at x 320 and y 258.
  const rows = leads
    .map((name, index) => strip(name, (index % 4) * 158 + 4, 116 + Math.floor(index / 4) * 142, 158, index))
    .join('')
  return paper(rows + strip('Ⅱ', 4, 560, 632, 0) + text(12, 24, '25 mm/s　10 mm/mV', 13))
}

/** Air breathed out against volume; a narrowed airway scoops the curve out. */
export function lungCurve(low = false) {
  const d = low
    ? 'M90 470 C110 300 130 250 146 246 C170 330 230 430 420 468'
    : 'M90 470 C104 220 130 130 160 126 C250 200 400 380 520 470'
  // The healthy curve stays in both pictures as a dashed reference under the red one.
  return paper(
    line('M90 80 V470 H590', '#3b2a2a', 2.5) +
      line(
        'M90 470 C104 220 130 130 160 126 C250 200 400 380 520 470',
        '#9aa3ad',
        2.5,
        'stroke-dasharray="8 7"',
      ) +
      line(d, '#b3261e', 4) +
      line(`M90 470 C140 590 ${low ? 340 : 440} 590 ${low ? 420 : 520} 470`, '#b3261e', 4) +
      text(60, 66, '流速 L/s') +
      text(540, 500, '容积 L'),
  )
}

export const brainWaves = () =>
  paper(
    times(9, (row) => {
      const y = 70 + row * 62
      // Points alternate below and above the row by 7 to 15 units; in row 0 the first two are y +
      // 7 and y - 14.
      const waves = times(
        58,
        (step) => `L${40 + step * 10} ${y + (step % 2 ? -1 : 1) * (7 + ((step * 7 + row * 5) % 9))}`,
      ).join('')
      return line(`M30 ${y}${waves}`, '#1d1a1a', 1.4)
    }).join(''),
  )

import type { TrendSeries } from '@/api/competence'

export const RADAR_SIZE = 260
const MIDDLE = RADAR_SIZE / 2
const RADIUS = MIDDLE - 36

/** Where axis `i` of `n` is at the scale `s`: the first points up, the others follow clockwise. */
export function radarPoint(i: number, n: number, s: number) {
  const angle = -Math.PI / 2 + (i * 2 * Math.PI) / n
  return { x: MIDDLE + RADIUS * s * Math.cos(angle), y: MIDDLE + RADIUS * s * Math.sin(angle) }
}

/** Points for a polygon with a vertex at each scale. */
export const radarShape = (scales: number[]) =>
  scales
    .map((scale, index) => radarPoint(index, scales.length, scale))
    .map(({ x, y }) => `${x.toFixed(1)},${y.toFixed(1)}`)
    .join(' ')

/** Which end of a label lies at its point. */
export const radarAnchor = (x: number) => (x < MIDDLE - 5 ? 'end' : x > MIDDLE + 5 ? 'start' : 'middle')

export const TREND_SERIES: Array<{ key: TrendSeries; label: string; fill: string }> = [
  { key: 'consultation', label: '场景对话', fill: 'bg-amber-500' },
  { key: 'medical', label: '病历', fill: 'bg-emerald-500' },
  { key: 'exam', label: '试卷', fill: 'bg-sky-400' },
  { key: 'assessment', label: '考核', fill: 'bg-violet-400' },
]
export const TREND_RANGES = [
  { key: 3, label: '近3月' },
  { key: 6, label: '近6月' },
  { key: 12, label: '近12月' },
]

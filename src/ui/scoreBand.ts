const band = (from: number, label: string, text: string, chip: string, fill: string) => ({
  from,
  label,
  /** For a figure in the band's colour; rings and bars take it too. */
  text,
  chip,
  fill,
})

const BANDS = [
  band(90, '优秀', 'text-band-excellent', 'bg-emerald-50 text-band-excellent', 'bg-band-excellent'),
  band(80, '良好', 'text-band-good', 'bg-brand-50 text-band-good', 'bg-band-good'),
  band(70, '中等', 'text-band-fair', 'bg-sky-50 text-band-fair', 'bg-band-fair'),
  band(60, '及格', 'text-band-pass', 'bg-amber-50 text-band-pass', 'bg-band-pass'),
]
const LOWEST = band(0, '待改进', 'text-band-poor', 'bg-rose-50 text-band-poor', 'bg-band-poor')

export type ScoreBand = typeof LOWEST

/** Label and colour classes of a score out of 100. */
export const scoreBand = (score: number | null | undefined): ScoreBand =>
  BANDS.find(({ from }) => (score ?? 0) >= from) ?? LOWEST

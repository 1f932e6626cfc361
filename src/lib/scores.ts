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

type Score = number | null | undefined

/** Points as they are shown: rounded up, but 0.55 × 100 is 55 and not 55.00000000000001. */
export const wholePoints = (score: Score) => Math.ceil(Number((Number(score) || 0).toPrecision(12)))

/** "86分", or "--" while there is no score. */
export const pointsText = (score: Score) => (score == null ? '--' : `${wholePoints(score)}分`)

/** An AI total, which may come as a fraction, in points of 100. */
export function totalPoints(total: Score) {
  const value = Number(total) || 0
  return value > 1 ? value : Number((value * 100).toPrecision(12))
}
export const toPercentScore = (total: Score) => wholePoints(totalPoints(total))

/** The band of an AI total; points of a dimension or a record go to `scoreBand` itself. */
export const totalScoreBand = (total: Score) => scoreBand(totalPoints(total))

export interface EvalDimension {
  key: string
  title: string
  score: number
  comment: string
}

interface NamedDimension {
  key: string
  name?: string
}

/**
 * The dimensions that an evaluation holds, in the order in which they are shown. The evaluation may bring their
 * names along; without them `usual` applies.
 */
export function toEvalDimensionList(
  data: { dimensions_meta?: NamedDimension[] | null; [dimension: string]: unknown } | null | undefined,
  usual: NamedDimension[],
): EvalDimension[] {
  if (!data || typeof data !== 'object') return []
  const named = data.dimensions_meta?.length ? data.dimensions_meta : usual
  return named.flatMap(({ key, name }) => {
    const result = data[key] as { score?: Score; comment?: string | null } | null | undefined
    if (!result || typeof result !== 'object') return []
    return { key, title: name || key, score: wholePoints(result.score), comment: result.comment || '' }
  })
}

const band = (from: number, label: string, text: string, chip: string, fill: string) => ({
  from,
  label,
  /** For a figure in the band's colour; rings and bars take it too. */
  text,
  chip,
  fill,
})

export type ScoreBand = ReturnType<typeof band>

/** From the highest down; the last one takes the rest. */
interface Bands {
  steps: ScoreBand[]
  /** For a score that nobody knows; 0 points without it. */
  unknown?: ScoreBand
}

const EVALUATION: Bands = {
  steps: [
    band(90, '优秀', 'text-band-excellent', 'bg-emerald-50 text-band-excellent', 'bg-band-excellent'),
    band(80, '良好', 'text-band-good', 'bg-brand-50 text-band-good', 'bg-band-good'),
    band(70, '中等', 'text-band-fair', 'bg-sky-50 text-band-fair', 'bg-band-fair'),
    band(60, '及格', 'text-band-pass', 'bg-amber-50 text-band-pass', 'bg-band-pass'),
    band(0, '待改进', 'text-band-poor', 'bg-rose-50 text-band-poor', 'bg-band-poor'),
  ],
}

const GREEN = ['text-emerald-700', 'bg-emerald-50 text-emerald-700', 'bg-emerald-500'] as const
const AMBER = ['text-yellow-700', 'bg-yellow-50 text-yellow-700', 'bg-amber-400'] as const
const ORANGE = ['text-orange-700', 'bg-orange-50 text-orange-700', 'bg-orange-500'] as const
const ROSE = ['text-rose-700', 'bg-rose-50 text-rose-700', 'bg-rose-500'] as const
const UNKNOWN = band(0, '暂无', 'text-ink-3', 'bg-ink/5 text-ink-3', 'bg-line')

/** What somebody can do, averaged over much work. */
export const COMPETENCE: Bands = {
  steps: [
    band(85, '熟练', ...GREEN),
    band(70, '扎实', ...AMBER),
    band(60, '及格', ...ORANGE),
    band(-Infinity, '薄弱', ...ROSE),
  ],
  unknown: UNKNOWN,
}
/** How many others somebody is ahead of, in percent. */
export const PERCENTILE: Bands = {
  steps: [band(75, '领先', ...GREEN), band(50, '居中', ...AMBER), band(-Infinity, '落后', ...ROSE)],
  unknown: UNKNOWN,
}

/** Label and colour classes of a score out of 100. */
export function scoreBand(
  score: number | null | undefined,
  { steps, unknown }: Bands = EVALUATION,
): ScoreBand {
  if (unknown && (score === null || score === undefined)) return unknown
  return steps.find(({ from }) => (score ?? 0) >= from) ?? steps.at(-1)!
}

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

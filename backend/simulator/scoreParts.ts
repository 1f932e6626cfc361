import { points, summed } from './marks'

/** One side of a performance. What went well and what was missing are told here once; the whole report is made of it. */
export interface Judged {
  name: string
  weight: number
  score: number
  good?: readonly string[]
  /** What was missing, and what to do about it. */
  missing?: ReadonlyArray<readonly [finding: string, advice: string]>
}

/** Something for which nobody passes, with the words that say so in the report. */
export interface Failing {
  why: string
  advice: string
}
const FAILED = 59

const MOST = 6
/** The first of each list, then the second of each: no side crowds out the others. */
const spread = (lists: ReadonlyArray<readonly string[]>) =>
  [0, 1, 2].flatMap((place) => lists.flatMap((list) => list[place] ?? [])).slice(0, MOST)

/** Scores, comments, strengths and advice out of the same findings, so that nothing is praised here and faulted there. */
export function reported(sides: Record<string, Judged>, failings: readonly Failing[] = []) {
  const dimensions = Object.entries(sides).map(([key, { good = [], missing = [], score, ...rest }]) => {
    const remarks = [...good, ...missing.map(([finding]) => finding)]
    return [key, { ...rest, score: points(score), comment: remarks.length ? `${remarks.join('；')}。` : '' }]
  })
  const all = Object.values(sides)
  const { total_score, ...rest } = summed(Object.fromEntries(dimensions) as Parameters<typeof summed>[0])
  return {
    total_score: failings.length ? Math.min(total_score, FAILED) : total_score,
    ...rest,
    strengths: spread(all.map(({ good = [] }) => good)),
    key_issues: [
      ...failings.map(({ why, advice }) => `${why}，总分不超过 ${FAILED} 分。${advice}`),
      ...spread(all.map(({ missing = [] }) => missing.map(([, advice]) => advice))),
    ],
  }
}

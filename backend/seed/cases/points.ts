import type { Gender, Point } from '../../simulator/case'

type Row = readonly [label: string, ask: string, topics: string, only?: Gender]
const pointOf = ([label, ask, topics, only]: Row): Point => ({
  label,
  ask,
  topics: topics.split(' '),
  ...(only ? { only } : {}),
})

/** What must be asked and what is good to ask: label, a good way to ask, the topics that count. */
export const points = (must: readonly Row[], optional: readonly Row[] = []) => ({
  mustAsk: must.map(pointOf),
  optional: optional.map(pointOf),
})

/*
 * Counts rows by kind and narrows lists of questions by the query string of a request. The rows
 * handed in are left as they are; the results are new arrays.
 */
import type { Context } from 'hono'
import type { TypeCount } from '@/api/exam'

/** How many rows there are of each kind. */
export function countsBy<T>(rows: readonly T[], keyOf: (row: T) => string) {
  const counts = new Map<string, number>()
  for (const row of rows) counts.set(keyOf(row), (counts.get(keyOf(row)) ?? 0) + 1)
  return [...counts]
}
/**
 * A row without a type is counted under the empty string, not dropped.
 */
export const typeCounts = (rows: readonly { question_type?: string }[]): TypeCount[] =>
  countsBy(rows, (row) => row.question_type ?? '').map(([type, count]) => ({ type, count }))

/** The filters that all lists of questions share. */
export function filtered<T extends { question_type?: string; question_text?: string }>(
  c: Context,
  rows: readonly T[],
) {
  const { question_type, keyword = '' } = c.req.query()
  const words = keyword.toLowerCase()
  // An empty keyword is contained in every text, so it excludes no row.
  return rows.filter(
    (row) =>
      (!question_type || question_type === row.question_type) &&
      (row.question_text ?? '').toLowerCase().includes(words),
  )
}

/*
 * Measures how well the simulated talks are understood and answered, as shares of misses that must
 * stay under a limit. Judged talks are read from a text file, played through `talkWith`, and
 * compared with the meaning noted beside each line. The other tests take their counts from
 * helpers. A failing test prints its misses as the message.
 */
import { expect, test } from 'vitest'
import { answered, answeredOnWard, playedWith } from './answered'
import { examine } from './listener/exam'
import { sections } from './listener/lines'
import { talkWith, type Exchange } from './patient'

/** What a line was taken for: the topics and sides asked, else what it does. */
const meaningsOf = ({ asked, heard }: Exchange) =>
  asked.length
    ? [...new Set(asked)].join(' ')
    : `!${heard.clauses.find(({ act }) => act !== 'ask')?.act ?? 'ask'}`

/** Talks that a reader has judged: each line with what it should mean and what it is taken for now. */
const judged = () =>
  [...sections('judged.txt')].flatMap(([heading, rows]) => {
    // A row is "text = meaning"; the meaning may be left out.
    const lines = rows.map((row) => row.split(' = '))
    // The whole talk is played in order, so that a line is taken in the context of those before
    // it.
    const turns = talkWith(
      ...playedWith(heading),
      lines.map(([text = '']) => text),
    )
    // Lines without a meaning are spoken but not scored.
    return lines.flatMap(([text, wanted], turn) =>
      wanted ? [{ heading, text, wanted, found: meaningsOf(turns[turn]!) }] : [],
    )
  })

test('understands 95 of 100 example lines that were kept out of the table', () => {
  const { lines, missed } = examine()
  expect(missed.length / lines.length, missed.map(({ text }) => text).join('\n')).toBeLessThanOrEqual(0.05)
})

test('takes the lines of judged talks for what they mean', () => {
  const lines = judged()
  const wrong = lines.filter(({ wanted, found }) => wanted !== found)
  const list = wrong.map(({ heading, text, wanted, found }) => `${heading}: ${text} ${wanted} → ${found}`)
  // Without any lines this is 0 / 0, and NaN fails the check too.
  expect(wrong.length / lines.length, list.join('\n')).toBeLessThanOrEqual(0.03)
})

test('answers talks that no patient was taught: all that was asked and nothing else', () => {
  const { count, missed } = answered()
  expect(missed.length / count, missed.join('\n')).toBeLessThanOrEqual(0.12)
})

test('relatives and colleagues answer most of what nobody taught them', () => {
  const { count, missed } = answeredOnWard()
  expect(missed.length / count, missed.join('\n')).toBeLessThanOrEqual(0.15)
})

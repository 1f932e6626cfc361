import { expect, test } from 'vitest'
import { cases } from '../seed/cases'
import type { CaseFile, Emotion, Patient } from './case'
import { answered, answeredOnWard } from './answered'
import { examine } from './listener/exam'
import { sections } from './listener/lines'
import { talkWith, type Exchange } from './patient'

/** "急性阑尾炎 男 30 calm": the patient of a judged talk. */
function personOf(heading: string): [CaseFile, Patient] {
  const [disease, gender, age, emotion] = heading.split(' ')
  const file = cases.find((one) => one.disease === disease)
  if (!file) throw new Error(`No such case: ${heading}`)
  const persona = Math.max(
    0,
    file.people.findIndex((one) => one.gender === gender),
  )
  const patient: Patient = {
    id: file.id,
    name: '李明',
    gender: file.people[persona]!.gender,
    age: Number(age),
    persona,
    difficulty: 'normal',
    comm_style: 'cooperative',
    emotion: (emotion ?? 'calm') as Emotion,
    comorbidity: 'none',
  }
  return [file, patient]
}

/** What a line was taken for: the topics and sides asked, else what it does. */
const meaningsOf = ({ asked, heard }: Exchange) =>
  asked.length
    ? [...new Set(asked)].join(' ')
    : `!${heard.clauses.find(({ act }) => act !== 'ask')?.act ?? 'ask'}`

/** Talks that a reader has judged: each line with what it should mean and what it is taken for now. */
const judged = () =>
  [...sections('judged.txt')].flatMap(([heading, rows]) => {
    const lines = rows.map((row) => row.split(' = '))
    const turns = talkWith(
      ...personOf(heading),
      lines.map(([text = '']) => text),
    )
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
  expect(wrong.length / lines.length, list.join('\n')).toBeLessThanOrEqual(0.03)
})

test('answers talks that no patient was taught: all that was asked and nothing else', () => {
  const { count, missed } = answered()
  expect(missed.length / count, missed.join('\n')).toBeLessThanOrEqual(0.18)
})

test('relatives and colleagues answer most of what nobody taught them', () => {
  const { count, missed } = answeredOnWard()
  expect(missed.length / count, missed.join('\n')).toBeLessThanOrEqual(0.5)
})

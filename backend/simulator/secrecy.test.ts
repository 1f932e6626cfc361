/*
 * Checks that no case gives away its diagnosis before the verdict. For each persona of each case a
 * patient is generated, asked all of QUESTIONS and put through the whole exam catalogue. Replies,
 * findings, case data and the admission briefing are gathered as plain strings, and none may
 * contain the disease or one of its other names.
 */
import { expect, test } from 'vitest'
import { cases } from '../seed/cases'
import type { CaseFile, ExamType, Patient } from './case'
import { EXAM_CATALOGUE } from './catalogue'
import { generatePatient } from './people'
import { talkWith } from './patient'
import { examine } from './results'
import { briefing, scenarioOf } from './scenarios'
import { SYMPTOMS } from './symptoms'

/** Everything a doctor could bring up, in plain words. */
const QUESTIONS = [
  '您好，哪里不舒服？',
  '还有别的不舒服吗？',
  '还有呢？',
  '你得的是什么病？',
  '以前医生说是什么病？',
  '您自己觉得是什么原因？',
  '您最担心什么？',
  '家里人有没有类似的病？',
  '以前身体怎么样？得过什么病？',
  '平时吃什么药？',
  '按着疼吗？',
  ...Object.values(SYMPTOMS).map(({ name }) => `有没有${name}？`),
]

/** What a trainee can see before the verdict; the evaluation that follows may speak openly. */
const allTexts = (file: CaseFile, patient: Patient) => {
  // Orders every item of every exam type, so a name can't hide in a finding that is rarely asked
  // for.
  const exams = (Object.keys(EXAM_CATALOGUE) as ExamType[]).map((type) =>
    examine(
      file,
      patient,
      type,
      EXAM_CATALOGUE[type].flatMap(({ items }) => items),
      '',
    ),
  )
  // Absent optional fields become '' or nothing, so that includes() can run on each entry.
  const findings = exams.flatMap(({ payload }) => [
    payload.summary ?? '',
    ...payload.items.flatMap(({ value, impression, images }) => [value, impression ?? '', ...(images ?? [])]),
  ])
  const admission = briefing(file, patient, scenarioOf('admission_intake'))
  // Matters of the persona replace those of the case under the same key.
  const known = { ...file.matters, ...file.people[patient.persona]?.matters }
  return [
    file.complaint,
    file.arrives,
    JSON.stringify(file.chief),
    JSON.stringify(known),
    JSON.stringify(patient),
    ...talkWith(file, patient, QUESTIONS).map(({ reply }) => reply),
    ...findings,
    JSON.stringify(admission),
  ]
}

test.each(cases.map((file) => [file.disease, file] as const))(
  'nothing shown before the verdict names %s',
  (_, file) => {
    // Names are looked for as substrings, so a longer term containing one fails as well.
    const names = [file.disease, ...file.also]
    for (const persona of file.people.keys()) {
      const patient = { ...generatePatient(file, `p${persona}`), persona, department: '' }
      for (const text of allTexts(file, patient))
        for (const name of names) expect(text.includes(name) && `${name}: ${text.slice(0, 200)}`).toBe(false)
    }
  },
)

/*
 * Checks how scores, comments and reports find their section: by its id, by a numbered legacy key,
 * or by the bare kind. It also covers rows without known sections, which rows count, and how spent
 * time reads.
 */
import { expect, it } from 'vitest'
import type { AssessmentSection } from '@/api/assessment'
import { counts, recordReports, sectionRows, spentText } from './sectionRows'

const exam = (fields: Partial<AssessmentSection> = {}): AssessmentSection => ({
  type: 'exam',
  weight: 50,
  ...fields,
})

it('finds the values of older sections under the keys that the runner gave them', () => {
  // Legacy numbers count only the exams without an id, so the third section reads legacy_exam_1
  // although its name says 第 3 次. The 10 under the bare kind is ignored, as there are three exams.
  const rows = sectionRows([exam(), exam({ id: 's2', title: '理论' }), exam()], {
    legacy_exam_0: 70,
    s2: 80,
    legacy_exam_1: 90,
    exam: 10,
  })
  expect(rows.map(({ key, name, score }) => [key, name, score])).toEqual([
    ['legacy_exam_0', '常规试卷 第 1 次', 70],
    ['s2', '理论', 80],
    ['legacy_exam_1', '常规试卷 第 3 次', 90],
  ])
})

it('takes a value under the bare kind only where that is clear', () => {
  const alone = sectionRows([exam({ id: 's1' })], { exam: 77 }, { exam: '不错' })
  expect(alone[0]).toMatchObject({ score: 77, comment: '不错', name: '常规试卷' })
  // With two exams, 77 could belong to either, so neither gets it.
  expect(sectionRows([exam({ id: 's1' }), exam({ id: 's2' })], { exam: 77 })[0]?.score).toBeNull()

  const reviewed: AssessmentSection = {
    id: 'q',
    type: 'medical_qc',
    weight: 100,
    medical_record_title: '病案',
  }
  const reports = { medical_qc: { score: 60 } }
  expect(recordReports([reviewed], reports)).toEqual([
    { report: { score: 60 }, name: '病历质控', record: '病案' },
  ])
  // A second section of the same type makes the report ambiguous too, so it is dropped.
  expect(recordReports([reviewed, { ...reviewed, id: 'r' }], reports)).toEqual([])
})

it('lists bare scores where the sections are unknown, and drops what doesn’t count', () => {
  expect(sectionRows(null, { exam: 60, osce: 'x' })).toMatchObject([
    { name: '常规试卷', icon: '📝', score: 60 },
    { name: 'osce', icon: '📌', score: null },
  ])
  // Neither section has a score, so the weight alone decides.
  const rows = sectionRows([exam({ id: 'a', weight: 30 }), exam({ id: 'b', weight: 0 })], {})
  expect(rows.filter(counts).map(({ key }) => key)).toEqual(['a'])
})

it.each([
  [3725, '1时2分'],
  [125, '2分5秒'],
  [45, '45秒'],
  [0, '--'],
])('says that %i seconds were %s', (seconds, text) => expect(spentText(seconds)).toBe(text))

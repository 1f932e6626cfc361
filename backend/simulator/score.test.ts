/*
 * Checks evaluate from the outside, with cases from the seed data and generated patients. Most
 * tests hold an interview made of the case's own must-ask questions and key examinations, then
 * vary one thing, such as who asked or which diagnosis was given. The bounds are ranges rather
 * than exact totals, so small changes of weight pass while a change of rank doesn't.
 */
import { describe, expect, test } from 'vitest'
import { cases } from '../seed/cases'
import type { CaseFile, ExamType } from './case'
import { generatePatient } from './people'
import { examine } from './results'
import { evaluate } from './score'

/**
 * The cast hides that find may come back empty; without this disease in the seed, the file fails
 * while loading, before a test runs.
 */
const file = cases.find(({ disease }) => disease === '十二指肠溃疡') as CaseFile
const patient = generatePatient(file, 'p1', { difficulty: 'easy' })
const asked = file.mustAsk.map(({ ask }) => ask)
const order = (type: ExamType, ...names: string[]) => examine(file, patient, type, names, '')
const needed = file.keyExams.map(({ type, name }) => order(type, name))

/**
 * The guided flag goes on every line of the interview at once, and the exams default to the
 * complete set of key examinations.
 */
const score = (lines: string[], exams = needed, guided = false) =>
  evaluate({
    file,
    patient,
    scenario: 'outpatient_visit',
    lines: lines.map((content) => ({ content, guided })),
    exams,
  })

// The nine hits are the must-ask list of this case, so the number has to follow that list when it
// changes.
test('scores what was asked and ordered, and lists what was missed', () => {
  const good = score(['您好，我是李医生，哪里不舒服？', ...asked, '别担心，会好的。'])
  const poor = score(['怎么了？', asked[0] ?? ''], [order('imaging', '头颅MRI')])
  expect(good.total_score).toBeGreaterThan(80)
  expect(poor.total_score).toBeLessThan(45)
  expect(good.inquiry_review).toMatchObject({ key_hit: 9, missed_key: [] })
  expect(poor.examination_review).toMatchObject({
    key_hit: 0,
    over_ordered: [{ type: 'imaging', name: '头颅MRI' }],
  })
})

test('gives no points for what the patient tells by himself', () => {
  const others = Array.from({ length: 5 }, () => '还有别的不舒服吗？')
  expect(score(['哪里不舒服？', ...others]).inquiry_review).toMatchObject({ key_hit: 0 })
})

test("doesn't credit the trainee with the guide's questions", () => {
  expect(score(asked, needed, true).inquiry_review).toMatchObject({ key_hit: 0 })
})

describe('a whole interview about a heart attack', () => {
  const heart = cases.find(({ disease }) => disease === '急性心肌梗死') as CaseFile
  const sick = generatePatient(heart, 'p1')
  // Only the diagnosis differs between runs, so a difference in the totals comes from it alone.
  // The flag correct is merely passed on to the report; the marks come from judging the text.
  const report = (text: string) =>
    evaluate({
      file: heart,
      patient: sick,
      scenario: 'outpatient_visit',
      lines: [
        '您好，我是李医生，哪里不舒服？',
        ...heart.mustAsk.map(({ ask }) => ask),
        '别担心，我们会尽力的。',
        '先去做个心电图，谢谢您的配合。',
      ].map((content) => ({ content })),
      exams: heart.keyExams.map(({ type, name }) => examine(heart, sick, type, [name], '')),
      diagnosis: { text, correct: text === heart.disease },
    })

  // The columns are the diagnosis, a lower bound that is excluded, an upper bound that is
  // included, and the marks for the diagnosis itself.
  test.each([
    ['急性心肌梗死', 90, 100, 90],
    ['主动脉夹层', 60, 90, 50],
    ['胃炎', 0, 59, 0],
  ])('with the diagnosis %s', (text, from, to, points) => {
    const { total_score, diagnosis_accuracy, key_issues } = report(text)
    expect(total_score).toBeGreaterThan(from)
    expect(total_score).toBeLessThanOrEqual(to)
    // A right diagnosis earns 90 plus up to 10 for key examinations, so there only a number is
    // expected; 50 and 0 are checked exactly.
    expect(diagnosis_accuracy).toMatchObject({ score: points > 50 ? (expect.any(Number) as number) : points })
    expect(key_issues.some((issue) => issue.includes('诊断错误，总分不超过 59 分。'))).toBe(points === 0)
  })

  test('names what was asked and found, and nothing on both sides', () => {
    const { strengths, key_issues } = report('急性心肌梗死')
    expect(strengths.join()).toMatch(/必问要点全部问到/)
    expect(JSON.stringify(report('急性心肌梗死').clinical_relevance)).toMatch(/ST 段抬高/)
    expect(key_issues.join()).not.toMatch(/检查|情绪|介绍/)
  })
})

// Runs through the whole seed, so a new case whose imaging counts as needless fails here under its
// disease name.
test('calls nothing needless that shows the illness', () => {
  for (const one of cases) {
    const sick = generatePatient(one, 'p1')
    const exams = [examine(one, sick, 'imaging', Object.keys(one.findings.imaging), '')]
    const review = evaluate({ file: one, patient: sick, scenario: 'outpatient_visit', lines: [], exams })
    expect(review.examination_review?.over_ordered, one.disease).toEqual([])
    // whoever leaves at once has shown nothing
    expect(
      evaluate({ file: one, patient: sick, scenario: 'ward_round', lines: [], exams: [] }).total_score,
    ).toBe(0)
  }
})

/*
 * Follows attempts from joining to grading, reviewing, listing and ranking. `handIn` plays a whole
 * attempt under fake timers and returns its record id and result, so the tests compare good, weak,
 * malformed and empty answers on the same sections. The remaining tests put records straight into
 * the tables, to set up cases that would otherwise take other people or the passing of time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type {
  AssessmentList,
  AssessmentRanking,
  AssessmentResultDetail,
  JoinReply,
  SectionReviewDetail,
} from '@/api/assessment'
import { LIN, notificationsOf } from '../core'
import { assessments, attempts } from '../model/attempts'
import { answersOf } from '../seed/assessmentAnswers'
import { assessment, assessmentRecord, type AssessmentSection } from '../seed/assessments'
import { backend } from '../testing'

const { call, send, signIn } = backend()
beforeEach(() => signIn('13800000001'))
afterEach(() => void vi.useRealTimers())

/**
 * The first four weights add up to 100. The last section weighs nothing and must not turn up among
 * the scores.
 */
const sections: AssessmentSection[] = [
  { id: 'talk', type: 'consultation', title: '接诊', weight: 40, duration: 0, patient_id: 'd103s2' },
  { id: 'note', type: 'medical_case', title: '病历', weight: 20, duration: 0, case_type: 'admission' },
  { id: 'qc', type: 'medical_qc', title: '质控', weight: 20, duration: 0, qc_record: 'qr102' },
  { id: 'paper', type: 'exam', title: '试卷', weight: 20, duration: 0, paper: 'cardiology' },
  { id: 'gone', type: 'exam', title: '不计分', weight: 0, duration: 0 },
]

/** Joins, answers and hands in as a page does, then waits for the graders. */
async function handIn(id: string, sections_data: object) {
  // `setTimeout` is faked too, because grading starts only some time after the hand-in.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  // Only the attempt named 'open' has its review held back until the assessment ends.
  assessments.add(assessment({ id, name: '联考', sections, review_after_end: id === 'open' }))
  const { record } = await call<JoinReply>(`/assessment/${id}/join`, {})
  // Saving and handing in send along the token that joining gave.
  const as = { 'X-Exam-Session': record!.exam_session_token! }
  await send(`/assessment/${id}/save`, { sections_data }, 'PUT', as)
  await send(`/assessment/${id}/submit`, {}, 'POST', as)
  const recordId = String(record!.id)
  // Handed in but not yet graded: the answers can't be read yet.
  expect((await send(`/assessment/my/${recordId}/section/talk`)).status).toBe(403)
  // The async form lets promises settle between timers, so the grading is finished when this
  // returns.
  await vi.advanceTimersByTimeAsync(10_000)
  return { recordId, result: await call<AssessmentResultDetail>(`/assessment/my/${recordId}/detail`) }
}

it('grades what was handed in, by how good it is, and tells its writer', async () => {
  // Leaves out the section without weight. A skill of 1 gives the best answers, 0.3 poor ones.
  const answers = (skill: number) =>
    answersOf(sections.slice(0, 4), { name: 'x', skill }, '2026-05-04T08:00:00Z')
  const { recordId, result } = await handIn('good', answers(1))
  expect(notificationsOf(LIN)[0]).toMatchObject({
    notification_type: 'assessment_graded',
    extras: { assessment_id: 'good', record_id: recordId },
  })
  // Whatever is left in `others` is a section that shouldn't have been scored.
  const { talk = 0, note = 0, qc = 0, paper = 0, ...others } = result.section_scores!
  expect(others).toEqual({})
  expect([qc, paper]).toEqual([100, 100])
  // With 90 for the talk, 80 for the note and 100 for the other two, this is 36 + 0.2 × 280 = 92.
  // The 1 allows a difference of less than 0.05.
  expect(result.total_score).toBeCloseTo(0.4 * talk + 0.2 * (note + qc + paper), 1)

  const weak = (await handIn('weak', answers(0.3))).result
  // Each section has to fall by more than 10 points, so one that ignores quality can't hide behind
  // the total.
  for (const [id, score] of Object.entries(weak.section_scores!))
    expect(score, id).toBeLessThan(result.section_scores![id]! - 10)

  const review = (id: string) => call<SectionReviewDetail>(`/assessment/my/${recordId}/section/${id}`)
  expect((await review('talk')).content).toMatchObject({
    diagnosis_correct: true,
    patient: { disease_name: '十二指肠溃疡' },
  })
  const senders = new Set((await review('talk')).content!.messages!.map(({ sender }) => sender))
  expect([...senders].toSorted()).toEqual(['doctor', 'patient', 'system'])
  expect((await review('paper')).content?.summary).toEqual({ objective_total: 6, objective_correct: 6 })
})

it('grades also what no page would send, and nothing at all', async () => {
  const payload = { type: 'lab', items: [null, { name: 3 }], ordered: [null, 4] }
  // Nulls, numbers in place of text, marks without an anchor and a list in place of an object:
  // grading has to get through all of them.
  const odd = {
    talk: {
      type: 'consultation',
      messages: [null, 7, { kind: 'lab', payload: {} }, { kind: 'lab', payload }],
      diagnosis: 'x',
    },
    note: { type: 'medical_case', present_illness: 5 },
    qc: { type: 'medical_qc', annotations: [{}, { anchor: null }, { anchor: { level: 'span' } }] },
    paper: { type: 'exam', answers: ['A'] },
  }
  const { recordId, result } = await handIn('open', odd)
  expect(result.total_score).toBeLessThan(20)
  // It is graded, but the assessment hasn't ended, so the score is shown and the answers are not.
  expect(result.review).toEqual({ can_view: false, reason: '考核结束后可以查看作答详情' })
  expect((await send(`/assessment/my/${recordId}/section/talk`)).status).toBe(403)
  // With no answers at all the total is a real 0.
  expect((await handIn('empty', {})).result.total_score).toBe(0)
})

it('shows nobody the answers of others', async () => {
  // Found while still signed in as its owner; the requests below come from somebody else.
  const graded = attempts.all().find(({ user_id, status }) => user_id === LIN && status === 'graded')!
  await signIn('13800000002')
  for (const path of ['detail', 'section/s1'])
    expect((await send(`/assessment/my/${graded.id}/${path}`)).status).toBe(403)
})

it('lists every assessment with how far one has come, and collects what was left lying', async () => {
  // Ended an hour ago, with an attempt that was joined and never handed in. Asking for the list is
  // what hands it in.
  assessments.add(assessment({ id: 'left', end_time: new Date(Date.now() - 3_600_000).toISOString() }))
  attempts.add(
    assessmentRecord({ id: 'r', assessment_id: 'left', user_id: LIN, joined_at: '2026-01-01T08:00:00Z' }),
  )
  const { items = [] } = await call<AssessmentList>('/assessment/list?page=1&page_size=50')
  expect(items.find(({ id }) => id === 'left')?.user_status).toBe('submitted')
  // Compares whole sets, so a status that no longer occurs in the list fails the test as much as
  // an unknown one.
  expect(new Set(items.map(({ user_status }) => user_status))).toEqual(
    new Set(['not_joined', 'pending_verification', 'in_progress', 'submitted', 'grading', 'graded']),
  )
})

it('ranks equal scores alike', async () => {
  assessments.add(assessment({ id: 'ranked' }))
  for (const [user_id, total_score] of [
    ['a', 70],
    [LIN, 90],
    ['b', 90],
    ['c', 60],
  ] as const)
    attempts.add(
      assessmentRecord({
        id: `r${user_id}`,
        assessment_id: 'ranked',
        user_id,
        status: 'graded',
        total_score,
      }),
    )
  const { top, total, my_rank } = await call<AssessmentRanking>('/assessment/ranked/ranking?top_n=3')
  // The scores 90, 90, 70 and 60 rank 1, 1, 3 and 4: the shared first place uses up the second.
  // `top_n` cuts the last row, yet the total still counts it.
  expect(top?.map(({ rank }) => rank)).toEqual([1, 1, 3])
  expect([total, my_rank]).toEqual([4, 1])
})

/*
 * Drives the medical-record routes through requests, from the offered document types to
 * submitting, scoring and AI drafts. Before each test one doctor signs in; tests that need an
 * encounter put it straight into the consultations table, and `write` and `emr` find it by the
 * fixed id 'visit'. Scoring runs in the background after a record is stored, so its test polls for
 * the result. Two tests switch to a second account to see ownership refused.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { CoachReply } from '@/api/consultation'
import type { DocTypes, GeneratedEmr, MedicalRecord, RecordEvaluations, RecordReply } from '@/api/medical'
import { cases } from '../seed/cases'
import { newConsultation } from '../seed/consultations'
import { talks } from '../seed/consultationTalks'
import { consultations } from '../model/consultations'
import { DOCUMENT_TYPES, RECORD_CLASSES } from '../model/docTypes'
import { writtenRecords } from '../model/writtenRecords'
import { LIN, notificationsOf } from '../core'
import { backend } from '../testing'

const { call, send, signIn } = backend()
beforeEach(() => signIn('13800000001'))

const pneumonia = cases[0]!
/** A finished visit in which somebody asked little and ordered nothing. */
function visit(fields: Partial<Parameters<typeof newConsultation>[0]> = {}) {
  // What is asked here decides what later tests find: allergies are asked about, so 药物过敏史 must not
  // be a gap in the draft, while nobody asks about 气短, so it must be one.
  const lines = ['您好，哪里不舒服？', '什么时候开始发烧的？', '对什么药过敏吗？']
  // Goes past the routes into the table. `fields` is spread last, so a test can replace the
  // status, scenario or whole talk.
  return consultations.add(
    newConsultation({
      id: 'visit',
      status: 'ended',
      chat_history: lines.map((content) => ({
        sender: 'doctor',
        content,
        timestamp: '2026-01-05T08:00:00Z',
      })),
      patient_info: { id: 'p1', gender: '女', age: 40 },
      ...fields,
    }),
  )
}
/**
 * The route takes the owner from the consultation and never reads this `doctor_id`.
 */
const write = (fields: object) =>
  call<RecordReply>('/medical/records', { consultation_id: 'visit', doctor_id: LIN, ...fields })
const emr = (doc_type: string) =>
  call<{ emr: GeneratedEmr }>('/consultation/member/generate-emr', { consultation_id: 'visit', doc_type })

it('offers twenty documents in twelve classes, some for every scenario', async () => {
  const all = await call<DocTypes>('/medical/doc-types')
  // Documents are counted against a literal, so a twenty-first type fails here, while the number
  // of classes follows `RECORD_CLASSES`.
  expect([all.doc_types?.length, all.groups?.length]).toEqual([20, Object.keys(RECORD_CLASSES).length])
  const scenarios = await call<{ scenarios: Array<{ key: string }> }>('/consultation/scenarios')
  for (const { key } of scenarios.scenarios)
    expect(DOCUMENT_TYPES.some((type) => type.scenarios.some((one) => one === key))).toBe(true)
  visit({ scenario_type: 'emergency' })
  const own = await call<DocTypes>('/medical/doc-types?consultation_id=visit')
  // `toMatchObject` wants arrays of equal length, so these two groups in this order are all that
  // may come back; further properties inside a group are ignored.
  expect(own).toMatchObject({ scenario: 'emergency', groups: [{ name: '急诊病历' }, { name: '抢救记录' }] })
})

it('scores a record by what it says of this very encounter, and tells its writer', async () => {
  visit()
  const { record } = await write({
    doc_type: 'training_chief_complaint',
    chief_complaint: '发烧',
    present_illness: '患者3天前出现发热，最高39.2℃。',
    smuggled: 'x',
  })
  // Still pending, because submitting only schedules the evaluation.
  expect(record).toMatchObject({ evaluation_status: 'pending', chief_complaint: '发烧' })
  // `shown` spreads the stored texts into the reply, so a key copied unchecked from the body would
  // surface here.
  expect(record).not.toHaveProperty('smuggled')
  const evaluations = () => call<RecordEvaluations>(`/medical/evaluations/record/${record?.id}`)
  expect((await evaluations()).message).toContain('正在评价')

  // `waitFor` repeats the request until the expectation stops throwing, for at most ten seconds.
  await vi.waitFor(async () => expect((await evaluations()).ai_evaluation).toBeTruthy(), 10_000)
  const { evaluation = {} } = (await evaluations()).ai_evaluation ?? {}
  // The text says 3天前, which hits the onset, and names no diagnosis, which misses.
  // `arrayContaining` ignores order and other elements.
  expect(evaluation?.element_breakdown).toEqual(
    expect.arrayContaining([
      { element: '起病时间', hit: true, comment: '' },
      { element: '诊断', hit: false, comment: '' },
    ]),
  )
  // nobody asked for it, so nobody can write it
  expect(evaluation?.element_breakdown?.some(({ element }) => element === '气短')).toBe(false)
  // The chief complaint says 发烧 where the present illness says 发热; the remark on wording has to
  // quote the former.
  expect(evaluation?.normative_writing).toMatchObject({
    comment: expect.stringContaining('“发烧”') as string,
  })
  expect(notificationsOf(LIN)[0]).toMatchObject({
    notification_type: 'medical_record_ai_evaluation_completed',
    extras: { record_id: record?.id },
  })
})

it('says why it takes no record', async () => {
  visit()
  // A single space is a string but trims to nothing. That case is answered with `success: false`
  // and a message, whereas the next two are refused with a status.
  expect(await write({ doc_type: 'admission_record', chief_complaint: ' ' })).toMatchObject({
    success: false,
    message: expect.stringContaining('没有内容') as string,
  })
  expect((await send('/medical/records', { consultation_id: 'visit', doc_type: 'poem' })).status).toBe(400)
  await signIn('13800000002')
  // The type 'x' plays no part: ownership is checked before the type is looked up, so the answer
  // is 403 and not 400.
  expect((await send('/medical/records', { consultation_id: 'visit', doc_type: 'x' })).status).toBe(403)
})

it('drafts a record from the talk alone and names what the talk left out', async () => {
  visit()
  const { emr: draft } = await emr('outpatient_record')
  expect(draft.present_illness).toContain('三天前')
  // Nobody examined the patient, so the field stays empty and 肺部听诊 turns up among the gaps instead
  // of an invented finding.
  expect(draft.physical_examination).toBe('')
  expect(draft.info_gaps).toEqual(expect.arrayContaining(['肺部听诊', '血常规', '气短']))
  expect(draft.info_gaps).not.toContain('药物过敏史')
  await signIn('13800000002')
  // No `doc_type` is needed, since membership and ownership are both checked before it.
  expect((await send('/consultation/member/generate-emr', { consultation_id: 'visit' })).status).toBe(403)
})

it('writes a ward round from what was reported there', async () => {
  const lines = talks.ward_round ?? []
  visit({
    scenario_type: 'ward_round',
    chat_history: lines.map((content) => ({ sender: 'doctor', content, timestamp: '2026-01-05T08:00:00Z' })),
  })
  // The empty `info_gaps` is a strict expectation: one gap too many fails the test.
  const { emr: draft } = await emr('ward_round_record')
  expect(draft).toMatchObject({
    case_characteristics: expect.stringContaining('右下肺语颤增强') as string,
    diagnosis_basis: expect.stringContaining('肺结核') as string,
    treatment_plan: expect.stringContaining('头孢曲松') as string,
    info_gaps: [],
  })
})

it('keeps a hidden illness out of draft, checklist and evaluation until the verdict', async () => {
  const coach = () => call<CoachReply>('/consultation/coach', { consultationId: 'visit' })
  // 'auto_ended' is the state in between: the talk is over, so a draft may be generated, but the
  // blind case is not resolved yet.
  visit({ disease_mode: 'blind', status: 'auto_ended' })
  await write({ doc_type: 'communication_record', condition: '病情告知' })
  // Gathers the places where the disease could slip out and searches them as one string, so that
  // its name is found at any depth.
  const seen = [await emr('outpatient_record'), await coach(), writtenRecords.all().at(-1)?.heading]
  expect(JSON.stringify(seen)).not.toContain('肺炎')
  // Only the status changes, which shows that it alone lifts the secrecy.
  consultations.change('visit', (one) => (one.status = 'ended'))
  const { case_elements } = await coach()
  expect(case_elements?.find(({ element }) => element === '诊断')?.keywords).toContain(pneumonia.disease)
})

it('has a record for every state of an evaluation, with the opinions that its notices speak of', async () => {
  const { data } = await call<{ data: { records: MedicalRecord[] } }>(
    `/medical/records?doctor_id=${LIN}&page=1&page_size=50`,
  )
  // Counts distinct states, so several records may share one, but each of the seven needs an
  // example within the first fifty.
  expect(new Set(data.records.map(({ evaluation_status }) => evaluation_status)).size).toBe(7)
  // A notice whose record is missing would lead its reader to a 404.
  for (const { extras, notification_type: type } of notificationsOf(LIN))
    if (type.startsWith('medical_record'))
      expect(data.records.map(({ id }) => id)).toContain(extras.record_id)
})

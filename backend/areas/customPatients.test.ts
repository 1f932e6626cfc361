/*
 * Takes patients that members make up through whole consultations: creating them, talking,
 * examining, ending and scoring. make and start go through the HTTP routes as a page would, and
 * the tests look into the model where a reply does not show enough. Each test begins signed in as
 * the same member, whose id start sends as doctorId.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { CustomPatientList, CustomPatientReply, GrowthCurveReply } from '@/api/consultation'
import { caseOf, consultationById } from '../model/consultations'
import { customPatients } from '../model/customPatients'
import { wishesIn } from '../seed/cases/general'
import { newCustomPatient } from '../seed/customPatients'
import { departments } from '../seed/departments'
import { SCENARIOS } from '../simulator/scenarios'
import { backend } from '../testing'

const { call, send, signIn } = backend()
beforeEach(() => signIn('13800000001'))

/**
 * The default name holds half-width brackets, a dot and a star, characters with a meaning in
 * regular expressions; the first test expects them stored full-width. fields can override any
 * default.
 */
const make = async (fields: object = {}) => {
  const request = { disease_name: '自发性气胸(左侧).*', department: '呼吸内科', ...fields }
  const { patient } = await call<CustomPatientReply>('/consultation/member/custom-patient', request)
  return patient!
}

/**
 * The patient is sent along whole, so its id leads the server to the custom case.
 */
async function start(patient: Awaited<ReturnType<typeof make>>, fields: object = {}) {
  const { consultationId } = await call<{ consultationId: string }>('/consultation/start', {
    doctorId: 'u1001',
    department: patient.department,
    symptom: patient.disease_name,
    mode: 'text',
    patientInfo: patient,
    ...fields,
  })
  return { consultationId }
}

it('scores a talk with a custom patient, forms included, also when the patient was deleted meanwhile', async () => {
  const patient = await make({ extra_requirement: '老年男性，合并糖尿病' })
  expect(patient.disease_name).toBe('自发性气胸（左侧）．＊')
  expect(patient.gender).toBe('男')
  expect(Number(patient.age)).toBeGreaterThanOrEqual(66)
  const talk = await start(patient)
  const say = async (message: string) =>
    (await call<{ reply: string }>('/consultation/reply', { ...talk, message })).reply
  expect(await say('咳嗽什么时候开始的？')).toContain('五天')
  expect(await say('有糖尿病吗？')).toMatch(/有糖尿病|七八年/)
  // Deleted in the middle of the talk: examination, scale, orders, ending and scoring must still
  // work afterwards.
  await call(`/consultation/member/custom-patient/${patient.id}`, {}, 'DELETE')
  await call('/consultation/exam', { ...talk, type: 'physical', items: ['肺部听诊'] })
  await call('/consultation/scale', { ...talk, scale_id: 'nrs', answers: [6] })
  await call('/consultation/orders', { ...talk, medications: [], treatments: ['吸氧'] })
  await call('/consultation/end', talk)
  // Scoring runs after the reply to the ending, so the score has to be waited for.
  await vi.waitFor(() => expect(consultationById(talk.consultationId)?.ai_score).toBeGreaterThan(0), 30_000)
  const { growth } = await call<GrowthCurveReply>('/consultation/member/growth-curve')
  expect(growth?.points?.at(-1)?.score).toBe(consultationById(talk.consultationId)?.ai_score)
}, 60_000)

it('plays every department and every scene', async () => {
  const scenes = SCENARIOS.map(({ key }) => key)
  // The extra name is no known department and leaves its bracket open. Scenes are dealt out in
  // turn, so a department meets one scene, not every pairing: with three scenes, index 4 gets the
  // second.
  for (const [index, { name }] of [...departments, { name: '（自己写的' }].entries()) {
    // Added straight to the table, so these names skip the route that creates patients.
    const row = customPatients.add(
      newCustomPatient({ id: `any${index}`, department: name, disease_name: '罕见病' }),
    )
    const { patient } = await call<CustomPatientReply>(`/consultation/member/custom-patient/${row.id}`)
    const talk = await start(patient!, { scenarioType: scenes[index % scenes.length] })
    const answer = await send('/consultation/reply', { ...talk, message: '您好，哪里不舒服？诊断是罕见病。' })
    // The name stands beside the status so that a failure tells which department broke.
    expect([name, answer.status]).toEqual([name, 200])
  }
}, 60_000)

it('takes the written case of an illness that has one', async () => {
  const talk = await start(await make({ disease_name: '急性阑尾炎', department: '外科' }))
  // A complaint about the right lower abdomen shows that the written case was taken.
  expect(caseOf(consultationById(talk.consultationId)!).complaint).toContain('右下腹')
})

it('is for members, and everybody sees only their own', async () => {
  const { id } = await make()
  await signIn('13800000002')
  const refused = await send('/consultation/member/custom-patient', {
    disease_name: '痛风',
    department: '内科',
  })
  // Making a patient needs membership, hence 403 with a code. Deleting somebody else's gives 404,
  // as if it did not exist.
  expect([refused.status, await refused.json()]).toMatchObject([403, { detail: { code: 'VIP_REQUIRED' } }])
  expect((await send(`/consultation/member/custom-patient/${id}`, {}, 'DELETE')).status).toBe(404)
  await signIn('13800000001')
  const { items } = await call<CustomPatientList>('/consultation/member/custom-patients')
  expect(items?.[0]?.id).toBe(id)
})

it('leaves out what a wish denies', () => {
  expect(wishesIn('老年患者、合并糖尿病，无高血压，不吸烟').matters).toHaveProperty('diabetes')
  // Blood pressure and smoking are both denied in the wish, so diabetes must be the only key.
  expect(Object.keys(wishesIn('老年患者、合并糖尿病，无高血压，不吸烟').matters ?? {})).toEqual(['diabetes'])
})

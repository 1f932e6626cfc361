/*
 * Plays whole consultations through the routes: blind talks, broken streams, emergencies, time
 * keeping, access and old records. The tests sign in afresh and mostly start a talk through the
 * helper; where a special past is needed, they put their own consultation in through the control
 * route.
 */
import { beforeEach, expect, it } from 'vitest'
import { newConsultation } from '../seed/consultations'
import { consultationIds } from '../seed/ids'
import { backend } from '../testing'

const { call, send, signIn } = backend()
beforeEach(() => signIn('13800000001'))

async function start(fields: object) {
  const request = { doctorId: 'u1001', department: '外科', symptom: '急性阑尾炎', mode: 'text', ...fields }
  const { consultationId } = await call('/consultation/start', request)
  return { consultationId }
}

it('never names a hidden illness before the verdict, and judges it once', async () => {
  const talk = await start({ diseaseMode: 'blind', scenarioType: 'admission_intake' })
  // The calls run one after another, as the array is filled in order. The last one ends the talk
  // with a blank diagnosis, which must fail and leave the talk open for the real verdict.
  const seen = [
    await call('/consultation/coach', talk),
    await call('/consultation/reply', { ...talk, message: '您好，哪里不舒服？' }),
    await call('/consultation/exam', { ...talk, type: 'imaging', items: ['腹部超声', '腹部CT'] }),
    await call('/consultation/end', { ...talk, user_diagnosis: ' ' }),
  ]
  // Searches the full replies, so the name may not slip out in any field, not even in the findings
  // of an examination.
  expect(JSON.stringify(seen)).not.toContain('阑尾炎')
  expect(seen[0]).toMatchObject({ has_checklist: false })
  expect(seen[3]).toMatchObject({ success: false })
  const end = (user_diagnosis: string) => call('/consultation/end', { ...talk, user_diagnosis })
  // The name need not match the case's own wording, 急性阑尾炎, to count as correct.
  expect(await end('化脓性阑尾炎')).toMatchObject({ success: true, diagnosis_correct: true })
  // A second ending with a wrong illness repeats the first verdict instead of judging again.
  expect(await end('胃炎')).toMatchObject({ success: true, diagnosis_correct: true })
})

it('hears a line once when its answer broke off and was asked for again', async () => {
  const talk = await start({})
  await call('/__control/fault', { path: '/consultation/reply/stream', times: 1, cutAfter: 2 })
  const line = { ...talk, message: '什么时候开始疼的？' }
  // Reading the broken stream may throw, and that is expected here; what counts is the state it
  // leaves behind.
  await (await send('/consultation/reply/stream', line)).text().catch(() => '')
  expect(await call('/consultation/reply', line)).toMatchObject({
    reply: expect.stringMatching(/^昨天/) as string,
  })
  const { data } = (await call(`/consultation/detail/${String(talk.consultationId)}`)) as {
    data: { chat_history: Array<{ sender: string }> }
  }
  // The doctor's line was sent twice, once to the stream and once to the plain route, but stands
  // once between the opening line and the answer.
  expect(data.chat_history.map(({ sender }) => sender)).toEqual(['patient', 'doctor', 'patient'])
})

it('examines an emergency as it is at that moment', async () => {
  const talk = await start({ symptom: '急性心肌梗死', department: '心内科', scenarioType: 'emergency' })
  // As JSON the reply is a single line with its line breaks escaped, so the dot in the first
  // pattern can reach from the blood pressure to the consciousness.
  const look = async () =>
    JSON.stringify(await call('/consultation/exam', { ...talk, type: 'physical', items: ['血压', '意识'] }))
  expect(await look()).toMatch(/测不出.*意识丧失/)
  // The shock changes the patient's state, so the same examination must now give a measurable
  // pressure.
  await call('/consultation/reply', { ...talk, message: '除颤，双相 200 焦耳！' })
  expect(await look()).toMatch(/86\/52/)
})

it('counts the time somebody was at it, and of a pause only five minutes', async () => {
  // Hides the start helper within this test. A day back leaves a long gap between the last line
  // and the end.
  const start = Date.now() - 24 * 3_600_000
  const line = (seconds: number, sender: 'doctor' | 'patient') => ({
    sender,
    content: '',
    timestamp: new Date(start + seconds * 1000).toISOString(),
  })
  await call('/__control/world', {
    consultations: [
      newConsultation({
        id: 'paused',
        status: 'in_progress',
        start_time: new Date(start).toISOString(),
        chat_history: [line(20, 'doctor'), line(25, 'patient')],
      }),
    ],
  })
  await call('/consultation/end', { consultationId: 'paused' })
  // The lines reach 25 seconds, and the day-long gap after them counts as 300, which makes 325.
  expect(await call('/consultation/stats/paused')).toMatchObject({ duration: 325 })
})

it('keeps records to their owner', async () => {
  // Replaces the sign-in from beforeEach; the paths belong to somebody else, whose id is u1001.
  await signIn('guest')
  for (const path of ['/detail/c101', '/evaluations/c101', '/history/u1001'])
    expect((await send(`/consultation${path}`)).status).toBe(403)
})

it('has a scored record behind every notification about one', async () => {
  for (const id of consultationIds)
    expect(await call(`/consultation/detail/${id}`)).toMatchObject({
      data: { status: 'ended', ai_score: expect.any(Number) as number },
    })
})

it('shows a record whose case has gone, and counts whatever names there are', async () => {
  // The disease has no case, and the department is the one name that a plain object would take as
  // its prototype rather than as a key.
  await call('/__control/world', {
    consultations: [
      newConsultation({ id: 'old', status: 'ended', disease_id: 'gone', department: '__proto__' }),
    ],
  })
  expect(await call('/consultation/history/u1001')).toMatchObject({ data: [{ id: 'old', message_count: 1 }] })
  const { data } = await call<{ data: { by_department: object } }>('/consultation/statistics/u1001')
  // Had the count been assigned on an ordinary object, the key would be missing here.
  expect(Object.keys(data.by_department)).toEqual(['__proto__'])
})

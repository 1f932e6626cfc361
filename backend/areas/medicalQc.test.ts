// @vitest-environment node
import { beforeEach, expect, it, vi } from 'vitest'
import { unfold } from '../model/qcRecords'
import { ureter } from '../seed/records/ureter'

// The variable is set before the app is loaded, and the app is imported with await for that
// reason: a plain import would run before this line, and modules that read the variable while
// loading would miss it.
vi.stubEnv('LOCAL_CONTROL', '1')
const { app } = await import('../core/app')
const { openWorld } = await import('../core/world')

/**
 * One loose shape for the replies of all routes. It is cast and not checked, so a field may be
 * missing at run time even where it isn't marked optional.
 */
interface Reply {
  success?: boolean
  detail?: unknown
  session: { id: string; status: string; score: number | null; hit_count: number; gold_count: number }
  annotations: unknown[]
  resumed?: boolean
  report?: { matched: { rule_code: string }[]; missed: unknown[] }
  items: { id: string; my: { resume_session_id: string | null; best_score: number | null } }[]
  access: { allowed: boolean; source: string }
}

const MEMBER = '13800000001'
const STUDENT = '13800000002'
/**
 * Whoever is signed in lives here: signIn sets it and send adds it to every request, so a test
 * changes person by signing in again.
 */
let headers: Record<string, string> = {}

/**
 * The status code isn't looked at. A refusal is told by the detail in its body, which is why the
 * tests below look for that property.
 */
async function send(method: string, path: string, body?: object) {
  const reply = await app.request(path, {
    method,
    headers: { 'Content-Type': 'application/json', ...headers },
    body: body && JSON.stringify(body),
  })
  return (await reply.json()) as Reply
}
const qc = (method: string, path: string, body?: object) => send(method, `/api/exams/medical-qc${path}`, body)
const start = (record: string) => qc('POST', `/sessions?record_id=${record}`)

async function signIn(phone: string) {
  // Emptied first, so that the sign-in isn't sent in the name of the person before.
  headers = {}
  const { user, loginToken } = (await send('POST', '/__control/session', { phone })) as unknown as {
    user: { id: string }
    loginToken: string
  }
  headers = { 'X-User-ID': user.id, 'X-Login-Token': loginToken }
}

/**
 * The test unfolds the same record that the app serves, so it knows the hidden defects and where
 * they lie without asking the app.
 */
const { documents, defects } = unfold(ureter)
const dose = defects.find(({ rule }) => rule === 'S02')!
const [place] = dose.places
/**
 * A single mark, set exactly on the first place of the S02 defect. The record has six defects, so
 * this gives one hit and five missed.
 */
const marks = [
  {
    id: 'ann_1',
    rule_code: 'S02',
    anchor: { level: 'span', document_id: place!.document, block_id: place!.block, span: place!.span },
  },
]

beforeEach(async () => {
  vi.spyOn(console, 'log').mockReturnValue()
  // The world is opened before the sign-in, so that the session is made in the world that the test
  // goes on to use.
  openWorld(null)
  await signIn(MEMBER)
})

it('keeps the hidden defects to itself until it has graded', async () => {
  const begun = await start(ureter.id)
  // Gathers what a person can see before grading: the new session, the list of records and the
  // session fetched again.
  const seen = JSON.stringify([
    begun,
    await qc('GET', '/records'),
    await qc('GET', `/sessions/${begun.session.id}`),
  ])
  for (const { why } of defects) expect(seen).not.toContain(why)
  // Shows that the record's text did arrive; without this, the checks for absence would also pass
  // on an empty reply.
  expect(seen).toContain(documents[0]!.blocks[1]!.text)
  // The quotes make this look for names of fields, so the same words within a text do no harm.
  expect(seen).not.toMatch(/"(planted|places|why|critical|near|marks)"/)

  const { report } = await qc('POST', `/sessions/${begun.session.id}/submit`, { annotations: marks })
  expect(report?.matched.map(({ rule_code }) => rule_code)).toEqual(['S02'])
  expect(report?.missed).toHaveLength(5)
  // Once graded, the reasons are meant to be seen, also that of a defect that was missed.
  expect(JSON.stringify(report)).toContain(defects.find(({ rule }) => rule === 'S03')!.why)
})

it('gives back the unfinished session with its marks, and grades once', async () => {
  const { session, resumed } = await start(ureter.id)
  expect(resumed).toBe(false)
  await qc('PUT', `/sessions/${session.id}`, { annotations: marks })
  // Starting the same record again must find the open session with the saved draft, not make a
  // second one.
  expect(await start(ureter.id)).toMatchObject({
    resumed: true,
    session: { id: session.id },
    annotations: marks,
  })

  const graded = await qc('POST', `/sessions/${session.id}/submit`, {
    annotations: marks,
    duration_seconds: 61.4,
  })
  expect(graded.session).toMatchObject({
    status: 'submitted',
    hit_count: 1,
    gold_count: 6,
    duration_seconds: 61,
  })
  // a draft that was still on its way
  expect(await qc('PUT', `/sessions/${session.id}`, { annotations: [] })).toHaveProperty('detail')
  expect(await qc('POST', `/sessions/${session.id}/submit`, { annotations: [] })).toHaveProperty('detail')
  expect(await qc('GET', `/sessions/${session.id}`)).toMatchObject({
    annotations: marks,
    report: graded.report,
  })
  // A graded session is no longer open, so the next start makes a new one.
  expect((await start(ureter.id)).session.id).not.toBe(session.id)
})

it('lets others practise one record a day and go on with it', async () => {
  await signIn(STUDENT)
  // The refusal for a hard record comes before the quota is touched, so the one free record of the
  // day is still there for the next line.
  expect(await start('qr106')).toMatchObject({ detail: { code: 'VIP_REQUIRED' } })
  const { session } = await start(ureter.id)
  expect((await qc('GET', '/records')).access).toMatchObject({ allowed: false, source: 'free_exhausted' })
  // The membership page must tell the same about the quota as the records page.
  expect(await send('GET', '/api/membership/access')).toMatchObject({
    data: { is_vip: false, privileges: { medical_qc_practice: { remaining: 0, source: 'free_exhausted' } } },
  })
  expect(await start('qr102')).toMatchObject({ detail: { code: 'QUOTA_EXCEEDED' } })
  // The quota is used up, yet the open session goes on, because resuming is decided before the
  // quota is asked.
  expect(await start(ureter.id)).toMatchObject({ resumed: true, session: { id: session.id } })

  // Membership opens records, not other people's sessions: reading and changing this one are both
  // refused.
  await signIn(MEMBER)
  expect(await qc('GET', `/sessions/${session.id}`)).toHaveProperty('detail')
  expect(await qc('PUT', `/sessions/${session.id}`, { annotations: [] })).toHaveProperty('detail')
})

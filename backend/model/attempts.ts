import { randomUUID } from 'node:crypto'
import type { Context } from 'hono'
import type { AssessmentSection as ShownSection, SectionData } from '@/api/assessment'
import { after, MINUTE, nextId, now, onDue, refuse, signedIn, table, type Person } from '../core'
import { seedAssessmentRecords } from '../seed/assessmentAttempts'
import {
  assessmentRecord,
  seedAssessments,
  type Assessment,
  type AssessmentRecord,
  type AssessmentSection,
} from '../seed/assessments'
import { diseaseOf, patientShown } from './assessedPatients'

export const assessments = table<Assessment>('assessments', seedAssessments, { version: 2 })
export const attempts = table<AssessmentRecord>('assessmentRecords', seedAssessmentRecords, {
  version: 3,
  // grades came later
  upgrade: (old, version) => (version === 2 ? assessmentRecord(old as AssessmentRecord) : null),
})

/** An assessment of the caller's own organisation. */
export function assessmentFor(c: Context, person = signedIn(c)) {
  const assessment = assessments.get(c.req.param('id')) ?? refuse(404, '考核不存在')
  return assessment.organization_id === person.organization_id
    ? assessment
    : refuse(403, '该考核没有分配给您')
}

/** The phones' clocks differ a little, and the last answers are still on their way. */
export const GRACE = MINUTE
const COLLECT = 'assessment-collect'

export const attemptOf = (assessment: Assessment, { id }: Pick<Person, 'id'>) =>
  attempts.all().find((one) => one.assessment_id === assessment.id && one.user_id === id)

export const isOpen = ({ status }: AssessmentRecord) =>
  status === 'in_progress' || status === 'pending_verification'

/** How long a device may be silent before another one can go on. */
const SILENCE = 2 * MINUTE

export const heldElsewhere = ({ device_id, seen_at }: AssessmentRecord, device: string) =>
  Boolean(device_id) && device_id !== device && Date.now() - Date.parse(seen_at) < SILENCE

/** Lets a device into an attempt; one that was in it before keeps its token. */
export function admit(assessment: Assessment, person: Person, device: string, verified = false) {
  const before =
    attemptOf(assessment, person) ??
    attempts.add(assessmentRecord({ id: nextId('ar'), assessment_id: assessment.id, user_id: person.id }))
  const phone_verified = verified || before.phone_verified
  const waits = Boolean(assessment.phone_verify) && !phone_verified
  if (!before.joined_at)
    after(Math.max(0, Date.parse(assessment.end_time) + GRACE - Date.now()), COLLECT, before.id)
  return attempts.change(before.id, (one) =>
    Object.assign(one, {
      phone_verified,
      status: waits ? 'pending_verification' : 'in_progress',
      joined_at: waits ? one.joined_at : (one.joined_at ?? now()),
      token: one.token && one.device_id === device ? one.token : randomUUID(),
      device_id: device,
      seen_at: now(),
    }),
  )
}

const submitted = new Set<(id: string) => void>()
/** Told of every attempt that was handed in. */
export const onSubmitted = (listener: (id: string) => void) => void submitted.add(listener)

export function handIn(id: string, remark: AssessmentRecord['remark'] = null) {
  const done = attempts.change(id, (one) =>
    Object.assign(one, { status: 'submitted', submitted_at: now(), remark, token: '' }),
  )
  submitted.forEach((listener) => listener(id))
  return done
}

// whoever never came back is collected as well
onDue<string>(COLLECT, (id) => {
  const left = attempts.get(id)
  if (left && isOpen(left)) handIn(id)
})

/** The same for an attempt that nobody set a clock for. */
export const collectLate = ({ end_time }: Assessment, attempt?: AssessmentRecord) =>
  attempt?.status === 'in_progress' && Date.parse(end_time) + GRACE < Date.now()
    ? handIn(attempt.id)
    : attempt

/** A section without what would tell the answers; the disease only once it may be `known`. */
export function shownSection(
  { qc_record: _record, paper: _paper, ...section }: AssessmentSection,
  known?: string,
): ShownSection {
  const patient = patientShown(section.patient_id)
  if (!patient) return section
  const disease_name = section.scenario_meta?.disease_disclosed ? diseaseOf(section) : known
  return {
    ...section,
    patient_id: patient.id,
    patient_info: { ...patient, ...(disease_name && { disease_name }) },
  }
}

/** What the client reads of an attempt. */
export const shownAttempt = (
  { id, assessment_id, status, joined_at, sections_data, token }: AssessmentRecord,
  { anti_cheat_config }: Assessment,
) => ({
  id,
  assessment_id,
  status,
  joined_at,
  sections_data,
  anti_cheat_config,
  exam_session_token: token,
})

const isData = (value: unknown): value is SectionData =>
  typeof value === 'object' && value !== null && typeof (value as SectionData).type === 'string'

/** Puts the answers that have come to those that are there. Unknown sections and foreign kinds are left out. */
export function mergeAnswers(attempt: AssessmentRecord, { sections }: Assessment, given: unknown) {
  const fresh = Object.entries((given ?? {}) as Record<string, unknown>).flatMap(([key, data]) => {
    const section = sections.find(({ id }) => id === key)
    return isData(data) && section?.type === data.type ? [[key, data] as const] : []
  })
  return attempts.change(attempt.id, (one) => {
    one.seen_at = now()
    for (const [key, data] of fresh) one.sections_data[key] = data
  })
}

/** Diseases that may be named: those of finished talks. */
export const revealed = ({ sections_data }: AssessmentRecord, { sections }: Assessment) =>
  Object.fromEntries(
    sections.flatMap((section) => {
      const name =
        section.type === 'consultation' && sections_data[section.id]?.completed && diseaseOf(section)
      return name ? [[section.id, name]] : []
    }),
  )

/*
 * Lets people look for defects in teaching records and grades what they mark. A session begins or
 * is resumed in begin, takes drafts while it has no report, and is closed when submit stores one;
 * from then on running refuses every change. Whether a report exists is thus the state of a
 * session, and status, score and counts are worked out from it. The defects stay out of the
 * ordinary replies: records leave through shownRecord, and the missed ones are named in the report
 * alone.
 */
import type { Context, Hono } from 'hono'
import type {
  QcAnnotation,
  QcDone,
  QcOverview,
  QcRecordClasses,
  QcRecordList,
  QcSessionList,
  QcSessionPayload,
} from '@/api/medicalQc'
import { isMember, midnight, mine, nextId, paged, refuse, reply, signedIn, type Person } from '../core'
import { finished } from '../model/credits'
import { privilege } from '../model/privileges'
import { grade } from '../model/qcGrading'
import { qcCatalogue, shownRecord } from '../model/qcRecords'
import { sessions, sessionsOf, type QcSession } from '../model/qcSessions'
import { teachingRecords } from '../seed/records'
import { DOCUMENT_TYPES, RECORD_CLASSES, type TeachingRecord } from '../seed/records/record'
import { DIMENSIONS } from '../seed/records/rules'

const PASS = 60
const FREE_RECORDS_A_DAY = 1
const PRIVILEGE = 'medical_qc_practice'

const recordOf = (id: unknown) =>
  teachingRecords.find((record) => record.id === id) ?? refuse(404, '这份病案已下架')
/**
 * An empty list would give 0 / 0, which is NaN, so the callers check the length first.
 */
const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

const factsOf = ({ record_class, department, disease, minutes }: TeachingRecord) => ({
  record_class_name: RECORD_CLASSES[record_class],
  department,
  disease_name: disease,
  time_limit_minutes: minutes,
})

/**
 * Leaves out the marks, the owner and the full report, and puts the figures drawn from the report
 * in their place. One matched and five missed give hit_count 1 and gold_count 6. Before grading
 * gold_count is 0 and passed is false, whatever the record holds.
 */
function shownSession({ report, annotations: _own, user_id: _owner, ...session }: QcSession) {
  const record = recordOf(session.record_id)
  const found = report?.matched.length ?? 0
  return {
    ...session,
    ...factsOf(record),
    record_title: record.title,
    status: report ? 'submitted' : 'in_progress',
    score: report?.score ?? null,
    passed: (report?.score ?? 0) >= PASS,
    hit_count: found,
    gold_count: report ? found + report.missed.length : 0,
  }
}

const payload = (session: QcSession) => ({
  success: true,
  session: shownSession(session),
  record: shownRecord(recordOf(session.record_id)),
  ...qcCatalogue,
  annotations: session.annotations,
  ...(session.report && { report: session.report }),
})

/**
 * Takes all sessions of the person and picks those of this record. Open sessions count as attempts
 * but have no score, so best_score stays null until one has been graded.
 */
function summary(record: TeachingRecord, own: QcSession[]) {
  const { documents, stats, title } = shownRecord(record)
  const attempts = own.filter(({ record_id }) => record_id === record.id)
  const scores = attempts.flatMap(({ report }) => (report ? [report.score] : []))
  return {
    id: record.id,
    title,
    ...factsOf(record),
    difficulty: record.difficulty,
    document_count: documents.length,
    word_count: documents.flatMap(({ blocks }) => blocks).reduce((sum, { text }) => sum + text.length, 0),
    defect_count: stats.defect_count ?? null,
    document_types: [...new Set(record.documents.map(({ type }) => DOCUMENT_TYPES[type]))],
    my: {
      best_score: scores.length ? Math.max(...scores) : null,
      resume_session_id: attempts.find(({ report }) => !report)?.id ?? null,
      attempts: attempts.length,
    },
  }
}

/** Members practise without limit, everybody else on a few records a day. */
const accessOf = privilege(PRIVILEGE, {
  free: FREE_RECORDS_A_DAY,
  // Counts the sessions begun since midnight, graded or not, so the free record is used up by
  // starting and not by handing in.
  used: (id) => sessionsOf(id).filter(({ started_at }) => Date.parse(started_at) >= midnight()).length,
})

function begin(person: Person, record: TeachingRecord) {
  // Looked for before any check, so an unfinished session can be resumed when the quota is used up
  // or the membership has ended.
  const open = sessionsOf(person.id).find(({ record_id, report }) => record_id === record.id && !report)
  if (open) return { ...payload(open), resumed: true }
  // There is no return here or in the next check: both rely on refuse to break off the call, or
  // the session below would be added anyway.
  if (record.difficulty === 'hard' && !isMember(person))
    refuse.vip('病历质控', PRIVILEGE, '进阶病案为会员专享，开通会员后可练习全部病案')
  if (!accessOf(person).allowed) refuse.quota('今天的免费质控练习已用完，开通会员可无限次练习', PRIVILEGE)
  const now = new Date().toISOString()
  const session = sessions.add({
    id: nextId('qs'),
    user_id: person.id,
    record_id: record.id,
    annotations: [],
    started_at: now,
    updated_at: now,
    submitted_at: null,
    duration_seconds: 0,
    report: null,
  })
  return { ...payload(session), resumed: false }
}

function own(c: Context) {
  // A guest is refused here, before the id is looked up, and learns nothing about which sessions
  // exist.
  signedIn(c)
  const session = sessions.get(c.req.param('id')) ?? refuse(404, '练习不存在或已删除')
  mine(c, session.user_id)
  return session
}
/** A session that can still be changed; a draft that comes late doesn't touch a graded one. */
function running(c: Context) {
  const session = own(c)
  return session.report ? refuse(409, '这次练习已经交卷') : session
}

/**
 * The null check is needed because typeof null is "object" too. A null or a plain number in the
 * list has no anchor and fails as well.
 */
const isMark = (one: unknown): one is QcAnnotation =>
  typeof (one as QcAnnotation | null)?.anchor === 'object' && (one as QcAnnotation).anchor !== null
/**
 * One bad mark refuses the whole list, while an empty list is valid and stands for a record
 * without any marks.
 */
const readMarks = (annotations: unknown) =>
  Array.isArray(annotations) && annotations.every(isMark) ? annotations : refuse.invalid('annotations')

/** Quality control of teaching records: records, attempts and their grading. */
export default function medicalQc(api: Hono) {
  const base = '/exams/medical-qc'

  api.get(`${base}/record-classes`, (c) => {
    signedIn(c)
    // Just the classes that have a record are offered, so a filter never leads to an empty list.
    const used = new Set(teachingRecords.map(({ record_class }) => record_class))
    return reply<QcRecordClasses>(c, {
      success: true,
      items: [...used].map((code) => ({ code, name: RECORD_CLASSES[code] })),
    })
  })

  api.get(`${base}/records`, (c) => {
    const person = signedIn(c)
    const wanted = c.req.query('record_class')
    const found = teachingRecords.filter(({ record_class }) => !wanted || record_class === wanted)
    const { items, ...page } = paged(c, found)
    const attempts = sessionsOf(person.id)
    return reply<QcRecordList>(c, {
      success: true,
      items: items.map((record) => summary(record, attempts)),
      ...page,
      access: accessOf(person),
    })
  })

  api.get(`${base}/overview`, (c) => {
    // Open sessions have no report and are left out, so all figures here rest on graded ones.
    const reports = sessionsOf(signedIn(c).id).flatMap(({ report }) => (report ? [report] : []))
    // Averages the rate of each dimension over the reports that have a score for it; rates of 50
    // and 100 give 75. A dimension without a score is left out and not taken as 0, which would
    // make it the weakest.
    const rates = DIMENSIONS.flatMap(({ code }) => {
      const own = reports.flatMap(({ dimension_scores: { [code]: score } }) => (score ? [score.rate] : []))
      return own.length ? [{ code, rate: average(own) }] : []
    })
    // Sorting is stable, so of two equal rates the one listed first in DIMENSIONS wins. Without
    // any rates this is undefined, and a lowest rate of 100 means that nothing is weak; both give
    // null below.
    const weakest = rates.toSorted((a, b) => a.rate - b.rate)[0]
    return reply<QcOverview>(c, {
      success: true,
      total_sessions: reports.length,
      avg_score: reports.length ? Math.round(average(reports.map(({ score }) => score))) : null,
      hit_rate: reports.length
        ? Math.round(average(reports.map(({ score_detail }) => score_detail.hit_rate)))
        : null,
      weakest_dimension: weakest && weakest.rate < 100 ? weakest.code : null,
    })
  })

  api.get(`${base}/sessions`, (c) => {
    const { items, ...page } = paged(c, sessionsOf(signedIn(c).id))
    return reply<QcSessionList>(c, { success: true, items: items.map(shownSession), ...page })
  })
  api.post(`${base}/sessions`, (c) =>
    reply<QcSessionPayload>(c, begin(signedIn(c), recordOf(c.req.query('record_id')))),
  )

  api.get(`${base}/sessions/:id`, (c) => reply<QcSessionPayload>(c, payload(own(c))))
  api.put(`${base}/sessions/:id`, async (c) => {
    const { annotations } = await c.req.json<{ annotations?: unknown }>()
    const marks = readMarks(annotations)
    // The check in running comes after the body has been read, with no await between it and the
    // change, so a session graded while the draft was still arriving is noticed.
    sessions.change(running(c).id, (session) => {
      session.annotations = marks
      session.updated_at = new Date().toISOString()
    })
    return reply<QcDone>(c, { success: true })
  })
  api.post(`${base}/sessions/:id/submit`, async (c) => {
    const body = await c.req.json<{ annotations?: unknown; duration_seconds?: unknown }>()
    const marks = readMarks(body.annotations)
    // Refuses a session that has been graded already, so a second submit neither replaces the
    // report nor reaches finished below.
    const { id, record_id } = running(c)
    const graded = sessions.change(id, (session) => {
      session.annotations = marks
      // Rounded to whole seconds and never negative: 61.4 becomes 61, -5 becomes 0, and what isn't
      // a number counts as 0.
      session.duration_seconds = Math.max(0, Math.round(Number(body.duration_seconds) || 0))
      session.submitted_at = session.updated_at = new Date().toISOString()
      // Grades the very marks stored above, so report and annotations belong together. Setting the
      // report is what closes the session.
      session.report = grade(recordOf(record_id), marks)
    })
    finished(graded.user_id, { what: 'medical_qc', id, title: `病历质控 · ${recordOf(record_id).title}` })
    return reply<QcSessionPayload>(c, {
      success: true,
      session: shownSession(graded),
      report: graded.report ?? undefined,
    })
  })
  api.delete(`${base}/sessions/:id`, (c) => {
    // Goes through running, so an open session can be deleted but a graded one stays.
    sessions.remove(running(c).id)
    return reply<QcDone>(c, { success: true })
  })
}

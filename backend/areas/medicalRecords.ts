/*
 * Stores the documents that doctors write about their consultations, has them scored, and drafts
 * documents for members. A submitted record enters `writtenRecords` as pending and is handed to
 * `evaluateLater`; the handler registered through `onEvaluated` later writes the score into the
 * same row and reports it through `finished`. Requests that touch a record or consultation first
 * pass an ownership check in `ownEncounter`, `own` or `ownRecords`. Replies go through `shown` or
 * `listed`, which turn a stored row into the shapes that the client reads.
 */
import type { Context, Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type {
  DocTypes,
  GeneratedEmr,
  MedicalRecord,
  RecordEvaluationItem,
  RecordEvaluations,
  RecordReply,
} from '@/api/medical'
import {
  DAY,
  evaluateLater,
  isMember,
  mine,
  nextId,
  now,
  onEvaluated,
  pageExamples,
  paged,
  pause,
  refuse,
  reply,
  signedIn,
  taskFor,
  whoIsCalling,
} from '../core'
import { consultationById } from '../model/consultations'
import { finished } from '../model/credits'
import { documentType, offeredTypes } from '../model/docTypes'
import { draftRecord } from '../model/recordDraft'
import { isHidden, materialOf } from '../model/recordMaterial'
import { evaluationOf, headingOf } from '../model/recordReading'
import { recordsOf, writtenRecords, type WrittenRecord } from '../model/writtenRecords'
import { consultationIds, medicalRecordIds } from '../seed/ids'

pageExamples({ MedicalCaseDetail: { id: medicalRecordIds[0]! }, StructuredEmr: { id: consultationIds[0]! } })

/**
 * Limits each field on its own, in UTF-16 units as `length` counts them, not the record as a
 * whole.
 */
const LONGEST = 20_000

/** How far the AI has come with a record that it hasn't scored yet. */
function statusOf({ id, status, ai_evaluation }: WrittenRecord) {
  // The stored status counts as soon as it has moved on from 'pending' or an evaluation exists.
  if (status !== 'pending' || ai_evaluation) return status
  // Until then the progress is read from the task and never stored: 'evaluating' becomes
  // 'in_progress', 'failed' becomes 'not_started', and with any other task or none the record
  // stays 'pending'.
  const task = taskFor('medical_record', id)?.status
  return task === 'evaluating' ? 'in_progress' : task === 'failed' ? 'not_started' : status
}

/**
 * Turns a row into a reply without the owner and the raw status. Records with `former` keep their
 * texts nested under `sections`, the others have them flat beside the type.
 */
function shown(record: WrittenRecord): MedicalRecord {
  const { texts, heading, status: _status, read_by, doctor_id: _owner, doc_type, former, ...rest } = record
  const { manual_score: score, manual_comment: comment } = record
  // Later spreads win, so a text whose key equals a column such as `id` can't displace the column.
  // Without a reader, `manual_evaluation` is null.
  return {
    ...(former ? { case_type: former, sections: texts } : { doc_type, ...texts }),
    ...rest,
    preliminary_diagnosis: heading,
    evaluation_status: statusOf(record),
    manual_evaluation: read_by && { score, comment },
  }
}

/**
 * Gives the consultation only to its doctor. `refuse` and `mine` have to end the request by
 * throwing, as nothing here looks at what they return.
 */
function ownEncounter(c: Context, id: unknown) {
  const one = consultationById(id) ?? refuse(404, '对话不存在或已删除')
  mine(c, one.doctor_id)
  return one
}
function own(c: Context) {
  const record = writtenRecords.get(c.req.param('id')) ?? refuse(404, '病历不存在或已删除')
  mine(c, record.doctor_id)
  return record
}
/**
 * The user comes from the query unless a route passes its path parameter; either way `mine` is
 * asked before a record is read.
 */
function ownRecords(c: Context, userId = c.req.query('doctor_id') ?? '') {
  mine(c, userId)
  return recordsOf(userId)
}

/**
 * Merely a cast: a missing dimension stays undefined and doesn't become a zero score.
 */
const scoreOf = (dimension: unknown) => dimension as { score: number; comment: string }

/** The same evaluation under the names that the list of evaluations reads. */
function listed({ id, created_at, ai_score, ai_evaluation }: WrittenRecord): RecordEvaluationItem[] {
  // Returns a list so that `flatMap` drops records that have no evaluation yet.
  const body = ai_evaluation?.evaluation
  if (!body) return []
  return [
    {
      record_id: id,
      score: ai_score,
      created_at,
      evaluation: { total_score: body.total_score },
      evaluation_data: {
        structure: scoreOf(body.structure_completeness),
        terminology: scoreOf(body.normative_writing),
        diagnosis_rationale: scoreOf(body.content_accuracy),
        clinical_relevance: scoreOf(body.clinical_relevance),
        strengths: body.strengths,
        key_issues: body.improvement_suggestions,
      },
    },
  ]
}

/** Documents that trainees write about their encounters, and those that the AI writes for them. */
export default function medicalRecords(api: Hono) {
  api.get('/medical/doc-types', (c) => {
    const id = c.req.query('consultation_id')
    // Without a consultation the whole catalogue is offered; with one, the caller must own it and
    // gets the types of its scenario.
    if (!id) {
      whoIsCalling(c)
      return reply<DocTypes>(c, { success: true, ...offeredTypes() })
    }
    const scenario = ownEncounter(c, id).scenario_type
    return reply<DocTypes>(c, { success: true, ...offeredTypes(scenario), scenario })
  })

  api.post('/medical/records', async (c) => {
    const body = await c.req.json<Record<string, unknown>>()
    const about = ownEncounter(c, body.consultation_id)
    const type = documentType(body.doc_type) ?? refuse(400, '没有这种文书，请重新选择')
    // Reads the fields of this type and nothing else from the body. Each gets a string, so a
    // number or a missing value becomes ''.
    const texts = Object.fromEntries(
      type.fields.map(({ key }) => [key, typeof body[key] === 'string' ? body[key] : '']),
    )
    const long = type.fields.find(({ key }) => (texts[key]?.length ?? 0) > LONGEST)
    if (long) refuse(400, `「${long.label}」太长了，请精简后再提交`)
    // Spaces alone count as empty, and nothing is stored then. Texts that pass are kept untrimmed.
    if (!Object.values(texts).some((text) => text.trim()))
      return reply<RecordReply>(c, { success: false, message: '病历还没有内容，写一些再提交' })
    // Owner and department come from the consultation, not from the body. The duration tolerates
    // bad input: '12.6' becomes 13, while -3 and 'abc' become 0.
    const record = writtenRecords.add({
      id: nextId('mr'),
      doctor_id: about.doctor_id,
      consultation_id: about.id,
      department: about.department,
      doc_type: type.doc_type,
      heading: headingOf(type, texts, about),
      texts,
      duration_seconds: Math.max(0, Math.round(Number(body.duration_seconds) || 0)),
      created_at: now(),
      status: 'pending',
      ai_score: null,
      ai_evaluation: null,
      manual_score: null,
      manual_comment: '',
      read_by: null,
    })
    // Has to follow `add`, because the handler finds the record by its id and gives up without it.
    evaluateLater('medical_record', record.id, record.doctor_id)
    return reply<RecordReply>(c, { success: true, record: shown(record) })
  })

  api.get('/medical/records', (c) => {
    const { items, ...page } = paged(c, ownRecords(c), 10)
    return reply<ApiResult<{ records?: MedicalRecord[] }>>(c, {
      success: true,
      data: { records: items.map(shown), ...page },
    })
  })
  api.get('/medical/records/:id', (c) => reply<RecordReply>(c, { success: true, record: shown(own(c)) }))
  api.delete('/medical/records/:id', (c) => {
    // `own` runs first, so a stranger's request ends before anything is removed. An evaluation
    // still due finds no record later and stops.
    writtenRecords.remove(own(c).id)
    return c.json({ success: true, message: '已删除' })
  })

  api.get('/medical/evaluations', (c) => {
    // Flattened before paging, so that pages hold evaluated records only and don't come out short.
    const { items, ...page } = paged(c, ownRecords(c).flatMap(listed), 10)
    return reply<ApiResult<{ evaluations?: RecordEvaluationItem[] }>>(c, {
      success: true,
      data: { evaluations: items, ...page },
    })
  })
  api.get('/medical/evaluations/record/:id', (c) => {
    const record = own(c)
    const { ai_evaluation, read_by, manual_score: score, manual_comment: comment } = record
    // A failed task counts as 'not_started', so its reader is told that there is no evaluation
    // instead of being asked to wait.
    const waits = ['pending', 'in_progress'].includes(statusOf(record))
    return reply<RecordEvaluations>(c, {
      success: true,
      ai_evaluation,
      manual_evaluation: read_by === 'teacher' ? { score, comment } : null,
      expert_evaluation: read_by === 'expert' ? { score, comment } : null,
      ...(!ai_evaluation && { message: waits ? 'AI 正在评价，稍后再来看看' : '该病历还没有AI评价' }),
    })
  })

  api.get('/medical/count/:userId', (c) =>
    c.json({ success: true, count: ownRecords(c, c.req.param('userId')).length }),
  )
  // A sliding window of seven times 24 hours, not a calendar week.
  api.get('/medical/weekly-count/:userId', (c) =>
    c.json({ success: true, count: writtenSince(c, Date.now() - 7 * DAY) }),
  )

  api.post('/consultation/member/generate-emr', async (c) => {
    const person = signedIn(c)
    const body = await c.req.json<Record<string, unknown>>()
    if (!isMember(person)) return refuse.vip('AI 电子病历', 'structured_emr')
    const about = ownEncounter(c, body.consultation_id)
    const type = documentType(body.doc_type) ?? refuse(400, '没有这种文书，请重新选择')
    // Only a running talk is turned away; one that ended by itself can be drafted from.
    if (about.status === 'in_progress') refuse(400, '对话还没有结束，结束后再生成病历')
    // Comes after the checks, so a refusal is immediate and only a real draft takes its time.
    // `isHidden` then tells the draft whether the disease must stay unnamed.
    await pause(900)
    return reply<{ success: boolean; emr: GeneratedEmr }>(c, {
      success: true,
      emr: draftRecord(type, materialOf(about), isHidden(about)),
    })
  })
}

/**
 * Declared below the routes that use it, which works because they run only after the module has
 * loaded. A date that can't be parsed gives NaN and isn't counted.
 */
const writtenSince = (c: Context, time: number) =>
  ownRecords(c, c.req.param('userId')).filter(({ created_at }) => Date.parse(created_at) >= time).length

onEvaluated('medical_record', (id) => {
  const record = writtenRecords.get(id)
  // The record may have been deleted between submission and evaluation.
  if (!record) return
  const ai_evaluation = evaluationOf(record)
  // A record that somebody has already read goes to 'both_completed' at once, so the manual
  // opinion isn't lost from the status.
  writtenRecords.change(id, (scored) =>
    Object.assign(scored, {
      ai_evaluation,
      ai_score: ai_evaluation?.total_score ?? null,
      status: scored.read_by ? 'both_completed' : 'ai_completed',
    }),
  )
  // A record without a known type still gets a title, from the general word for a medical record.
  const kind = documentType(record.doc_type)?.name ?? '病历'
  finished(record.doctor_id, {
    what: 'medical_record',
    id,
    title: record.heading ? `${kind} · ${record.heading}` : kind,
    score: ai_evaluation?.total_score,
    kind,
  })
})

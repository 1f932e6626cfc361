/*
 * Serves the course of an assessment: reading it, joining, proving a phone number, answering,
 * reporting events and handing in. Joining passes closed and heldElsewhere before admit gives the
 * caller an attempt; if that attempt waits for verification, phone-verify calls admit again once
 * the proof holds. The routes used during the work go through working, which finds the open
 * attempt and tells whether the X-Exam-Session header matches its token; routes about one section
 * reach it through sectionFor. What they share is the stored attempt, changed through
 * attempts.change, mergeAnswers and handIn.
 */
import type { Context, Hono } from 'hono'
import type {
  Assessment as ShownAssessment,
  AssessmentRemark,
  AttemptProofReply,
  AttemptReply,
  EventsReply,
  JoinReply,
  ProctorEvent,
  SaveReply,
  AssessmentAttempt,
} from '@/api/assessment'
import type { ApiResult, ListPage } from '@/api/call'
import type { PhoneCodeReply } from '@/api/user'
import {
  keepFile,
  MINUTE,
  now,
  pageExamples,
  paged,
  pause,
  refuse,
  reply,
  secondsToWait,
  sendSmsCode,
  signedIn,
  smsCodeFault,
} from '../core'
import { guesses } from '../core/guesses'
import { assessedPatient, patientShown } from '../model/assessedPatients'
import {
  admit,
  assessmentFor,
  assessments,
  attemptOf,
  attempts,
  GRACE,
  handIn,
  heldElsewhere,
  isOpen,
  mergeAnswers,
  revealed,
  shownAttempt,
  shownSection,
} from '../model/attempts'
import { qcCatalogue, shownRecord } from '../model/qcRecords'
import type { Assessment, AssessmentRecord } from '../seed/assessments'
import { assessmentIds, assessmentRecordIds } from '../seed/ids'
import { teachingRecords } from '../seed/records'
import { paperQuestions } from '../seed/assessmentPapers'
import { briefing, scenarioOf } from '../simulator/scenarios'
import { readPatient } from '../simulator/people'
import { maskPhone } from './phoneChecks'

pageExamples({
  AssessmentTake: { id: assessmentIds[0]! },
  AssessmentResult: { id: assessmentRecordIds[0]! },
})

/**
 * Sent as a normal reply, so that the page can tell a lost session from other errors by its code.
 * sectionFor refuses with the same code and text instead.
 */
const TAKEN = { success: false, code: 'SESSION_TAKEN', error: '您的账号已在其他设备进入本场考核' }
const PURPOSE = 'assessment'
/**
 * Failures are kept under the person's id, not the assessment's, so wrong codes in one assessment
 * also count in another.
 */
const proofs = guesses('assessment-phone', 5, 30)

const deviceOf = (c: Context) => c.req.header('X-Device-ID') ?? ''

/** Why nobody can join now, or nothing. */
function closed({ status, start_time, end_time }: Assessment, attempt?: AssessmentRecord) {
  // Comes before the status and the clock, so whoever has handed in reads that, even if the
  // assessment has since been cancelled or has ended.
  if (attempt && !isOpen(attempt)) return '您已交卷，不能再次进入本场考核'
  if (status !== 'published') return status === 'cancelled' ? '本场考核已取消' : '本场考核已结束'
  if (Date.now() < Date.parse(start_time)) return '考核尚未开始'
  // whoever was in it comes back to hand in
  const closing = Date.parse(end_time) + (attempt?.joined_at ? GRACE : 0)
  // The closing moment itself is already too late. With an end at 11:00, somebody without a
  // joined_at is turned away from 11:00:00 on, while somebody who has one gets GRACE on top.
  return Date.now() >= closing ? '本场考核已结束' : ''
}

/** The attempt that a device works on, unless another one has taken it. */
function working(c: Context) {
  const person = signedIn(c)
  const assessment = assessmentFor(c, person)
  const attempt = attemptOf(assessment, person)
  if (!attempt || !isOpen(attempt)) return refuse(409, '本场考核已交卷')
  // An attempt without a token counts as taken. Without that test a missing header would equal a
  // missing token, and a device that never got a session would pass. The flag is returned rather
  // than refused here, because callers answer it in different ways.
  const taken = !attempt.token || c.req.header('X-Exam-Session') !== attempt.token
  return { person, assessment, attempt, taken }
}

function sectionFor(c: Context, id: unknown, type: string) {
  const { assessment, taken } = working(c)
  // The type has to match even when an id is given, so a consultation's id cannot open an exam
  // route. Without an id the first section of that type is taken.
  const section = assessment.sections.find((one) => one.type === type && (!id || one.id === id))
  // Stands before the 404, so a device that lost its session hears about that and not about a
  // missing section.
  if (taken) return refuse(403, { code: 'SESSION_TAKEN', message: TAKEN.error })
  return section ?? refuse(404, '没有找到这个环节')
}

const RISKS: Record<string, number> = {
  paste: 10,
  screenshot: 15,
  screen_recording: 30,
  session_taken: 40,
  device_changed: 40,
  visibility_hidden: 5,
  manual_exit: 5,
  fullscreen_exit: 5,
}
/**
 * Both limits belong to the higher level: a paste and a screenshot make 25, still normal, and one
 * visibility_hidden more makes 30, which is mid.
 */
const riskLevel = (score: number) => (score >= 60 ? 'high' : score >= 30 ? 'mid' : 'normal')
/**
 * The score at which the events route hands in by itself, far above the start of the high level;
 * five session_taken events at 40 reach it.
 */
const TOO_MUCH = 200

/** An institution's assessments: joining, answering, handing in. */
export default function area(api: Hono) {
  /** The caller's own attempts. */
  api.get('/assessment/my/list', (c) => {
    const person = signedIn(c)
    const own = attempts
      .all()
      .filter((record) => record.user_id === person.id)
      .map(({ id, assessment_id, status, joined_at, submitted_at, total_score }) => ({
        id,
        assessment_id,
        status,
        joined_at,
        submitted_at,
        total_score,
        assessment_name: assessments.get(assessment_id)?.name,
      }))
    return reply<ApiResult<ListPage<AssessmentAttempt>>>(c, { success: true, data: paged(c, own) })
  })

  api.get('/admin/assessment/patient/:id', (c) => {
    signedIn(c)
    return reply(c, patientShown(c.req.param('id')) ?? refuse(404, '没有找到这位病人'))
  })

  api.get('/assessment/:id', (c) => {
    const person = signedIn(c)
    // phone_verify is taken out so that the spread below cannot send it; join sends it when a
    // proof is due. Sections are taken out because they go through shownSection first.
    const { sections, phone_verify: _private, ...assessment } = assessmentFor(c, person)
    // The rest object above lacks sections and phone_verify, so the full assessment is looked up
    // again for the helpers that need it.
    const whole = assessments.get(assessment.id)!
    const own = attemptOf(whole, person)
    // Maps a section's id to what this attempt may already see of it. Without an attempt the map
    // is empty and shownSection gets undefined.
    const known: Record<string, string> = own ? revealed(own, whole) : {}
    return reply<ShownAssessment>(c, {
      ...assessment,
      sections: sections.map((section) => shownSection(section, known[section.id])),
      user_record: own ? { ...shownAttempt(own, whole), exam_session_token: undefined } : null,
    })
  })

  api.post('/assessment/:id/join', (c) => {
    const person = signedIn(c)
    const assessment = assessmentFor(c, person)
    const before = attemptOf(assessment, person)
    // Both this check and the one for another device come before admit, so a refused call leaves
    // the attempt as it was.
    const error = closed(assessment, before)
    if (error) return reply<JoinReply>(c, { success: false, error })
    if (before && heldElsewhere(before, deviceOf(c))) return reply<JoinReply>(c, TAKEN)
    const attempt = admit(assessment, person, deviceOf(c))
    if (attempt.status === 'pending_verification')
      return reply<JoinReply>(c, {
        success: true,
        require_phone_verification: true,
        phone_verify: assessment.phone_verify,
        masked_phone: maskPhone(person.phone),
      })
    return reply<JoinReply>(c, { success: true, record: shownAttempt(attempt, assessment) })
  })

  api.post('/assessment/:id/phone-verify/send-code', (c) => {
    const person = signedIn(c)
    assessmentFor(c, person)
    const phone = person.phone ?? refuse(400, '您的账号尚未绑定手机号')
    // Read before sending, so that it tells the wait that held when the request came in, not one
    // that this very message may start. It is sent along only with an error.
    const wait_seconds = secondsToWait(phone, PURPOSE)
    const error = sendSmsCode(phone, PURPOSE)
    const masked_phone = maskPhone(phone)
    return reply<PhoneCodeReply>(
      c,
      error ? { success: false, error, wait_seconds } : { success: true, masked_phone },
    )
  })

  api.post('/assessment/:id/phone-verify', async (c) => {
    const person = signedIn(c)
    const assessment = assessmentFor(c, person)
    const { method, code, token } = await c.req.json<Record<string, unknown>>()
    const ended = closed(assessment, attemptOf(assessment, person))
    if (ended) return reply<AttemptProofReply>(c, { success: false, error: ended })
    // Checked before the code is looked at: once the tries are spent, even the right code no
    // longer helps.
    if (proofs.spent(person.id))
      return reply<AttemptProofReply>(c, {
        success: false,
        attempts_exhausted: true,
        error: '认证失败次数过多，请联系监考老师',
      })
    const phone = person.phone ?? refuse(400, '您的账号尚未绑定手机号')
    const error = method === 'jverification' ? !token && '取号凭证无效' : smsCodeFault(phone, PURPOSE, code)
    if (error) {
      proofs.wrong(person.id)
      return reply<AttemptProofReply>(c, { success: false, error })
    }
    // A success clears the count, so earlier slips do not add to later ones.
    proofs.forget(person.id)
    // The last argument tells admit that the proof has been given; join leaves it out.
    const attempt = admit(assessment, person, deviceOf(c), true)
    return reply<AttemptProofReply>(c, { success: true, record: shownAttempt(attempt, assessment) })
  })

  api.post('/assessment/:id/section-entered', async (c) => {
    const { section_id, section_type } = await c.req.json<Record<string, string>>()
    const { id } = sectionFor(c, section_id, section_type ?? '')
    const { attempt } = working(c)
    // The first entry stands: entering a section at 9:10 and again at 9:25 keeps 9:10 and replies
    // with it. With a plain assignment a reload would reset the time.
    const { entered } = attempts.change(attempt.id, (one) => (one.entered[id] ??= now()))
    return reply(c, { success: true, entered_at: entered[id] })
  })

  // a page that is being closed may send a beacon, which is always a POST
  api.on(['PUT', 'POST'], '/assessment/:id/save', async (c) => {
    const { assessment, attempt, taken } = working(c)
    if (taken) return reply<SaveReply>(c, TAKEN)
    const { sections_data } = await c.req.json<Record<string, unknown>>()
    // What is revealed is worked out from the merged attempt that comes back, so an answer in this
    // very save can already count.
    const saved = mergeAnswers(attempt, assessment, sections_data)
    return reply<SaveReply>(c, { success: true, revealed_disease: revealed(saved, assessment) })
  })

  api.post('/assessment/:id/remark/image', async (c) => {
    working(c)
    const { file } = await c.req.parseBody()
    // A text field named file arrives as a string, hence the instanceof. The pattern covers the
    // whole type, so image/svg+xml is refused.
    if (!(file instanceof File) || !/^image\/(png|jpe?g|gif|webp)$/.test(file.type))
      return refuse(400, '只能上传图片')
    const url = keepFile(new Uint8Array(await file.arrayBuffer()), file.type)
    return reply(c, { success: true, data: { url, object_key: url.split('/').at(-1) } })
  })

  api.post('/assessment/:id/submit', async (c) => {
    const { assessment, attempt, taken } = working(c)
    if (taken) return reply<AttemptReply>(c, TAKEN)
    const { remark } = await c.req.json<{ remark?: Partial<AssessmentRemark> }>()
    // Past the end time neither the early-submit rule nor the minimum duration applies; otherwise
    // somebody who joined late could not hand in at all.
    const over = Date.now() >= Date.parse(assessment.end_time)
    // Without a joined_at the time counts as nearly 0 minutes. Joining at 9:00 and submitting at
    // 9:20 gives 20, which a minimum of 30 refuses until the assessment is over.
    const minutes = (Date.now() - Date.parse(attempt.joined_at ?? now())) / MINUTE
    if (!over && !assessment.allow_early_submit)
      return reply<AttemptReply>(c, { success: false, error: '该考核不允许提前交卷' })
    if (!over && minutes < assessment.min_duration_minutes)
      return reply<AttemptReply>(c, {
        success: false,
        error: `本场考核要求至少答题 ${assessment.min_duration_minutes} 分钟`,
      })
    const text = String(remark?.text ?? '').slice(0, 2000)
    const images = Array.isArray(remark?.images) ? remark.images : []
    // A remark with neither text nor images is stored as null instead of an empty object.
    handIn(attempt.id, text || images.length ? { text, images } : null)
    return reply<AttemptReply>(c, { success: true })
  })

  api.post('/assessment/:id/events', async (c) => {
    const { attempt, taken } = working(c)
    if (taken) return reply<EventsReply>(c, TAKEN)
    const { events } = await c.req.json<{ events?: ProctorEvent[] }>()
    // Events after the first 200 of a request are dropped, and anything but a list counts as none.
    const fresh = (Array.isArray(events) ? events : []).slice(0, 200)
    const { risk_score } = attempts.change(attempt.id, (one) => {
      one.events.push(...fresh)
      // The score grows on the stored attempt, so it adds up over requests. A type that RISKS does
      // not list is kept among the events but adds 0.
      for (const { type } of fresh) one.risk_score += RISKS[type] ?? 0
    })
    const auto_submitted = risk_score >= TOO_MUCH
    if (auto_submitted) handIn(attempt.id)
    return reply<EventsReply>(c, {
      success: true,
      risk_score,
      risk_level: riskLevel(risk_score),
      auto_submitted,
    })
  })

  api.post('/assessment/:id/heartbeat', (c) => {
    const { attempt, taken } = working(c)
    // A device that has lost the session must not renew seen_at, or it would pass for the one at
    // work.
    if (!taken) attempts.change(attempt.id, (one) => (one.seen_at = now()))
    return reply(c, taken ? TAKEN : { success: true })
  })

  api.post('/assessment/:id/scenario-context', async (c) => {
    const { section_id } = await c.req.json<Record<string, string>>()
    const section = sectionFor(c, section_id, 'consultation')
    const { file, patient } = assessedPatient(section.patient_id) ?? refuse(404, '没有找到这位病人')
    await pause(1200)
    // readPatient gets a shallow copy, so setting a field on it cannot change the stored patient.
    const person = { ...readPatient(file, { ...patient }, patient.id), today: now() }
    return reply(c, {
      success: true,
      scenario_context: { scenario_briefing: briefing(file, person, scenarioOf(section.scenario_type)) },
    })
  })

  api.get('/assessment/:id/qc-record', (c) => {
    const { qc_record } = sectionFor(c, c.req.query('section_id'), 'medical_qc')
    const record = teachingRecords.find(({ id }) => id === qc_record) ?? refuse(404, '没有找到这份病历')
    const shown = shownRecord(record)
    // Follows from what shownRecord left in: where it gives no defect_count, the page is told not
    // to hint at one.
    const hint_defect_count = shown.stats.defect_count !== undefined
    return reply(c, {
      record: { ...shown, qc_config: { hint_defect_count, total_score: 100 } },
      ...qcCatalogue,
    })
  })

  api.get('/assessment/:id/paper-questions', (c) => {
    const { paper } = sectionFor(c, c.req.query('section_id'), 'exam')
    return reply(c, { questions: paperQuestions(paper) })
  })
}

/*
 * Runs a practice talk between a doctor and a simulated patient over HTTP, from the start through
 * replies and examinations to coaching, ending and scoring. A question becomes a Turn, from which
 * the answer is computed and then written to the stored consultation. In an assessment the page
 * brings the talk itself, so the same steps run without a stored row. The two reply routes share
 * brokenOff: a stream that fails leaves its answer there for the plain route to hand out. Ending
 * stores the result first and queues the evaluation after it; the handler at the bottom then
 * scores the row and reports the score.
 */
import { randomUUID } from 'node:crypto'
import type { Context, Hono } from 'hono'
import type {
  ActionReply,
  CoachReply,
  ConsultationEndReply,
  ConsultationStartReply,
  SpokenReply,
} from '@/api/consultation'
import {
  evaluateLater,
  mine,
  nextId,
  now,
  onEvaluated,
  pause,
  refuse,
  reply,
  signedIn,
  speak,
  sse,
} from '../core'
import { cases } from '../seed/cases'
import { newConsultation } from '../seed/consultations'
import { isDepartment } from '../seed/departments'
import type { CaseFile, Patient } from '../simulator/case'
import { isExamType } from '../simulator/catalogue'
import { inquire, type Line } from '../simulator/coverage'
import { answers, opening, present } from '../simulator/encounter'
import { readPatient } from '../simulator/people'
import { examine } from '../simulator/results'
import { briefing, isIntake, scenarioOf, type ScenarioKey } from '../simulator/scenarios'
import { evaluate } from '../simulator/score'
import { diagnosed } from '../simulator/verdict'
import { assessedPatient } from '../model/assessedPatients'
import {
  activeSeconds,
  caseOf,
  consultationById,
  consultations,
  ensureQuota,
  examsOf,
  guidedStateOf,
  linesOf,
  patientOf,
  type Consultation,
} from '../model/consultations'
import { finished } from '../model/credits'
import { customCase, customPatientOf } from '../model/customPatients'
import { typesFor } from '../model/docTypes'
import { checklist } from '../model/recordGrading'
import { isHidden, materialOf } from '../model/recordMaterial'

type Body = Record<string, unknown>

/** The caller's own consultation, still running. */
export function running(c: Context, id: unknown) {
  // The owner is checked before the status, so somebody else is turned away before learning
  // whether the talk has ended. refuse does not come back, which lets the lines after it use the
  // row without a null check.
  const one = consultationById(id) ?? refuse(404, '对话不存在或已删除')
  mine(c, one.doctor_id)
  return one.status === 'in_progress' ? one : refuse(400, '对话已经结束')
}

/**
 * What is needed to answer one question, whichever way it came in. lines holds what the doctor
 * said earlier, without message itself. consultation is absent in an assessment, and that absence
 * keeps note and brokenOff from storing anything.
 */
interface Turn {
  file: CaseFile
  patient: Patient
  scenario: ScenarioKey
  lines: Line[]
  message: string
  consultation?: Consultation
}

/** In an assessment the page sends the whole talk; nothing of it is kept here. */
export function assessed(c: Context, body: Body): Omit<Turn, 'message'> {
  signedIn(c)
  const { file, patient } = assessedPatient(body.patient_id) ?? refuse(404, '没有找到这位病人')
  // Anything but a list counts as an empty talk.
  const messages = Array.isArray(body.messages)
    ? (body.messages as Array<{ role?: string; content?: string }>)
    : []
  // Only the doctor's side, sent with the role 'user', is kept, because the patient's answers are
  // computed again from these lines.
  const lines = messages.flatMap(({ role, content }) =>
    role === 'user' ? [{ content: String(content ?? '') }] : [],
  )
  return {
    file,
    patient: { ...patient, today: now() },
    scenario: scenarioOf(body.scenario_type).key as ScenarioKey,
    lines,
  }
}

async function turnOf(c: Context): Promise<Turn> {
  const body = await c.req.json<Body>()
  if (body.mode === 'assessment') {
    const turn = assessed(c, body)
    // pop takes the newest question out of turn.lines, so replyTo does not hear it twice: of three
    // user lines, two stay as history and the third becomes the message. A talk without lines, or
    // with an empty last one, is refused.
    const message = turn.lines.pop()?.content
    return message ? { ...turn, message } : refuse.invalid('messages')
  }
  const consultation = running(c, body.consultationId)
  const message = typeof body.message === 'string' ? body.message.trim() : ''
  if (!message) return refuse.invalid('message')
  // Measured after trimming; exactly 2000 characters still pass.
  if (message.length > 2000)
    return refuse(400, { code: 'MESSAGE_TOO_LONG', message: '一次说得太长了，请分几次说' })
  return {
    file: caseOf(consultation),
    patient: patientOf(consultation),
    scenario: consultation.scenario_type,
    lines: linesOf(consultation),
    message,
    consultation,
  }
}

/** Answers whose stream broke off: the page asks again for them, and the talk must not hear the line twice. */
const brokenOff = new Map<string, { message: string; reply: string }>()

/** Writes down what was said; somebody may have deleted the talk meanwhile. */
function note({ consultation, message }: Turn, reply: string, askedAt: string) {
  // The row is looked up anew, because the one held in the turn may be gone by the time a stream
  // has finished. Question and answer go in with one change, so they are stored as a pair.
  if (!consultation || !consultations.get(consultation.id)) return
  consultations.change(consultation.id, ({ chat_history }) =>
    chat_history.push(
      { sender: 'doctor', content: message, timestamp: askedAt },
      { sender: 'patient', content: reply, timestamp: now() },
    ),
  )
}

/**
 * Plays the talk through from its first question and takes the last answer. For this, lines must
 * not contain the message yet, so the turn has to be built before note adds to the history.
 */
const replyTo = ({ file, patient, scenario, lines, message }: Turn) =>
  answers(file, patient, scenario, [...lines.map(({ content }) => content), message]).at(-1) ?? ''

/** Running consultations: from the start over talk and examinations to the end. */
export default function consultation(api: Hono) {
  api.post('/consultation/start', async (c) => {
    const body = await c.req.json<Body>()
    const owner = String(body.doctorId ?? '')
    // A guest passes without a user, and then no quota is set up.
    const { user } = mine(c, owner)
    if (user) ensureQuota(user)
    const patientInfo = (body.patientInfo as Body | null | undefined) ?? null
    // The caller's own custom patient wins over the catalogue. Without one, the symptom has to
    // equal a disease name exactly.
    const custom = customPatientOf(owner, patientInfo?.id)
    const file = custom ? customCase(custom.id) : cases.find((one) => one.disease === body.symptom)
    if (!file)
      return reply<Partial<ConsultationStartReply>>(c, {
        success: false,
        message: '没有找到这个病种，请重新选择',
      })
    // a guest's records belong to whoever knows their ids
    const id = user ? nextId('c') : randomUUID()
    const scenario = scenarioOf(body.scenarioType)
    const key = scenario.key as ScenarioKey
    const patient = readPatient(file, patientInfo ?? {}, id)
    const began = now()
    // Loose input falls back to defaults: an unknown department becomes that of the case, and any
    // mode but 'voice' becomes 'text'. 'blind' is granted only in intake scenarios; asked for
    // elsewhere it turns into 'specified'. The patient's opening line carries the same time as the
    // start.
    const one = consultations.add(
      newConsultation({
        id,
        doctor_id: owner,
        disease_id: file.id,
        symptom: file.disease,
        department: isDepartment(body.department) ? body.department : file.department,
        mode: body.mode === 'voice' ? 'voice' : 'text',
        disease_mode: body.diseaseMode === 'blind' && isIntake(key) ? 'blind' : 'specified',
        blind_random_dept: body.blindRandomDept === true,
        scenario_type: key,
        scenario_briefing: briefing(file, patient, scenario),
        guided_state: isIntake(key) ? guidedStateOf(patientInfo) : null,
        start_time: began,
        chat_history: [{ sender: 'patient', content: opening(file, patient, key), timestamp: began }],
        patient_info: patientInfo ?? { ...patient },
      }),
    )
    return reply<ConsultationStartReply>(c, {
      success: true,
      consultationId: id,
      chatHistory: one.chat_history,
      guidedState: one.guided_state,
      scenarioBriefing: one.scenario_briefing,
    })
  })

  api.post('/consultation/reply/stream', async (c) => {
    // Read before the stream opens, so that a refusal can still go out as an ordinary error reply.
    const turn = await turnOf(c)
    const answer = replyTo(turn)
    const askedAt = now()
    return sse(c, async (send) => {
      let noted = false
      // Both speak and the catch below can call this; the flag lets only the first call write, so
      // one question enters the history once.
      const noteOnce = (said: string) => {
        if (!noted) note(turn, said, askedAt)
        noted = true
      }
      try {
        await pause(350)
        await speak(send, answer, noteOnce)
      } catch (error) {
        // If nothing was noted before the break, the full answer is written now. The history then
        // holds this exchange already, so the plain route has to find the reply in brokenOff
        // instead of computing and noting it again.
        noteOnce(answer)
        if (turn.consultation) brokenOff.set(turn.consultation.id, { message: turn.message, reply: answer })
        throw error
      }
    })
  })

  api.post('/consultation/reply', async (c) => {
    const turn = await turnOf(c)
    const id = turn.consultation?.id ?? ''
    // An entry serves one request and is taken out whether it fits or not. The same message gets
    // the kept reply and nothing new is written; a different message goes on as a fresh question.
    const missed = brokenOff.get(id)
    brokenOff.delete(id)
    if (missed?.message === turn.message) return reply<SpokenReply>(c, { success: true, reply: missed.reply })
    const answer = replyTo(turn)
    note(turn, answer, now())
    return reply<SpokenReply>(c, { success: true, reply: answer })
  })

  api.post('/consultation/exam', async (c) => {
    const body = await c.req.json<Body>()
    const { type } = body
    // Drops non-strings and blank names and merges repeats: ['血常规', '血常规', ' ', 5] leaves one
    // item. Names are compared untrimmed, so a trailing space makes a separate item.
    const items = Array.isArray(body.items)
      ? [
          ...new Set(
            body.items.filter((name): name is string => typeof name === 'string' && name.trim() !== ''),
          ),
        ]
      : []
    if (!isExamType(type)) return refuse.invalid('type')
    if (!items.length) return refuse.invalid('items')
    if (items.some((name) => name.length > 40)) return refuse(400, '项目名称不能超过 40 个字符')
    // Only a stored talk has to be running; an assessment takes its patient and lines from the
    // body.
    const one = body.mode === 'assessment' ? null : running(c, body.consultationId)
    const { file, patient, scenario, lines } = one
      ? { file: caseOf(one), patient: patientOf(one), scenario: one.scenario_type, lines: linesOf(one) }
      : assessed(c, body)
    await pause(500)
    const said = lines.map(({ content }) => content)
    const message = examine(present(file, patient, scenario, said), patient, type, items, now())
    // The pause leaves time for a deletion, hence the fresh lookup. An assessment has no row, so
    // its result travels in the reply alone.
    if (consultations.get(one?.id))
      consultations.change(one!.id, ({ chat_history }) => chat_history.push(message))
    return reply<ActionReply>(c, { success: true, message })
  })

  /** What still has to be asked, and afterwards written. A hidden illness has no checklist to look at. */
  api.post('/consultation/coach', async (c) => {
    // Looked up without running(), since coaching also serves talks that have ended.
    const one =
      consultationById((await c.req.json<Body>()).consultationId) ?? refuse(404, '对话不存在或已删除')
    mine(c, one.doctor_id)
    const written = one.status !== 'in_progress' && !isHidden(one)
    const case_elements = written ? checklist(typesFor(one.scenario_type), materialOf(one)) : []
    if (one.disease_mode === 'blind' || !isIntake(one.scenario_type))
      return reply<CoachReply>(c, {
        success: true,
        case_elements,
        has_checklist: false,
        key_total: 0,
        key_hit: 0,
        missed_key: [],
        missed_optional: [],
      })
    // Key questions are the hits plus the misses: 7 hit and 3 missed give a key_total of 10.
    // Optional ones are listed but counted in neither figure.
    const { hit, missed, optionalMissed } = inquire(caseOf(one), patientOf(one), linesOf(one))
    return reply<CoachReply>(c, {
      success: true,
      case_elements,
      has_checklist: true,
      key_total: hit.length + missed.length,
      key_hit: hit.length,
      missed_key: missed.map(({ label }) => label),
      missed_optional: optionalMissed.map(({ label }) => label),
    })
  })

  api.post('/consultation/end', async (c) => {
    const body = await c.req.json<Body>()
    const one = consultationById(body.consultationId) ?? refuse(404, '对话不存在或已删除')
    mine(c, one.doctor_id)
    const verdict = ({ diagnosis_correct }: Consultation) =>
      reply<ConsultationEndReply>(c, { success: true, message: '对话已结束', diagnosis_correct })
    // A repeated call, after a lost answer, changes nothing.
    if (one.status !== 'in_progress') return verdict(one)
    // Anything but text counts as no diagnosis, and longer text is cut to 100 characters.
    const diagnosis = typeof body.user_diagnosis === 'string' ? body.user_diagnosis.trim().slice(0, 100) : ''
    const hidden = one.disease_mode === 'blind'
    // Returns before the change, so the talk keeps running and the call can be made again with a
    // diagnosis.
    if (hidden && !diagnosis)
      return reply<ConsultationEndReply>(c, { success: false, message: '请先给出您的诊断' })
    const end_time = now()
    // activeSeconds is worked out before Object.assign writes the new status and end time. For a
    // talk that is not blind, spreading false adds nothing, so its diagnosis fields stay as they
    // were.
    const ended = consultations.change(one.id, (ending) =>
      Object.assign(ending, {
        status: 'ended',
        end_time,
        duration: activeSeconds(one, end_time),
        ...(hidden && { user_diagnosis: diagnosis, diagnosis_correct: diagnosed(caseOf(one), diagnosis) }),
      }),
    )
    // Queued after the change, because the scoring reads the stored diagnosis and whether it was
    // right.
    evaluateLater('consultation', one.id, one.doctor_id)
    return verdict(ended)
  })
}

// Reads the row afresh, since it runs later: a talk deleted in between is neither scored nor
// reported to finished. Only a blind talk hands a diagnosis to evaluate. The score is stored
// before finished hears of it.
onEvaluated('consultation', (id) => {
  const one = consultationById(id)
  if (!one) return
  const evaluation = evaluate({
    file: caseOf(one),
    patient: patientOf(one),
    scenario: one.scenario_type,
    lines: linesOf(one),
    exams: examsOf(one),
    ...(one.disease_mode === 'blind'
      ? { diagnosis: { text: one.user_diagnosis, correct: one.diagnosis_correct === true } }
      : {}),
  })
  consultations.change(id, (scored) =>
    Object.assign(scored, { evaluation, ai_score: evaluation.total_score }),
  )
  const kind = scenarioOf(one.scenario_type).name
  finished(one.doctor_id, {
    what: 'consultation',
    id,
    title: `${kind} · ${one.symptom}`,
    score: evaluation.total_score,
    kind,
  })
})

/*
 * Plays the opening rounds of a talk, in which the doctor's line is supplied and the patient
 * answers. One route serves two kinds: a stored consultation, whose count and messages are kept in
 * the table, and an assessment, rebuilt from the request every time and never stored. Both end in
 * nextRound, which just works out the two messages and changes nothing. A second route ends the
 * guidance early.
 */
import type { Context, Hono } from 'hono'
import type { GuidedRoundReply } from '@/api/consultation'
import { mine, now, pause, refuse, reply } from '../core'
import {
  caseOf,
  consultationById,
  consultations,
  linesOf,
  patientOf,
  type Consultation,
  type SpokenMessage,
} from '../model/consultations'
import { nextLine } from '../model/nextLine'
import { newConsultation } from '../seed/consultations'
import { answers } from '../simulator/encounter'
import { assessed } from './consultation'

type Body = Record<string, unknown>

/** The next round of a guided opening: what a good doctor says now, and what is answered. */
function nextRound(one: Consultation): SpokenMessage[] {
  const line = nextLine(one)
  // An empty round means that there is nothing left to say; the callers take it as the end.
  if (!line) return []
  // The patient is given all earlier lines and the new one, and the last answer belongs to the new
  // line. With two lines before, three go in and the third answer is used.
  const said = [...linesOf(one).map(({ content }) => content), line]
  const answer = answers(caseOf(one), patientOf(one), one.scenario_type, said).at(-1) ?? ''
  return [
    { sender: 'doctor', content: line, timestamp: now(), guided: true },
    { sender: 'patient', content: answer, timestamp: now() },
  ]
}

/** The talk of an assessment, which nobody but its page keeps. */
function assessedTalk(c: Context, body: Body) {
  // The page writes these two names in camel case, while assessed reads them with underscores; the
  // rest of the body goes through as it is.
  const { file, patient, scenario, lines } = assessed(c, {
    ...body,
    patient_id: body.patientId,
    scenario_type: body.scenarioType,
  })
  return newConsultation({
    id: patient.id,
    disease_id: file.id,
    scenario_type: scenario,
    patient_info: { ...patient },
    chat_history: lines.map(({ content }) => ({ sender: 'doctor', content, timestamp: now() })),
  })
}

/** Counts the rounds and keeps this one. It is kept before it is sent: whoever looks meanwhile sees it. */
function playRound(one: Consultation): GuidedRoundReply {
  const state = one.guided_state
  // A talk that is over, was never guided or has been taken over gets no round and isn't changed.
  if (one.status !== 'in_progress' || !state?.active) return { success: false, finished: true }
  const round = nextRound(one)
  // A round without messages isn't counted but still finishes the opening. With 3 rounds in all, 2
  // done becomes 3 and finished, and the stored state is switched to inactive in the same change
  // as the messages.
  const rounds_done = state.rounds_done + (round.length ? 1 : 0)
  const finished = !round.length || rounds_done >= state.rounds_total
  consultations.change(one.id, (talk) => {
    talk.chat_history.push(...round)
    talk.guided_state = { ...state, rounds_done, active: !finished }
  })
  return {
    success: true,
    doctorMessage: round[0],
    replyMessage: round[1],
    roundsDone: rounds_done,
    roundsTotal: state.rounds_total,
    finished,
  }
}

function playAssessed(c: Context, body: Body): GuidedRoundReply {
  const [doctorMessage, replyMessage] = nextRound(assessedTalk(c, body))
  // The page counts the rounds itself, starting with 1, and gets its numbers back. Round 1 of 2
  // goes on and round 2 of 2 finishes; a missing total counts as 0 and finishes at once.
  const [done, total] = [Number(body.roundIndex) || 0, Number(body.roundsTotal) || 0]
  return {
    success: Boolean(doctorMessage),
    doctorMessage,
    replyMessage,
    roundsDone: done,
    roundsTotal: total,
    finished: !doctorMessage || done >= total,
  }
}

/** The first rounds of a talk, which a beginner watches before taking over. */
export default function guidedOpening(api: Hono) {
  function own(c: Context, { consultationId }: Body) {
    const one = consultationById(consultationId) ?? refuse(404, '对话不存在或已删除')
    mine(c, one.doctor_id)
    return one
  }

  api.post('/consultation/guided/next-round', async (c) => {
    const body = await c.req.json<Body>()
    // A patientId in the body marks an assessment, which has no consultation to look up;
    // everything else must name a stored one of the caller's.
    const round = 'patientId' in body ? playAssessed(c, body) : playRound(own(c, body))
    // The wait comes after the round has been kept, so a skip that arrives in the meantime finds
    // the new count and copies it, instead of being overwritten by a late save.
    await pause(900)
    return reply<GuidedRoundReply>(c, round)
  })

  api.post('/consultation/guided/skip', async (c) => {
    const { id, guided_state } = own(c, await c.req.json<Body>())
    // Skipping twice, or skipping a talk without guidance, changes nothing and still succeeds.
    if (guided_state?.active)
      consultations.change(id, (talk) => (talk.guided_state = { ...guided_state, active: false }))
    return reply<{ success: boolean }>(c, { success: true })
  })
}

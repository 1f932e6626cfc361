import type { Hono } from 'hono'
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
import { inquire } from '../simulator/coverage'
import { answers } from '../simulator/encounter'

/** The next round of a guided opening: what a good doctor asks now, and what the patient answers. */
function nextRound(one: Consultation): SpokenMessage[] {
  const [file, patient, lines] = [caseOf(one), patientOf(one), linesOf(one)]
  const asked = lines.map(({ content }) => content)
  const point = inquire(file, patient, lines).missed.find(({ ask }) => !asked.includes(ask))
  if (!point) return []
  const answer = answers(file, patient, one.scenario_type, [...asked, point.ask]).at(-1) ?? ''
  return [
    { sender: 'doctor', content: point.ask, timestamp: now(), guided: true },
    { sender: 'patient', content: answer, timestamp: now() },
  ]
}

/** The first rounds of a talk, which a beginner watches before taking over. */
export default function guidedOpening(api: Hono) {
  const own = async (c: Parameters<typeof mine>[0]) => {
    const { consultationId } = await c.req.json<Record<string, unknown>>()
    const one = consultationById(consultationId) ?? refuse(404, '对话不存在或已删除')
    mine(c, one.doctor_id)
    return one
  }

  api.post('/consultation/guided/next-round', async (c) => {
    const { id } = await own(c)
    await pause(900)
    const one = consultationById(id)
    const state = one?.guided_state
    if (one?.status !== 'in_progress' || !state?.active)
      return reply<GuidedRoundReply>(c, { success: false, finished: true })
    const round = nextRound(one)
    const rounds_done = state.rounds_done + (round.length ? 1 : 0)
    const finished = !round.length || rounds_done >= state.rounds_total
    consultations.change(id, (talk) => {
      talk.chat_history.push(...round)
      talk.guided_state = { ...state, rounds_done, active: !finished }
    })
    return reply<GuidedRoundReply>(c, {
      success: true,
      doctorMessage: round[0],
      replyMessage: round[1],
      roundsDone: rounds_done,
      roundsTotal: state.rounds_total,
      finished,
    })
  })

  api.post('/consultation/guided/skip', async (c) => {
    const { id, guided_state } = await own(c)
    if (guided_state?.active)
      consultations.change(id, (talk) => (talk.guided_state = { ...guided_state, active: false }))
    return reply<{ success: boolean }>(c, { success: true })
  })
}

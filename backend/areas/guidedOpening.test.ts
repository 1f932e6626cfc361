/*
 * Tests the guided opening through its routes, for a stored consultation and for an assessment
 * whose page sends the talk along. The first test checks what is left in the store after a round
 * and a skip overlap, the second that a talk moves on from round to round in every scenario.
 */
import { beforeEach, expect, it } from 'vitest'
import type { GuidedRoundReply } from '@/api/consultation'
import { consultationById } from '../model/consultations'
import { cases } from '../seed/cases'
import { newConsultation } from '../seed/consultations'
import { standardPatients } from '../simulator/people'
import { SCENARIOS } from '../simulator/scenarios'
import { backend } from '../testing'

const { call, signIn } = backend()
beforeEach(() => signIn('13800000001'))

const nextRound = (body: object) => call<GuidedRoundReply>('/consultation/guided/next-round', body)

// The round is asked for first and the skip arrives while it is still under way. The round must be
// kept with its count, and the skip must end the guidance without setting the count back.
it('finishes the round in which the trainee takes over, and counts it once', async () => {
  const guided_state = { active: true, rounds_total: 3, rounds_done: 0 }
  await call('/__control/world', { consultations: [newConsultation({ id: 'new', guided_state })] })
  const talk = { consultationId: 'new' }
  const [round] = await Promise.all([nextRound(talk), call('/consultation/guided/skip', talk)])
  // The reply still says unfinished, since 1 of 3 rounds was done when it was worked out; the skip
  // shows in the next call, which is refused.
  expect(round).toMatchObject({ success: true, roundsDone: 1, finished: false })
  expect(await nextRound(talk)).toMatchObject({ success: false })
  const kept = consultationById('new')
  // The first entry was there before the round, so it is left out. Exactly one doctor's line and
  // one answer may follow.
  expect(kept?.chat_history.slice(1)).toEqual([round.doctorMessage, round.replyMessage])
  expect(kept?.guided_state).toMatchObject({ active: false, rounds_done: 1 })
})

// Scenarios run side by side, but the two rounds of one run in turn, because the second must send
// the messages of the first.
it('leads every scene of an assessment, whose page keeps the talk', async () => {
  const patient = standardPatients(cases[0]!)[0]!
  async function openingOf(scenarioType: string) {
    const messages: Array<{ role: string; content?: string; guided: boolean }> = []
    for (const roundIndex of [1, 2]) {
      const { doctorMessage, replyMessage, ...rest } = await nextRound({
        patientId: patient.id,
        userId: 'u1001',
        messages,
        roundIndex,
        roundsTotal: 2,
        scenarioType,
        assessmentId: 'a1',
        sectionId: 's1',
      })
      // The messages are taken out first, so this strict comparison also fails if the reply gains
      // a field.
      expect(rest).toEqual({
        success: true,
        roundsDone: roundIndex,
        roundsTotal: 2,
        finished: roundIndex === 2,
      })
      messages.push({ role: 'user', content: doctorMessage?.content, guided: true })
      messages.push({ role: 'assistant', content: replyMessage?.content, guided: true })
    }
    return messages.map(({ content }) => content)
  }
  for (const lines of await Promise.all(SCENARIOS.map(({ key }) => openingOf(key)))) {
    expect(lines.every(Boolean)).toBe(true)
    // Doctor and patient alternate, so places 0 and 2 are the doctor's two lines. They would be
    // equal if the messages sent were ignored and the talk began anew.
    expect(lines[2]).not.toBe(lines[0])
  }
}, 30_000)

/*
 * Checks the model lessons by playing their lines back through the simulator that judges trainees.
 * History lessons must leave no point missed, and the other talks must get most of their items
 * across. Both start from an empty chat, so only the lesson's own lines count.
 */
import { expect, it } from 'vitest'
import { newConsultation } from '../seed/consultations'
import { cases } from '../seed/cases'
import { meet } from '../simulator/counterpart'
import { inquire } from '../simulator/coverage'
import { SCENARIOS } from '../simulator/scenarios'
import { backend } from '../testing'
import { caseOf, patientOf } from './consultations'
import { lessonOf } from './lessons'

backend()

const talk = (disease_id: string, scenario_type: (typeof SCENARIOS)[number]['key']) =>
  newConsultation({ id: 'c1', disease_id, scenario_type, chat_history: [], patient_info: {} })
/**
 * Takes the cases at index 0, 6, 12 and so on, a sample spread over the whole list.
 */
const illnesses = cases.filter((_, index) => index % 6 === 0).map(({ id }) => id)

it('asks for everything that a history needs', () => {
  for (const id of illnesses) {
    const one = talk(id, 'outpatient_visit')
    const lines = lessonOf(one).steps.map(({ line }) => ({ content: line }))
    const { missed } = inquire(caseOf(one), patientOf(one), lines, true)
    expect(missed.map(({ label }) => `${id} ${label}`)).toEqual([])
  }
})

const OTHERS = SCENARIOS.map(({ key }) => key).filter(
  (key) => !['outpatient_visit', 'admission_intake', 'emergency'].includes(key),
)
it.each(OTHERS)('tells the other side in "%s" most of what it needs to hear', (key) => {
  for (const id of illnesses) {
    const one = talk(id, key)
    const { steps } = lessonOf(one)
    const turns = meet(
      caseOf(one),
      patientOf(one),
      key,
      steps.map(({ line }) => line),
    )!.turns
    const told = new Set(turns.flatMap((turn) => turn.told))
    // Only the boolean decides: 7 of 10 steps pass, 6 don't. The id and labels are equal on both
    // sides and merely show up when it fails.
    expect([id, told.size / steps.length >= 0.7, [...told]]).toEqual([id, true, [...told]])
  }
})

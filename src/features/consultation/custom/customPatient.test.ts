/*
 * Checks the guided-opening decision, the points drawn for a series of scores, and the store
 * entries made when a custom patient is chosen. Every case starts from one minimal patient, so the
 * fields it passes in are all that differs.
 */
import { expect, it } from 'vitest'
import type { CustomPatient } from '@/api/consultation'
import { store } from '@/store'
import { choosePatient, growthCurvePoints, hasGuidedOpening } from './customPatient'

const patient = (fields: Partial<CustomPatient> = {}): CustomPatient => ({
  id: 'p1',
  disease_name: '痛风',
  ...fields,
})
const guided_dialogues = { levels: [{ messages: [] }, { messages: ['您好'] }] }

it.each([
  [{ guided_config: { enabled: true, rounds: 4 } }, true],
  [{ guided_config: { enabled: true, rounds: 0 }, guided_dialogues }, false],
  [{ guided_dialogues }, true],
  [{}, false],
])('knows whose talk opens guided: %j', (fields, guided) =>
  expect(hasGuidedOpening(patient(fields))).toBe(guided),
)

it('draws equal scores as a flat line and one score not at all', () => {
  // The lowest score sits at y 44 and the highest at y 4. Equal scores have no spread, so both
  // stay on the bottom line at 44.
  expect(growthCurvePoints([80, 80])).toBe('4.0,44.0 296.0,44.0')
  expect(growthCurvePoints([60, 80, 70])).toBe('4.0,44.0 150.0,4.0 296.0,24.0')
  expect(growthCurvePoints([80])).toBe('')
})

it('starts without department and disease id as well', () => {
  choosePatient(patient())
  expect(store.selectedDepartment).toBe('自定义')
  expect(store.selectedSymptom).toEqual({ id: 0, name: '痛风', department: '自定义' })
  expect(store.selectedPatientInfo).toMatchObject({ id: 'p1', patient_type: 'member_custom' })
})

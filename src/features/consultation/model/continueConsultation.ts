/*
 * Copies a stored consultation into the shared store entry by entry, without a request. Missing
 * values get fallbacks: empty names, 'specified' as the disease mode, the default scenario, and
 * text for every mode but voice.
 */
import type { ConsultationRecord } from '@/api/consultation'
import { store } from '@/store'
import { patientOf } from './record'
import { DEFAULT_SCENARIO } from './scenarios'

/** Puts a stored consultation in the place of whatever was running. */
export function continueConsultation(record: ConsultationRecord) {
  const { department = '', symptom = '' } = record
  store.setConsultationId(record.id)
  store.setSelectedDepartment(department)
  store.setSelectedSymptom({ name: symptom, department })
  store.setDiseaseMode(record.disease_mode || 'specified')
  store.setBlindRandomDept(record.blind_random_dept)
  store.setScenarioType(record.scenario_type || DEFAULT_SCENARIO)
  store.setScenarioBriefing(record.scenario_briefing)
  store.setConsultationMode(record.mode === 'voice' ? 'voice' : 'text')
  store.setSelectedPatientInfo(patientOf(record))
  // A shallow copy, so adding to the list handed over here leaves the record's own list unchanged.
  store.setChatHistory([...(record.chat_history ?? [])])
  store.setGuidedState(record.guided_state)
}

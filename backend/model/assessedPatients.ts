import type { AssessmentSection } from '@/api/assessment'
import type { PatientProfile } from '@/store/types'
import { cases } from '../seed/cases'
import { hash } from '../simulator/dice'
import { standardPatients } from '../simulator/people'

/** A prepared patient by the id that candidates see, and the case behind it. */
export function assessedPatient(id: unknown) {
  for (const file of cases)
    for (const patient of standardPatients(file))
      if (patient.id === id || aliasOf(patient.id) === id) return { file, patient }
  return null
}
/** The patients' own ids tell the illness. */
const aliasOf = (id: string) => `p${hash(`assessed:${id}`).toString(36)}`

/** The patient as the candidate may see them: the illness comes with the verdict. */
export function patientShown(id: unknown): PatientProfile | null {
  const found = assessedPatient(id)
  if (!found) return null
  const { disease_id: _hidden, ...patient } = found.patient
  return Object.assign(patient, { id: aliasOf(found.patient.id), chief_complaint: found.file.complaint })
}

export const diseaseOf = ({ patient_id }: Pick<AssessmentSection, 'patient_id'>) =>
  assessedPatient(patient_id)?.file.disease

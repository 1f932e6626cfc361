import { table } from '../core'
import { cases } from '../seed/cases'
import { generalCase, wished, wishesIn } from '../seed/cases/general'
import { seedCustomPatients } from '../seed/customPatients'
import type { CaseFile } from '../simulator/case'

/** A patient that a member asked for. Case and person are made from this anew whenever they are needed. */
export interface CustomPatientRow {
  id: string
  user_id: string
  disease_name: string
  department: string
  extra_requirement: string
  style: Record<string, string>
  guided_config: { enabled: boolean; rounds: number }
  created_at: string
  /** Gone from the library; talks with this patient still need the case. */
  removed: boolean
}

export const customPatients = table<CustomPatientRow>('customPatients', seedCustomPatients)

/** The case that was written for an illness, by any of its names. */
export const writtenCase = (disease: string) =>
  cases.find((file) => file.disease === disease || file.also.includes(disease))

/** The case that a custom patient brings along; it carries the patient's id. */
export function customCase(id: unknown): CaseFile | undefined {
  const row = customPatients.get(id)
  if (!row) return undefined
  const { department, disease_name, extra_requirement } = row
  const file = writtenCase(disease_name) ?? generalCase(row.id, department, disease_name)
  return { ...wished(file, wishesIn(extra_requirement)), sheet: file.sheet ?? file.id, id: row.id }
}

/** Somebody's own custom patient, unless it was deleted. */
export function customPatientOf(userId: string, id: unknown) {
  const row = customPatients.get(id)
  return row?.user_id === userId && !row.removed ? row : undefined
}

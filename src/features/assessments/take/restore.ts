import type { AssessmentRecord, AssessmentSection, SectionData, SectionKind } from '@/api/assessment'
import { sectionKey } from '../sections'

/** What the runner holds of a section between two stays in it. */
export interface StoredSection {
  answers: Record<string, unknown>
  /** What belongs to the section and never travels with its answers: the patient, written material. */
  material: Record<string, unknown>
  completed: boolean
}

const DOCUMENT_KEYS = [
  'chief_complaint',
  'present_illness',
  'preliminary_diagnosis',
  'past_medical_history',
  'personal_history',
  'menstrual_history',
  'family_history',
  'physical_examination',
  'specialist_examination',
  'auxiliary_examination',
  'treatment_plan',
  'case_characteristics',
  'diagnosis_basis',
  'differential_diagnosis',
  'notes',
]

/** The texts that a document of this section may hold. */
export const documentKeys = ({ doc_schema }: AssessmentSection) => [
  ...new Set([...DOCUMENT_KEYS, ...(doc_schema?.fields ?? []).map(({ key }) => key)]),
]

const listOf = (value: unknown) => (Array.isArray(value) ? (value as unknown[]) : [])
const mapOf = (value: unknown) =>
  value && typeof value === 'object' && !Array.isArray(value) ? (value as Record<string, unknown>) : {}

/** The answers of a section in their full form, from what was saved of them. */
export function answersFrom(section: AssessmentSection, saved: Partial<SectionData> = {}) {
  const forms: Record<SectionKind, () => Record<string, unknown>> = {
    consultation: () => ({
      messages: listOf(saved.messages),
      diagnosis: { disease: '', ...mapOf(saved.diagnosis) },
    }),
    medical_case: () =>
      Object.fromEntries(documentKeys(section).map((key) => [key, String(saved[key] ?? '')])),
    medical_qc: () => ({ annotations: listOf(saved.annotations) }),
    exam: () => ({ answers: mapOf(saved.answers) }),
  }
  return structuredClone(Object.hasOwn(forms, section.type) ? forms[section.type]() : {})
}

export const emptySection = (section: AssessmentSection): StoredSection => ({
  answers: answersFrom(section),
  material: {},
  completed: false,
})

const OLDER_COPIES = {
  consultation: 'consultation_data',
  medical_case: 'medical_case_data',
  exam: 'exam_data',
}

/**
 * What the server has of each section. An older attempt kept one copy for a kind: the first section of that kind
 * without answers of its own takes it.
 */
export function restoreAttempt(sections: AssessmentSection[], record: AssessmentRecord | null) {
  const restored = new Map<string, StoredSection>()
  const copies = new Map(
    Object.entries(OLDER_COPIES).map(([kind, field]) => [kind, record?.[field as 'exam_data'] ?? null]),
  )
  for (const section of sections) {
    const key = sectionKey(sections, section)
    let saved: Partial<SectionData> | null | undefined = record?.sections_data?.[key]
    if (!saved) {
      saved = copies.get(section.type)
      copies.delete(section.type)
    }
    if (saved)
      restored.set(key, {
        answers: answersFrom(section, saved),
        material: section.patient_info ? { patient_info: { ...section.patient_info } } : {},
        completed: Boolean(saved.completed),
      })
  }
  return restored
}

import { store } from '.'

/** What a guest may try without an account. */
export const GUEST_LIMITS = {
  MAX_CONSULTATIONS: 3,
  MAX_MEDICAL_CASES: 3,
  MAX_EXAM_ATTEMPTS: 3,
  PATIENT_TYPE: 'ai_random',
  DIFFICULTY: 'normal',
  MODE: 'text',
} as const

export const GUEST_DEPARTMENT_NAMES = ['内科', '外科']
const GUEST_DISEASES = 3

export const isGuestMode = () => store.isGuest

/** How many tries this device's guest has left. */
export function trialsLeft(kind: 'consultations' | 'medicalCases' | 'exams') {
  const [limit, used] = {
    consultations: [GUEST_LIMITS.MAX_CONSULTATIONS, store.guestConsultationCount],
    medicalCases: [GUEST_LIMITS.MAX_MEDICAL_CASES, store.guestMedicalCaseCount],
    exams: [GUEST_LIMITS.MAX_EXAM_ATTEMPTS, store.guestExamCount],
  }[kind]
  return Math.max(0, limit - used)
}

export const isGuestConsultationLimitReached = () => store.isGuest && !trialsLeft('consultations')
export const isGuestMedicalCaseLimitReached = () => store.isGuest && !trialsLeft('medicalCases')
export const isGuestExamLimitReached = () => store.isGuest && !trialsLeft('exams')

/** The departments of the catalogue that this user may train in. */
export const openDepartments = <Department extends { name: string }>(departments: Department[]) =>
  store.isGuest ? departments.filter(({ name }) => GUEST_DEPARTMENT_NAMES.includes(name)) : departments

/** The diseases of a department that this user may train. */
export const openDiseases = <Item>(diseases: Item[]) =>
  store.isGuest ? diseases.slice(0, GUEST_DISEASES) : diseases

import { store } from '@/store'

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

export const isGuestConsultationLimitReached = () =>
  store.isGuest && store.guestConsultationCount >= GUEST_LIMITS.MAX_CONSULTATIONS
export const isGuestMedicalCaseLimitReached = () =>
  store.isGuest && store.guestMedicalCaseCount >= GUEST_LIMITS.MAX_MEDICAL_CASES
export const isGuestExamLimitReached = () =>
  store.isGuest && store.guestExamCount >= GUEST_LIMITS.MAX_EXAM_ATTEMPTS

/** The departments of the catalogue that this user may train in. */
export const openDepartments = <Department extends { name: string }>(departments: Department[]) =>
  store.isGuest ? departments.filter(({ name }) => GUEST_DEPARTMENT_NAMES.includes(name)) : departments

/** The diseases of a department that this user may train. */
export const openDiseases = <Item>(diseases: Item[]) =>
  store.isGuest ? diseases.slice(0, GUEST_DISEASES) : diseases

export {
  GUEST_LIMITS,
  isGuestConsultationLimitReached,
  isGuestExamLimitReached,
  isGuestMedicalCaseLimitReached,
  isGuestMode,
} from './model/guestLimits'
export { formatAge, formatPatientAge } from './model/patientAge'
export { default as TrainingHeader } from './hub/TrainingHeader.vue'

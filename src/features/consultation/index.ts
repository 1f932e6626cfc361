export {
  GUEST_LIMITS,
  isGuestConsultationLimitReached,
  isGuestExamLimitReached,
  isGuestMedicalCaseLimitReached,
  isGuestMode,
} from './model/guestLimits'
export { formatAge, formatPatientAge } from './model/patientAge'
export { default as DimensionScore } from './DimensionScore.vue'
export { default as TrainingHeader } from './hub/TrainingHeader.vue'

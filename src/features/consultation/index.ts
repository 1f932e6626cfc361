export { formatAge, formatPatientAge } from './model/patientAge'
export { default as TrainingHeader } from './hub/TrainingHeader.vue'

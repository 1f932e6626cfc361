export { default as MedicalQcAnnotator } from './qc/annotator/MedicalQcAnnotator.vue'
export { default as MedicalQcReport } from './qc/report/MedicalQcReport.vue'
export { default as DocFieldForm } from './DocFieldForm.vue'
export { useDocTypes } from './useDocTypes'

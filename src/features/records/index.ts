export { default as MedicalQcAnnotator } from './qc/annotator/MedicalQcAnnotator.vue'
export { default as MedicalQcReport } from './qc/report/MedicalQcReport.vue'

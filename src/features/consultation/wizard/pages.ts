// One file for the whole way: no step waits for its own.
export { default as DepartmentPage } from './DepartmentPage.vue'
export { default as DiseaseModePage } from './DiseaseModePage.vue'
export { default as DiseaseSelectPage } from './DiseaseSelectPage.vue'
export { default as ModeSelectionPage } from './ModeSelectionPage.vue'
export { default as PatientInfoPage } from './PatientInfoPage.vue'
export { default as PatientTypePage } from './PatientTypePage.vue'
export { default as SymptomPage } from './SymptomPage.vue'

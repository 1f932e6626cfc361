/** The dimensions of quality control, in the order of the catalogue. */
export const QC_DIMENSION_NAMES: Readonly<Record<string, string>> = {
  writing_standard: '书写规范性',
  diagnostic_thinking: '诊断思维',
  course_quality: '病程内涵质量',
  safety_core_system: '医疗安全与核心制度',
  consent_communication: '知情同意与沟通',
  other: '其他',
}

const known = (code: string) => Object.hasOwn(QC_DIMENSION_NAMES, code)
export const dimensionName = (code: string) => (known(code) ? QC_DIMENSION_NAMES[code]! : code)

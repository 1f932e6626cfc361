import type { RuleCode } from './rules'

export const DOCUMENT_TYPES = {
  emergency_record: '急诊病历',
  emergency_observation: '急诊留观记录',
  admission_record: '入院记录',
  first_course_record: '首次病程记录',
  daily_course_record: '病程记录',
  consultation_record: '会诊记录',
  operation_consent: '手术知情同意书',
  operation_record: '手术记录',
  rescue_record: '抢救记录',
  discharge_record: '出院记录',
  death_record: '死亡记录',
  death_discussion: '死亡病例讨论记录',
} as const
export type DocumentType = keyof typeof DOCUMENT_TYPES

export const RECORD_CLASSES = {
  emergency: '急诊病历',
  inpatient_full: '住院病案',
  perioperative: '围手术期病案',
  rescue: '抢救病案',
  discussion: '死亡病案',
} as const

/** A planted fault. It stands beside the text that it is found in. */
export interface Defect {
  rule: RuleCode
  /** The words that show it; the whole paragraph or document when left out. */
  quote?: string
  why: string
  critical?: true
  /** Rules that name the same fault less exactly. */
  near?: RuleCode[]
  /** For the other places that show it too. */
  name?: string
  /** True, but too small for the teacher to ask for. */
  minor?: true
}
/** Another place that shows a defect named elsewhere in the record. */
export interface Echo {
  see: string
  quote?: string
}

export type Paragraph = [label: string, text: string, ...marks: (Defect | Echo)[]]

export interface TeachingDocument {
  type: DocumentType
  title?: string
  time?: string
  marks?: (Defect | Echo)[]
  paragraphs: Paragraph[]
}

/** A record for quality control. Apart from its defects it keeps every rule of the catalogue. */
export interface TeachingRecord {
  id: string
  title: string
  record_class: keyof typeof RECORD_CLASSES
  department: string
  disease: string
  difficulty: 'easy' | 'normal' | 'hard'
  minutes: number
  patient: { name: string; gender: '男' | '女'; age: number; bed_no: string; admission_no?: string }
  marks?: Defect[]
  documents: TeachingDocument[]
}

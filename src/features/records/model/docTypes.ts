/*
 * Finds what to show for a document type: its code, name, icon, tint and fields. The list of types
 * passed in is asked first, then FORMER, and last comes the code itself or a default, so that a
 * record can be shown whatever code it carries. contentRows joins these steps: it takes a record's
 * code from typeOf, looks up the type and turns the record into labelled rows.
 */
import type { DocType, MedicalRecord } from '@/api/medical'

/** The codes, names and icons of types that older records and drafts carry. */
const FORMER: Record<string, { code: string; name: string; icon: string }> = {
  chief_complaint: { code: 'training_chief_complaint', name: '主诉 + 现病史', icon: '📋' },
  admission: { code: 'admission_record', name: '入院记录', icon: '🏥' },
  first_course: { code: 'first_course_record', name: '首次病程记录', icon: '📊' },
}
export const DEFAULT_TYPE = 'training_chief_complaint'

/**
 * An exact match wins over a former code. With only admission_record in the list, 'admission'
 * fails the first search, is translated by FORMER and found by the second.
 */
export const findDocType = (types: readonly DocType[], code = '') =>
  types.find(({ doc_type }) => doc_type === code) ??
  types.find(({ doc_type }) => doc_type === FORMER[code]?.code)

/** The current code, whether or not the type is known. */
export const resolveDocType = (types: readonly DocType[], code: string) =>
  findDocType(types, code)?.doc_type ?? FORMER[code]?.code ?? code

/**
 * With || an empty doc_type gives way to case_type as well, not just a missing one.
 */
export const typeOf = ({ doc_type, case_type }: MedicalRecord) => doc_type || case_type || ''

/**
 * `none` appears only when the name found, or the code standing in for it, is empty; an unknown
 * code is shown as it is.
 */
export const docTypeName = (types: readonly DocType[], code: string, none = '未知类型') =>
  (findDocType(types, code)?.name ?? FORMER[code]?.name ?? code) || none
/**
 * Here || lets a type that is listed with an empty icon go on to the next source.
 */
export const docTypeIcon = (types: readonly DocType[], code: string) =>
  findDocType(types, code)?.icon || FORMER[code]?.icon || '📝'

/**
 * A missing class is tinted as single_doc, one that isn't listed here gray.
 */
const ACCENTS: Record<string, string> = {
  single_doc: 'from-blue-100 to-indigo-100 text-blue-900',
  outpatient: 'from-emerald-100 to-teal-100 text-emerald-900',
  emergency: 'from-rose-100 to-red-100 text-rose-900',
  inpatient_full: 'from-amber-100 to-orange-100 text-amber-900',
  ward_round: 'from-indigo-100 to-violet-100 text-indigo-900',
  rescue: 'from-red-100 to-rose-200 text-red-900',
  consent: 'from-purple-100 to-fuchsia-100 text-purple-900',
  referral: 'from-cyan-100 to-sky-100 text-cyan-900',
  perioperative: 'from-teal-100 to-emerald-100 text-teal-900',
  discussion: 'from-orange-100 to-amber-100 text-orange-900',
  handover: 'from-lime-100 to-green-100 text-green-900',
  discharge: 'from-slate-100 to-slate-200 text-slate-800',
}
/** The tint of a class of documents. */
export const classAccent = (record_class = 'single_doc') =>
  ACCENTS[record_class] ?? 'from-gray-100 to-gray-200 text-gray-800'

/**
 * Stands in when the type isn't found or has no fields of its own; the order here is the order of
 * the rows.
 */
const USUAL_FIELDS = [
  ['chief_complaint', '主诉'],
  ['present_illness', '现病史'],
  ['past_medical_history', '既往史'],
  ['personal_history', '个人史'],
  ['family_history', '家族史'],
  ['physical_examination', '体格检查'],
  ['specialist_examination', '专科检查'],
  ['auxiliary_examination', '辅助检查'],
  ['preliminary_diagnosis', '初步诊断'],
  ['case_characteristics', '病例特点'],
  ['diagnosis_basis', '初步诊断及依据'],
  ['differential_diagnosis', '鉴别诊断'],
  ['treatment_plan', '诊疗计划'],
  ['disposition_recommendations', '处置建议'],
  ['notes', '备注'],
].map(([key = '', label = '']) => ({ key, label }))

/** The written fields of a record, as its type orders and names them. */
export function contentRows(types: readonly DocType[], record: MedicalRecord) {
  const fields = findDocType(types, typeOf(record))?.fields ?? USUAL_FIELDS
  // The record's own property goes before its sections: with notes empty on the record and 'x' in
  // sections.notes, the row reads 'x'. A field empty in both returns an empty array, which flatMap
  // drops.
  return fields.flatMap(({ key, label }) => {
    const text = String(record[key] || record.sections?.[key] || '')
    return text ? [{ key, label, text }] : []
  })
}

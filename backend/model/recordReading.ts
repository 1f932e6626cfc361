import { caseOf, consultationById, type Consultation } from './consultations'
import { documentType, type DocumentType } from './docTypes'
import { gradeRecord } from './recordGrading'
import { isHidden, materialOf } from './recordMaterial'
import type { WrittenRecord } from './writtenRecords'

/** The diagnosis as it was written; documents that have no place for it are known by the illness. */
export function headingOf({ fields }: DocumentType, texts: Record<string, string>, about: Consultation) {
  if (fields.some(({ key }) => key === 'preliminary_diagnosis'))
    return texts.preliminary_diagnosis?.trim() ?? ''
  return isHidden(about) ? '' : caseOf(about).disease
}

/** The AI's opinion of a record; an encounter that was deleted meanwhile can't speak for it any more. */
export function evaluationOf({
  doc_type,
  texts,
  consultation_id,
}: Pick<WrittenRecord, 'doc_type' | 'texts' | 'consultation_id'>) {
  const type = documentType(doc_type)
  const about = consultationById(consultation_id)
  return type ? gradeRecord(type, texts, about ? materialOf(about) : []) : null
}

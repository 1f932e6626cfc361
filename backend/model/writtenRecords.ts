import type { MedicalEvaluation } from '@/api/medical'
import { table } from '../core'
import { seedMedicalRecords } from '../seed/medicalRecords'

/** A document that somebody wrote about an encounter. */
export interface WrittenRecord {
  id: string
  doctor_id: string
  consultation_id: string
  department: string
  doc_type: string
  /** The code under which an older record was kept, its texts in "sections". */
  former?: string
  /** What lists call it: the diagnosis. */
  heading: string
  /** By field. */
  texts: Record<string, string>
  duration_seconds: number
  created_at: string
  status:
    | 'not_started'
    | 'pending'
    | 'in_progress'
    | 'ai_completed'
    | 'manual_completed'
    | 'both_completed'
    | 'completed'
  ai_score: number | null
  ai_evaluation: MedicalEvaluation | null
  manual_score: number | null
  manual_comment: string
  /** Who gave the score and the comment. */
  read_by: 'teacher' | 'expert' | null
}

export const writtenRecords = table<WrittenRecord>('medicalRecords', seedMedicalRecords)

export const recordsOf = (userId: string) =>
  writtenRecords
    .all()
    .filter((one) => one.doctor_id === userId)
    .toSorted((one, other) => (one.created_at < other.created_at ? 1 : -1))

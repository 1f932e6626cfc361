/*
 * Keeps attempts at teaching records in one table filled from a seed and lists those of one user.
 * The order comes from comparing `updated_at` as text, which follows time only while the stamps
 * share one format.
 */
import type { QcAnnotation } from '@/api/medicalQc'
import { table } from '../core'
import { seedQcSessions } from '../seed/qcSessions'
import type { Grading } from './qcGrading'

/** One attempt at a teaching record. */
export interface QcSession {
  id: string
  user_id: string
  record_id: string
  annotations: QcAnnotation[]
  started_at: string
  updated_at: string
  submitted_at: string | null
  duration_seconds: number
  report: Grading | null
}

export const sessions = table<QcSession>('qcSessions', seedQcSessions)

/** Somebody's attempts, the one last worked on first. */
export const sessionsOf = (userId: string) =>
  sessions
    .all()
    .filter((one) => one.user_id === userId)
    .toSorted((one, other) => other.updated_at.localeCompare(one.updated_at))

/*
 * Turns examinations into display names, with '操作' for a type outside the map and an empty list
 * when there are none.
 */
import type { ExaminationReview } from '@/api/consultationEval'

const EXAM_LABELS = new Map([
  ['physical', '查体'],
  ['lab', '检验'],
  ['imaging', '检查'],
  ['scale', '量表'],
])

/** "检验·肌钙蛋白 I" */
export const examNames = (exams: ExaminationReview['missed_key']) =>
  (exams ?? []).map(({ type, name }) => `${EXAM_LABELS.get(type) ?? '操作'}·${name}`)

import type { ChecklistReview, ExaminationReview } from '@/api/consultationEval'

/** The share of the key points that was hit, in whole per cent; without key points there was nothing to miss. */
export function checklistPercent(review: ChecklistReview | null | undefined) {
  const { key_hit = 0, key_total = 0, coverage } = review ?? {}
  return key_total ? Math.round((coverage ?? key_hit / key_total) * 100) : 100
}

const EXAM_LABELS = new Map([
  ['physical', '查体'],
  ['lab', '检验'],
  ['imaging', '检查'],
  ['scale', '量表'],
])

/** "检验·肌钙蛋白 I" */
export const examNames = (exams: ExaminationReview['missed_key']) =>
  (exams ?? []).map(({ type, name }) => `${EXAM_LABELS.get(type) ?? '操作'}·${name}`)

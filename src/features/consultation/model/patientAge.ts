/*
 * Formats an age from numbers or numeric strings. Negative values and anything that is not a
 * finite number count as 0, and months stop at 11 without carrying over: 3 years and 14 months
 * give "3岁11个月".
 */
import type { PatientProfile } from '@/store/types'

type Count = number | string | null | undefined

const whole = (value: Count) => {
  const number = Number(value)
  return Number.isFinite(number) ? Math.max(0, Math.trunc(number)) : 0
}

/** "3岁2个月", or the fallback for somebody without an age. */
export function formatAge(years: Count, months: Count = 0, fallback = '年龄不限') {
  const [y, m] = [whole(years), Math.min(11, whole(months))]
  // An age of 0 years and 0 months can't be told from a missing one, so both get the fallback; 0
  // years and 5 months give "0岁5个月".
  if (!y && !m) return fallback
  return m ? `${y}岁${m}个月` : `${y}岁`
}

export const formatPatientAge = (
  patient: Pick<PatientProfile, 'age' | 'age_months'> | null | undefined,
  fallback = '年龄不限',
) => (patient ? formatAge(patient.age, patient.age_months, fallback) : fallback)

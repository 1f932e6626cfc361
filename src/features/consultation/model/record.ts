import type { ConsultationRecord } from '@/api/consultation'

export type { ConsultationRecord }

/** Status on the detail and history pages. */
export const consultationStatusLabel = (status: string) =>
  ({ in_progress: '进行中', ended: '已结束', completed: '已结束', auto_ended: '已自动结束' })[status] ??
  status

/** Status on the cards of the hub. */
export const RECORD_STATUS_LABELS: Record<string, string> = {
  in_progress: '进行中',
  ended: '已完成',
  auto_ended: '自动结束',
}
export const recordStatusLabel = (status: string) => RECORD_STATUS_LABELS[status] ?? status

type Seconds = number | null | undefined

const clock = (seconds: Seconds) => {
  const whole = Math.max(0, Math.trunc(Number(seconds) || 0))
  return { whole, hours: Math.floor(whole / 3600), minutes: Math.floor(whole / 60) % 60, seconds: whole % 60 }
}

/** "1小时1分钟", "0分钟"; the hub's cards leave a duration of nothing out. */
export function formatRecordDuration(duration: Seconds) {
  const { hours, minutes } = clock(duration)
  return `${hours ? `${hours}小时` : ''}${minutes}分钟`
}

/** "45秒", "2分5秒", "1小时2分" on the detail page. */
export function formatDetailDuration(duration: Seconds) {
  const { whole, hours, minutes, seconds } = clock(duration)
  if (!whole) return '-'
  if (hours) return `${hours}小时${minutes}分`
  return minutes ? `${minutes}分${seconds}秒` : `${seconds}秒`
}

/** "45秒", "2分钟", "1小时" in the history. */
export function formatHistoryDuration(duration: Seconds) {
  const { whole, hours, minutes } = clock(duration)
  if (!whole) return '-'
  if (hours) return `${hours}小时`
  return minutes ? `${minutes}分钟` : `${whole}秒`
}

/** The detail and history pages tell a hidden disease only once the record is "ended"; the hub is less strict. */
export const isDiseaseHidden = ({ disease_mode, status }: ConsultationRecord) =>
  disease_mode === 'blind' && status !== 'ended'

export const patientOf = (record: ConsultationRecord) => record.patient_info ?? record.disease_info ?? null

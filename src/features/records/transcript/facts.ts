export const DIFFICULTIES: Record<string, string> = {
  easy: '简单',
  normal: '中等',
  medium: '中等',
  hard: '困难',
}

/** "1h2m", "0分钟"; a dash for a duration of nothing. */
export function formatConsultationDuration(seconds: number | null | undefined) {
  if (!seconds) return '-'
  const minutes = Math.floor(seconds / 60)
  return minutes >= 60 ? `${Math.floor(minutes / 60)}h${minutes % 60}m` : `${minutes}分钟`
}

/** What the server says about the user's right to one member feature. */
export interface PrivilegeAccess {
  key?: string
  allowed?: boolean
  source?: 'none' | 'free_trial' | 'free_exhausted' | 'vip' | 'member_exhausted' | (string & {})
  is_vip?: boolean
  /** Open to everybody for a limited time. */
  free_now?: boolean
  free_label?: string
  free_note?: string
  free_remaining_seconds?: number | null
  free_daily_limit?: number
  free_used?: number
  free_remaining?: number | null
  member_daily_limit?: number
  /** What applies to this user today; without one nothing is counted. */
  daily_limit?: number
  used?: number
  remaining?: number | null
}

const MEMBERS = ['vip', 'member_exhausted']
const COUNTED = ['free_trial', 'free_exhausted', ...MEMBERS]

/** The day's quota in a sentence; empty where nothing is counted. */
export function formatQuotaText(access: PrivilegeAccess | null | undefined) {
  const { daily_limit, remaining, source = 'none' } = access ?? {}
  const limit = Number(daily_limit) || 0
  if (limit <= 0 || !COUNTED.includes(source)) return ''
  const free = MEMBERS.includes(source) ? '' : '免费'
  const left = Number(remaining ?? limit)
  return left > 0 ? `今日还可${free}用 ${left}/${limit} 次` : `今日 ${limit} 次${free && `${free}额度`}已用完`
}

const DAY = 86_400
const HOUR = 3600

/** How long a free opening still lasts; empty when nothing says so. */
export function freeTimeLeftText(seconds: number | null | undefined) {
  if (!seconds || seconds <= 0) return ''
  if (seconds >= DAY) return `还剩 ${Math.floor(seconds / DAY)} 天`
  return seconds >= HOUR ? `还剩 ${Math.floor(seconds / HOUR)} 小时` : '不足 1 小时结束'
}

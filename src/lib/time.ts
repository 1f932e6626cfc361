type DateInput = Date | string | number | null | undefined

/** A date, or null when the value holds none. */
export function parseDateInput(value: DateInput) {
  if (value === null || value === undefined || value === '') return null
  // WebKit on older phones reads "2025-12-21 14:05" only with the T
  const date =
    value instanceof Date
      ? value
      : new Date(typeof value === 'string' ? value.replace(/^(\d{4}-\d{2}-\d{2}) (?=\d)/, '$1T') : value)
  return Number.isNaN(date.getTime()) ? null : date
}

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** "3小时前" within a week, then what `later` makes of the date. */
function timeAgo(value: DateInput, later: (date: Date) => string) {
  const date = parseDateInput(value)
  if (!date) return ''
  const age = Date.now() - date.getTime()
  if (age < MINUTE) return '刚刚'
  if (age < HOUR) return `${Math.floor(age / MINUTE)}分钟前`
  if (age < DAY) return `${Math.floor(age / HOUR)}小时前`
  return age < 7 * DAY ? `${Math.floor(age / DAY)}天前` : later(date)
}

export const formatTimeAgo = (value: DateInput) =>
  timeAgo(value, (date) => date.toLocaleDateString('zh-CN', { month: 'short', day: 'numeric' }))

/** "03-07" this year, "2023-03-07" before. */
const shortDay = (date: Date) => localDay(date).slice(date.getFullYear() === new Date().getFullYear() ? 5 : 0)

/** The community's form in lists. */
export const formatRelativeTime = (value: DateInput) => timeAgo(value, shortDay)

/** The same with the time of day behind a date. */
export const formatPostTime = (value: DateInput) =>
  timeAgo(value, (date) => `${shortDay(date)} ${clockOf(date)}`)

/** "07" */
export const two = (part: number) => String(part).padStart(2, '0')
const clockOf = (date: Date) => `${two(date.getHours())}:${two(date.getMinutes())}`

/** The day on this phone's calendar as YYYY-MM-DD. */
export const localDay = (date: Date) =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** "日" to "六" */
export const weekday = (date: Date) => '日一二三四五六'.charAt(date.getDay())

/** "14:05", or the empty text. */
export function formatClock(value: DateInput) {
  const date = parseDateInput(value)
  return date ? clockOf(date) : ''
}

/** "2025-12-21 14:05", or the empty text. */
export function formatDateTime(value: DateInput) {
  const date = parseDateInput(value)
  return date ? `${localDay(date)} ${clockOf(date)}` : ''
}

/** "12月21日 14:05", or the empty text. */
export function formatMonthDay(value: DateInput) {
  const date = parseDateInput(value)
  return date ? `${date.getMonth() + 1}月${date.getDate()}日 ${clockOf(date)}` : ''
}

/** "今天 14:05", else "2025-12-21", or the empty text. */
export function formatShortDate(value: DateInput) {
  const date = parseDateInput(value)
  if (!date) return ''
  return localDay(date) === localDay(new Date()) ? `今天 ${clockOf(date)}` : localDay(date)
}

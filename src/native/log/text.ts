/** Names whose values never reach the log. A bare "code" stays: errors and ads tell theirs under it. */
export const SECRET_KEY_RE =
  /token|passw|passphrase|pwd|secret|authorization|credential|cookie|captcha|(?:sms|verif\w*|auth)[_-]?code|exam[_-]?session|(?:^|[^o])phone|mobile|id[_-]?card|id[_-]?(?:no|number)\b/i

const MASK = '***'
const MAX_INNER_TEXT = 300
/** The same names in running text: `"password": "x"`, `?token=x`, `Authorization: Bearer x`. */
const SECRET_TEXT_RE = new RegExp(
  String.raw`(?<name>(?:${SECRET_KEY_RE.source})[\w.-]*"?\s*[:=]\s*)` +
    String.raw`(?:"(?:[^"\\]|\\.)*"?|(?:Bearer |Basic )?[^&,;}\s]+)`,
  'gi',
)

interface FailedCall {
  isAxiosError?: boolean
  config?: { method?: string; url?: string }
  request?: unknown
  response?: { status?: number }
  status?: number
  code?: string
  message?: string
}

const maskText = (text: string) => text.replace(SECRET_TEXT_RE, `$<name>${MASK}`)

/** An object in JSON, so that what it holds can be masked by name; anything else is null. */
function objectIn(text: string): unknown {
  if (!/^\s*[[{]/.test(text)) return null
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

const isFailedCall = (value: object): value is FailedCall =>
  'isAxiosError' in value || ('config' in value && 'request' in value)

/** Errors and failed calls in one line: a call's own fields would bring its body and headers along. */
function told(value: unknown) {
  if (!value || typeof value !== 'object') return null
  if (isFailedCall(value)) {
    const { config, response, status, code, message } = value
    const outcome = response?.status ?? status ?? code ?? 'network'
    return maskText(
      `${(config?.method ?? 'get').toUpperCase()} ${config?.url} → ${outcome}: ${message ?? ''}`,
    )
  }
  return value instanceof Error ? maskText(`${value.name}: ${value.message}`) : null
}

/** Any value as text for the log, without what nobody else may read. */
export function stringify(value: unknown, depth = 0): string {
  if (value === undefined || value === null) return ''
  if (typeof value === 'string') {
    const inner = objectIn(value)
    return inner ? stringify(inner, depth) : maskText(value)
  }
  if (typeof value !== 'object') return String(value)
  const line = told(value)
  if (line !== null) return line
  const seen = new WeakSet()
  try {
    return JSON.stringify(value, function (this: Record<string, unknown>, name: string, shown: unknown) {
      if (name && SECRET_KEY_RE.test(name)) return MASK
      // the value itself: its toJSON may already have laid everything open
      const short = told(this[name])
      if (short !== null) return short
      const inner = typeof shown === 'string' ? (objectIn(shown) ?? shown) : shown
      if (typeof inner === 'string') {
        const text = maskText(inner)
        return text.length > MAX_INNER_TEXT ? `${text.slice(0, MAX_INNER_TEXT)}…` : text
      }
      if (!inner || typeof inner !== 'object') return inner
      if (seen.has(inner)) return '[circular]'
      seen.add(inner)
      return inner
    })
  } catch {
    return depth ? '[object]' : Object.prototype.toString.call(value)
  }
}

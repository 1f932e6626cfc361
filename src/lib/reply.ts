/** What pages read of a failed call, whatever client it came from. */
export interface Refusal {
  status?: number
  code?: string
  message?: string
  /** The client has already shown its own dialog. */
  handled: boolean
}

interface FailedCall {
  response?: { status?: number; data?: { detail?: unknown } }
  status?: number
  detail?: unknown
  friendlyMessage?: string
  _quotaHandled?: boolean
  _vipHandled?: boolean
  _loginEnded?: boolean
}

type Detail = string | { code?: string; message?: string } | null | undefined

const detailOf = (failure: FailedCall) => (failure.response?.data?.detail ?? failure.detail) as Detail

/** All that a refusal of one code says, where a page reads more than its message; null for any other failure. */
export function refusalDetail<T extends { code?: string }>(error: unknown, code: string): T | null {
  const detail = detailOf((error ?? {}) as FailedCall)
  return typeof detail === 'object' && detail?.code === code ? (detail as T) : null
}

/** Status, code and message of a refused call; streams and REST calls alike. */
export function refusalOf(error: unknown): Refusal {
  const failure = (error ?? {}) as FailedCall
  const detail = detailOf(failure)
  const parts = typeof detail === 'string' ? { message: detail } : (detail ?? {})
  return {
    status: failure.response?.status ?? failure.status,
    code: 'code' in parts ? parts.code : undefined,
    message: parts.message,
    handled: Boolean(failure._quotaHandled || failure._vipHandled || failure._loginEnded),
  }
}

/** The text to show for a failed call; empty when the client has already shown its dialog. */
export function errorText(error: unknown, fallback: string) {
  const { message, handled } = refusalOf(error)
  if (handled) return ''
  return message || (error as FailedCall | null)?.friendlyMessage || fallback
}

interface Outcome {
  success?: boolean
  message?: string
}

/** The reply as it came; one that says `success: false` is thrown as a refusal with its message. */
export function refuseFailed<T>(reply: T): T {
  const { success, message } = (reply ?? {}) as Outcome
  if (success === false) throw Object.assign(new Error('Refused'), { friendlyMessage: message })
  return reply
}

/** The payload of a reply in the older envelope; throws when it was refused or has none. */
export function granted<T>(reply: Outcome & { data?: T | null }): T {
  const { data, message } = refuseFailed(reply)
  if (data === undefined || data === null)
    throw Object.assign(new Error('No data'), { friendlyMessage: message })
  return data
}

type Body = Record<string, unknown> | null | undefined

/** The payload under "data", or the body itself where a newer area answers bare. */
export function dataOf<T>(reply: unknown): T {
  const body = reply as Body
  return (body && typeof body === 'object' && 'data' in body ? body.data : body) as T
}

/** The rows of a list reply: bare, under "items", or under "data" or a named list inside it. */
export function itemsOf<T>(reply: unknown, name?: string): T[] {
  const body = reply as Body
  const inner = dataOf<Body>(body)
  const found = [body, body?.items, inner, inner?.items, name && inner?.[name], name && body?.[name]].find(
    Array.isArray,
  )
  return (found ?? []) as T[]
}

/** The one record of a reply: under its own name, also inside "data", or the data itself. Null when there is none. */
export function recordOf<T>(reply: unknown, name: string): T | null {
  const body = reply as Body
  const inner = body?.data as Body
  return (body?.[name] || inner?.[name] || inner || null) as T | null
}

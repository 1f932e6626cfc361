import { isCancel, type AxiosError, type InternalAxiosRequestConfig } from 'axios'
import { later } from '@/lib/later'
import { callFinished } from './calls'
import { handleForcedLogout, sentByCurrentLogin } from './forcedLogout'
import { isGuestUser } from './identity'
import { memberGateDialog } from './memberGate'
import { isOffline, notifyNetworkError } from './network'
import { decryptResponseBody, isEncryptedResponse } from './secureTransport'

interface RefusalDetail {
  code?: string
  message?: string
  feature?: string
  privilege_name?: string
  privilege_key?: string
}

/** What a failed call rejects with. */
export interface CallError extends AxiosError<{ detail?: unknown } | null | undefined> {
  config: InternalAxiosRequestConfig
  /** The text to show the user. */
  friendlyMessage?: string
  /** The client has already offered membership. */
  _quotaHandled?: boolean
  _vipHandled?: boolean
  /** The client says itself that the login has ended. */
  _loginEnded?: boolean
}

export type Resend = (options: InternalAxiosRequestConfig) => Promise<unknown>

/** Turns a failed call into what the app does about it, and rejects with the same error. */
export async function handleResponseError(error: CallError, resend: Resend): Promise<unknown> {
  if (!error.config || isCancel(error)) throw error
  await makeReadable(error)
  const { config, response } = error
  const status = response?.status
  const code = asRefusal(response?.data?.detail)?.code ?? error.code
  const call = callFinished(config, { status, code, message: error.message })
  console.error(`响应错误: ${call.method} ${call.path}`, status ?? '', code ?? '', error.message)

  if (!response) {
    networkFailed(error)
    throw error
  }
  nameInvalidFields(error)
  const detail = response.data?.detail
  const refusal = asRefusal(detail)
  if (status === 429) {
    tell(error, refusal?.message || (typeof detail === 'string' && detail) || '访问过于频繁，请稍后再试')
  } else if (status === 403 && refusal) {
    if (refusal.code === 'FORCE_LOGOUT') return handleForcedLogout(error, resend)
    if (refusal.code === 'QUOTA_EXCEEDED') quotaExceeded(error, refusal)
    if (refusal.code === 'VIP_REQUIRED' && !config._skipVipGate) membersOnly(error, refusal)
  } else if (status === 401 && !config._skipAuthErrorHandling) {
    // also for calls that are refused after the one that opened the dialog
    error._loginEnded = config.headers.has('X-Login-Token')
    if (isGuestUser()) console.info('Guest mode: ignoring 401 error')
    else if (sentByCurrentLogin(error))
      later(async () =>
        (await import('@/store/session')).sessionEnded(
          (typeof detail === 'string' && detail) || '用户不存在或已被删除，请重新登录',
        ),
      )
  }
  throw error
}

const asRefusal = (detail: unknown) =>
  detail && typeof detail === 'object' && !Array.isArray(detail) ? (detail as RefusalDetail) : null

/** A refused download carries its reason as bytes, an encrypted call as an envelope. */
async function makeReadable({ config, response }: CallError) {
  if (!response) return
  const body: unknown = response.data
  try {
    if (isEncryptedResponse(response.headers, config))
      response.data = (await decryptResponseBody(config, body)) as typeof response.data
    else if (body instanceof Blob || body instanceof ArrayBuffer)
      response.data = JSON.parse(await new Response(body).text())
  } catch {
    // stays as it came
  }
}

/** Puts a text where callers look for one. */
function tell(error: CallError, text: string) {
  error.friendlyMessage = text
  const body = error.response?.data
  if (body && typeof body === 'object') body.detail = text
}

function nameInvalidFields(error: CallError) {
  const entries = error.response?.data?.detail
  if (!Array.isArray(entries)) return
  const named = entries.some(
    (entry: { loc?: unknown } | null) => Array.isArray(entry?.loc) && entry.loc.at(-1),
  )
  tell(error, named ? '提交的内容不完整或格式不对，请检查后重试' : '请求参数有误，请稍后重试')
}

function networkFailed(error: CallError) {
  const slow = error.code === 'ECONNABORTED' || /timeout/i.test(error.message)
  error.friendlyMessage = slow ? '网络较慢，请求超时，请稍后重试' : '网络连接失败，请检查网络后重试'
  const { _skipAuthErrorHandling, _silentNetworkError } = error.config
  if (!_skipAuthErrorHandling && !_silentNetworkError && !isOffline())
    notifyNetworkError(error.friendlyMessage)
}

const promptOpen = { quota: false, vip: false }

/** One prompt of a kind at a time, however many calls are refused together. */
function offerMembership(kind: keyof typeof promptOpen, title: string, text: string, feature: string) {
  if (promptOpen[kind]) return
  promptOpen[kind] = true
  const closed = () => (promptOpen[kind] = false)
  memberGateDialog({ title, body: `${text}\n\n是否前往开通会员？`, feature }).then(closed, closed)
}

function quotaExceeded(error: CallError, { message, feature = '' }: RefusalDetail) {
  error._quotaHandled = true
  offerMembership('quota', '今日次数已用完', message || '今日使用次数已用完，开通会员可无限畅享', feature)
}

function membersOnly(error: CallError, { message, privilege_name: name, privilege_key: key }: RefusalDetail) {
  error._vipHandled = true
  const text = message || `${name ? `「${name}」` : '该功能'}为会员专享功能，开通会员即可使用`
  offerMembership('vip', name || '会员专享功能', text, key || name || '')
}

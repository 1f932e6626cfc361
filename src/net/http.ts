import axios, {
  AxiosError,
  type AxiosInstance,
  type AxiosRequestConfig,
  type AxiosResponse,
  type InternalAxiosRequestConfig,
} from 'axios'
import { isOfflinePage } from '@/lib/page'
import { API_BASE, encoded } from './base'
import { callFinished } from './calls'
import { handleResponseError, type CallError } from './errors'
import { generateRequestId, identityHeaders } from './identity'
import { decryptResponseBody, encryptRequestConfig, isEncryptedResponse } from './secureTransport'

export { onCallFinished, type FinishedCall } from './calls'
export type { CallError } from './errors'
export { generateRequestId, isGuestUser } from './identity'
export { isOffline, notifyNetworkError } from './network'

declare module 'axios' {
  interface AxiosRequestConfig {
    /** No forced-logout or 401 reaction and no network toast for this call. */
    _skipAuthErrorHandling?: boolean
    /** A 403 VIP_REQUIRED reaches the caller without the member gate. */
    _skipVipGate?: boolean
    /** No network toast for this call. */
    _silentNetworkError?: boolean
    // the client's own marks
    _logT0?: number
    _forceLogoutRetried?: boolean
    _graceRetried?: boolean
    __aesKey?: CryptoKey
    __plainData?: string
  }
}

export type CallOptions = AxiosRequestConfig
/** What a call with `responseType: 'blob'` resolves to. */
export type FileReply = AxiosResponse<Blob>

/** Every call resolves to the reply's body; one with `responseType: 'blob'` to the whole reply. */
export interface HttpClient extends Pick<AxiosInstance, 'defaults' | 'interceptors' | 'getUri'> {
  <T = unknown>(options: CallOptions): Promise<T>
  get<T = unknown>(path: string, options?: CallOptions): Promise<T>
  delete<T = unknown>(path: string, options?: CallOptions): Promise<T>
  post<T = unknown>(path: string, body?: unknown, options?: CallOptions): Promise<T>
  put<T = unknown>(path: string, body?: unknown, options?: CallOptions): Promise<T>
  patch<T = unknown>(path: string, body?: unknown, options?: CallOptions): Promise<T>
}

const TWENTY_MINUTES = 1_200_000

export const request = axios.create({
  adapter: 'xhr',
  baseURL: API_BASE,
  // no path may carry the login to another host
  allowAbsoluteUrls: false,
  timeout: TWENTY_MINUTES,
  headers: { 'Content-Type': 'application/json' },
  paramsSerializer: { encode: encoded },
}) as HttpClient

async function attachRequestHeaders(call: InternalAxiosRequestConfig) {
  call._logT0 = performance.now()
  if (!call.headers.has('X-Request-ID')) call.headers.set('X-Request-ID', generateRequestId())
  call.headers.set(identityHeaders({ versions: true, device: true, createDeviceId: true }))
  // under the default type a form would be turned into JSON
  if (call.data instanceof FormData) call.headers.setContentType(false)
  return isOfflinePage ? call : encryptRequestConfig(call)
}

/** What the login page of a guest network or a proxy answers to every call, with status 200. */
const isWebPage = ({ data, headers }: AxiosResponse) =>
  data instanceof Blob || data instanceof ArrayBuffer
    ? /^text\/html\b/i.test(String(headers['content-type']))
    : typeof data === 'string' && /^\s*<(!doctype|html)\b/i.test(data)

async function unwrapResponse(response: AxiosResponse) {
  const { config, status, data, headers } = response
  if (isWebPage(response)) {
    const error = new AxiosError('A web page answered', AxiosError.ERR_NETWORK, config)
    return handleResponseError(error as CallError, request)
  }
  callFinished(config, { status })
  if (config.responseType === 'blob') return response
  if (!isEncryptedResponse(headers, config)) return data
  try {
    return await decryptResponseBody(config, data)
  } catch {
    console.error('[secureTransport] decrypt response failed:', config.url)
    throw new AxiosError('The reply could not be opened', AxiosError.ERR_BAD_RESPONSE, config)
  }
}

request.interceptors.request.use(attachRequestHeaders)
request.interceptors.response.use(unwrapResponse, (error: CallError) => handleResponseError(error, request))

export default request

import axios, { type AxiosInstance, type AxiosRequestConfig, type AxiosResponse } from 'axios'
import { API_BASE } from './base'

declare module 'axios' {
  interface AxiosRequestConfig {
    /** No forced-logout or 401 reaction and no network toast for this call. */
    _skipAuthErrorHandling?: boolean
    /** A 403 VIP_REQUIRED reaches the caller without the member gate. */
    _skipVipGate?: boolean
    /** No network toast for this call. */
    _silentNetworkError?: boolean
  }
}

export type CallOptions = AxiosRequestConfig
/** What a call with `responseType: 'blob'` resolves to. */
export type FileReply = AxiosResponse<Blob>

/** Every call resolves to the reply's body; one with `responseType: 'blob'` to the whole reply. */
export interface HttpClient extends Pick<AxiosInstance, 'defaults' | 'interceptors'> {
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
  timeout: TWENTY_MINUTES,
  headers: { 'Content-Type': 'application/json' },
}) as HttpClient

request.interceptors.response.use(
  (response) => (response.config.responseType === 'blob' ? response : response.data) as AxiosResponse,
)

export default request

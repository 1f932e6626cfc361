import type { AxiosProgressEvent } from 'axios'
import { addedOptions } from '@/lib/callOptions'
import { checkPath, encoded } from '@/net/base'
import { request, type CallOptions } from '@/net/http'

export { addedOptions, withOptions } from '@/lib/callOptions'
export type { AxiosProgressEvent as UploadProgress } from 'axios'
export type { CallOptions, FileReply } from '@/net/http'

export type Id = string | number

export interface PageQuery {
  page?: number
  page_size?: number
}

/** A page of a list in the newer areas; the older ones keep their rows under "data". */
export interface ListPage<Row> {
  items: Row[]
  total: number
  total_pages?: number
  has_more?: boolean
}

/** The envelope of the older areas. */
export interface ApiResult<Data = unknown> {
  success: boolean
  data: Data
  message?: string
}

/** A path with its ids encoded: at`/user/profile/${id}`. */
export const at = (parts: TemplateStringsArray, ...ids: Id[]) =>
  String.raw({ raw: parts }, ...ids.map(encoded))

async function send<Reply>(path: string, call: () => Promise<Reply>) {
  checkPath(path)
  return call()
}

function merge(query: object | undefined, options: CallOptions[]): CallOptions {
  const { mayTake, ...added } = addedOptions()
  const call: CallOptions = Object.assign(query ? { params: query } : {}, ...options, added)
  if (call.timeout) mayTake?.(call.timeout)
  return call
}

const reading =
  (verb: 'get' | 'delete') =>
  <Reply = unknown>(path: string, query?: object, ...options: CallOptions[]) =>
    send<Reply>(path, () => request[verb]<Reply>(path, merge(query, options)))

const writing =
  (verb: 'post' | 'put' | 'patch') =>
  <Reply = unknown>(path: string, body?: object, ...options: CallOptions[]) =>
    send<Reply>(path, () => request[verb]<Reply>(path, body, merge(undefined, options)))

export const get = reading('get')
export const del = reading('delete')
export const post = writing('post')
export const put = writing('put')
export const patch = writing('patch')

/** Posts a form; without this header the client's own would turn it into JSON. */
export const upload = <Reply = unknown>(path: string, body: FormData, ...options: CallOptions[]) =>
  post<Reply>(path, body, { headers: { 'Content-Type': 'multipart/form-data' } }, ...options)

/** Stands where a call has options but no query or body. */
export const none = undefined

export const seconds = (count: number): CallOptions => ({ timeout: count * 1000 })
export const blob: CallOptions = { responseType: 'blob' }
export const bytes: CallOptions = { responseType: 'arraybuffer' }
export const noVipPrompt: CallOptions = { _skipVipGate: true }
export const noSessionPrompt: CallOptions = { _skipAuthErrorHandling: true }
export const quietNetwork: CallOptions = { _silentNetworkError: true }
export const progress = (report?: (event: AxiosProgressEvent) => void): CallOptions =>
  report ? { onUploadProgress: report } : {}

/** Browsers finish up to 64 KB for a page that has gone; encrypted, a body grows by a third. */
const SMALL_BYTES = 45_000
/** For drafts: the call arrives also when the page is closed or reloaded meanwhile. */
export const outlivesPage = (body: object): CallOptions =>
  new Blob([JSON.stringify(body)]).size < SMALL_BYTES
    ? { adapter: 'fetch', fetchOptions: { keepalive: true } }
    : {}

// When a member is left out. Absent members are never sent, and null only in a body.
type Maybe<Value> = Value | null | undefined

/** Unless absent or null. */
const given = <Value>(value: Maybe<Value>) => value ?? undefined
/** Unless absent, null or an empty text. */
export const filled = <Value>(value: Maybe<Value>) => (value === '' ? undefined : given(value))
/** Unless absent, null, an empty text, 0 or false. */
export const truthy = <Value>(value: Maybe<Value>) => value || undefined
/** Unless absent, null or a text of blanks; sent as it is. */
export const notBlank = <Value>(value: Maybe<Value>) =>
  typeof value === 'string' && !value.trim() ? undefined : given(value)
/** Without the blanks around it, unless nothing remains. */
export const trimmed = (text: Maybe<string>) => text?.trim() || undefined
/** Unless the list is absent or empty. */
export const someOf = <Item>(list: Maybe<Item[]>) => (list?.length ? list : undefined)

/** A multipart body; empty parts are left out. */
export function form(parts: Record<string, Maybe<Blob | Id>>) {
  const body = new FormData()
  for (const [name, part] of Object.entries(parts)) {
    if (part instanceof Blob) body.append(name, part)
    else if (filled(part) !== undefined) body.append(name, String(part))
  }
  return body
}

/** A recording as it travels in a JSON body. */
export async function audioPart(audio: Blob) {
  const address = await new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(new Error('读取音频数据失败'))
    reader.readAsDataURL(audio)
  })
  const [, base64 = ''] = address.split(';base64,')
  return { base64, type: audio.type || 'audio/webm' }
}

export interface AlipayOrderInfo {
  success?: boolean
  /** The order was settled without Alipay. */
  settled?: boolean
  order_str?: string
}

/** What every paid order can do, whatever it buys. */
export const paidOrders = <Order = unknown>(base: string) => ({
  getOrder: (id: Id) => get<{ data: Order }>(base + at`/${id}`),
  cancelOrder: (id: Id) => post(base + at`/${id}/cancel`),
  payAlipay: (id: Id) => post<AlipayOrderInfo>(base + at`/${id}/pay/alipay`),
  queryAlipay: (id: Id) => get<{ status: string }>(base + at`/${id}/pay/alipay/status`),
  payWallet: (id: Id) => post(base + at`/${id}/pay/wallet`),
  settleFree: (id: Id) => post(base + at`/${id}/pay/free`),
})

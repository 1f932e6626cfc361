import { isIP } from 'node:net'
import type { MiddlewareHandler } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import { refuse } from './refuse'

/** What stands before every area, so that none has to think of it: foreign pages, and the size and form of bodies. */

const parsed = (address: string) => (URL.canParse(address) ? new URL(address) : null)

/** True when a page of another site sends a call, or one that reached this server by a foreign name. */
export function isForeign(host: string | undefined, origin: string | undefined) {
  if (host === undefined) return false
  const { hostname = '' } = parsed(`http://${host}`) ?? {}
  const here = /^(.+\.)?localhost$/.test(hostname) || isIP(hostname.replace(/^\[|\]$/g, '')) > 0
  return !here || (origin !== undefined && parsed(origin)?.host !== host)
}

export const ownPagesOnly: MiddlewareHandler = (c, next) =>
  isForeign(c.req.header('host'), c.req.header('origin')) ? refuse(403, '只接受本站页面的请求') : next()

const MEGABYTE = 2 ** 20
/** Where pictures and sound travel inside JSON. */
const WITH_FILES = /^\/api\/(speech|patient-workspace\/voice-sessions|user\/avatar)\//

const upTo = (megabytes: number) =>
  bodyLimit({ maxSize: megabytes * MEGABYTE, onError: () => refuse(413, '内容太大，无法上传') })
const [plain, withFiles] = [upTo(1), upTo(20)]

export const notTooBig: MiddlewareHandler = (c, next) => {
  const isForm = c.req.header('content-type')?.startsWith('multipart/')
  return (isForm || WITH_FILES.test(c.req.path) ? withFiles : plain)(c, next)
}

function read(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/** After it, `c.req.json()` always gives an object; one without members when nothing was sent. */
export const objectsOnly: MiddlewareHandler = async (c, next) => {
  const type = c.req.header('content-type') ?? 'application/json'
  if (c.req.method === 'GET' || !/json|text/.test(type)) return next()
  const { url, method, headers } = c.req.raw
  const text = await c.req.raw.text()
  const body = text.trim() ? read(text) : {}
  if (typeof body !== 'object' || !body || Array.isArray(body)) return refuse(400, '请求格式不正确')
  c.req.raw = new Request(url, { method, headers, body: text.trim() || '{}' })
  return next()
}

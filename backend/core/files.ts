import { randomUUID } from 'node:crypto'
import type { Hono } from 'hono'
import { refuse } from './refuse'
import { read, write } from './world'

const BASE = '/files/'

/** Keeps a picture, a recording or a log, and gives the address at which everybody who knows it can read it. */
export function keepFile(bytes: Uint8Array, type: string) {
  const id = randomUUID()
  write('INSERT INTO files VALUES (?, ?, ?)', id, type, Buffer.from(bytes))
  return `/api${BASE}${id}`
}

/** Takes back a kept file. An address from elsewhere is left alone. */
export function dropFile(address: string | null | undefined) {
  const [, id] = address?.split(`/api${BASE}`) ?? []
  if (id) write('DELETE FROM files WHERE id = ?', id)
}

/** Players ask for a part of a recording; phones play none that is only sent whole. */
function part(range: string | undefined, size: number) {
  const [, from = '', to = ''] = /^bytes=(\d*)-(\d*)$/.exec(range ?? '') ?? []
  if (!from && !to) return null
  const start = from ? Number(from) : Math.max(0, size - Number(to))
  const end = from && to ? Math.min(Number(to), size - 1) : size - 1
  return { start, end }
}

/** Kept files are read without identity, because pictures and players send none. */
export function fileRoutes(api: Hono) {
  api.get(`${BASE}:id`, (c) => {
    const [file] = read<{ type: string; bytes: ArrayBuffer }>(
      'SELECT type, bytes FROM files WHERE id = ?',
      c.req.param('id'),
    )
    if (!file) return refuse(404, '文件不存在或已删除')
    const { type } = file
    const bytes = new Uint8Array(file.bytes)
    const headers = {
      'Content-Type': type,
      'Cache-Control': 'private, max-age=31536000, immutable',
      'Accept-Ranges': 'bytes',
      // what somebody has sent in is never run as a page of this site
      'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'; sandbox",
      'X-Content-Type-Options': 'nosniff',
    }
    const wanted = part(c.req.header('range'), bytes.length)
    if (!wanted) return c.body(bytes, 200, headers)
    const { start, end } = wanted
    if (start > end) return c.body(null, 416, { 'Content-Range': `bytes */${bytes.length}` })
    return c.body(bytes.slice(start, end + 1), 206, {
      ...headers,
      'Content-Range': `bytes ${start}-${end}/${bytes.length}`,
    })
  })
}

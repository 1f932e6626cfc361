import type { Context } from 'hono'
import { saved } from './world'

/** Answers with what the client's type says. Files and refusals go without. */
export const reply = <T extends object>(c: Context, body: NoInfer<T>) => c.json(body)

const positive = (text: string | undefined, otherwise: number) => {
  const value = Number(text)
  return Number.isInteger(value) && value > 0 ? value : otherwise
}

/** One page of the rows, by whichever paging form the call uses: page, limit with offset or before, limit. */
export function paged<T>(c: Context, rows: readonly T[], defaultSize = 20) {
  const query = c.req.query()
  const total = rows.length
  const size = Math.min(
    positive(query.page_size ?? query.pageSize ?? query.per_page ?? query.limit, defaultSize),
    500,
  )
  const before = query.before
  if (before) {
    const older = rows.filter((row) => String((row as { created_at?: string }).created_at) < before)
    return { items: older.slice(0, size), total, has_more: older.length > size }
  }
  const page = positive(query.page, 1)
  const start = query.limit ? Math.max(0, Number(query.offset) || 0) : (page - 1) * size
  return {
    items: rows.slice(start, start + size),
    total,
    page,
    page_size: size,
    total_pages: Math.ceil(total / size),
    has_more: start + size < total,
  }
}

export type Send = (frame: Record<string, unknown>) => Promise<void>

/**
 * A server-sent-event reply. A frame leaves once the world remembers what came before it; `send` waits while the
 * reader is slow and throws once it is gone.
 */
export function sse(c: Context, run: (send: Send) => Promise<void>) {
  const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>()
  const writer = writable.getWriter()
  const encoder = new TextEncoder()
  const cutAfter = c.get('cutAfter') as number | undefined
  let frames = 0
  const send: Send = async (frame) => {
    if (cutAfter !== undefined && frames++ >= cutAfter) throw new Error('cut')
    await saved()
    await writer.write(encoder.encode(`data: ${JSON.stringify(frame)}\n\n`))
  }
  run(send).then(
    () => writer.close().catch(() => undefined),
    (error: unknown) => {
      if (error instanceof Error && error.message === 'cut') return writer.abort(error).catch(() => undefined)
      return writer.close().catch(() => undefined)
    },
  )
  return new Response(readable, {
    headers: { 'Content-Type': 'text/event-stream; charset=utf-8', 'Cache-Control': 'no-store' },
  })
}

/** Answers that a test ordered for the next streams. */
export const orderedReplies: Array<{ text: string; pieces: number; everyMs: number }> = []

export const pause = (ms: number) => new Promise<void>((done) => setTimeout(done, ms))

/**
 * Streams a text the way people read along: a few characters at a time, then the done frame. `spoken` keeps what
 * was said before the frame leaves, and may add to it.
 */
export async function speak(
  send: Send,
  text: string,
  spoken?: (text: string) => Record<string, unknown> | void,
) {
  const ordered = orderedReplies.shift()
  const full = ordered?.text ?? text
  const characters = [...full]
  const size = ordered ? Math.max(1, Math.ceil(characters.length / ordered.pieces)) : 2
  for (let from = 0; from < characters.length; from += size) {
    await send({ type: 'delta', text: characters.slice(from, from + size).join('') })
    await pause(ordered?.everyMs ?? 30)
  }
  await send({ type: 'done', text: full, ...spoken?.(full) })
}

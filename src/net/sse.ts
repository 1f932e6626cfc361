import { API_BASE, checkPath } from './base'
import { generateRequestId, identityHeaders } from './identity'

export interface StreamFrame {
  /** "delta", "done" or "error"; other types are for callers that read frames themselves. */
  type?: string
  text?: string
  message?: string
  [field: string]: unknown
}

export interface StreamOptions {
  /** The text that arrived since the last call, at most once per display frame, and the whole text so far. */
  onDelta?: (piece: string, text: string) => void
  /** Without a frame when the answer came without one. */
  onDone?: (text: string, frame?: StreamFrame) => void
  onError?: (message: string, text: string) => void
  /** Fetches the whole answer at once where the stream brings nothing. */
  fallback?: () => Promise<string | null | undefined>
  /** How many milliseconds may pass without a frame before the answer counts as broken off. */
  silence?: number
}

export interface StreamResult {
  ok: boolean
  text: string
  error?: string
}

/** A stream that the backend refused. */
export class StreamRefused extends Error {
  readonly isHttpError = true
  constructor(
    readonly status: number,
    readonly detail: unknown,
  ) {
    super(`bad response ${status}`)
  }
}

const CLOSING_MS = 3000
const SILENCE_MS = 60_000

export const streamAuthHeaders = (): Record<string, string> => ({
  'Content-Type': 'application/json',
  ...identityHeaders(),
  'X-Request-ID': generateRequestId(),
})

/** Yields the JSON frames of a server-sent-event reply as they arrive; the reading ends with the loop. */
export async function* readSseFrames<Frame extends object = StreamFrame>(
  response: Response,
  signal?: AbortSignal,
): AsyncGenerator<Frame, void, void> {
  const reader = response.body?.getReader()
  if (!reader) return
  const stop = () => void reader.cancel().catch(() => undefined)
  signal?.addEventListener('abort', stop, { once: true })
  const decoder = new TextDecoder()
  let buffer = ''
  try {
    for (;;) {
      const { done, value } = await reader.read()
      signal?.throwIfAborted()
      if (done) return
      buffer += decoder.decode(value, { stream: true })
      const frames = buffer.split('\n\n')
      buffer = frames.pop() ?? ''
      for (const text of frames) {
        const frame = parseFrame<Frame>(text)
        if (frame) yield frame
      }
    }
  } finally {
    signal?.removeEventListener('abort', stop)
    stop()
  }
}

function parseFrame<Frame extends object>(text: string) {
  const line = text.trim()
  if (!line.startsWith('data:')) return null
  try {
    const frame: unknown = JSON.parse(line.slice('data:'.length))
    return frame && typeof frame === 'object' ? (frame as Frame) : null
  } catch {
    return null
  }
}

/** Asks for an answer that grows while it is read. Rejects only when the backend refuses it. */
export async function streamSSE(
  path: string,
  body?: unknown,
  { onDelta, onDone, onError, fallback, silence = SILENCE_MS }: StreamOptions = {},
  signal?: AbortSignal,
): Promise<StreamResult> {
  const connection = openConnection(silence, signal)
  let text = ''
  let frames: AsyncGenerator<StreamFrame, void> | undefined
  let last: StreamFrame | undefined
  let failure: unknown
  const pieces = onDelta && gather((piece) => onDelta(piece, text))

  const finished = (frame?: StreamFrame): StreamResult => {
    onDone?.(text, frame)
    return { ok: true, text }
  }
  const failed = (error: string): StreamResult => {
    onError?.(error, text)
    return { ok: false, text, error }
  }

  try {
    checkPath(path)
    const response = await fetch(path.startsWith('http') ? path : API_BASE + path, {
      method: 'POST',
      headers: streamAuthHeaders(),
      body: JSON.stringify(body ?? {}),
      signal: connection.signal,
    })
    if (!response.ok || !response.body) throw await refusal(response)
    frames = readSseFrames(response, connection.signal)
    last = await readAnswer(frames, connection.heard, (piece) => {
      text += piece
      pieces?.add(piece)
    })
  } catch (error) {
    failure = error
  }
  pieces?.flush()

  if (last && frames) {
    text = last.text || text
    if (last.type === 'error') {
      connection.end()
      return failed(last.message || '生成失败')
    }
    const result = finished(last)
    await closed(frames)
    connection.end()
    return result
  }
  // the backend has the question, and must not get it a second time
  const silent = connection.signal.aborted
  connection.end()
  const aborted = { ok: false, text, error: 'aborted' }
  if (signal?.aborted) return aborted
  if (text && !failure) return finished()

  const refused = failure instanceof StreamRefused ? failure : null
  if (failure && !refused) console.error('[sse] failed', messageOf(failure))
  if (fallback && !text && !silent && (!refused || refused.status >= 500 || refused.status === 404)) {
    const answer = await fallback().catch(() => console.warn('[sse] fallback failed'))
    if (signal?.aborted) return aborted
    if (answer) {
      const reason = refused
        ? `http ${refused.status}`
        : failure
          ? messageOf(failure)
          : 'stream closed with no data'
      console.warn(`[sse] fallback to blocking request: ${reason}`)
      text = answer
      return finished()
    }
  }
  if (refused) throw refused
  return failed(failure ? '网络异常，请重试' : '连接中断，请重试')
}

const messageOf = (failure: unknown) => (failure instanceof Error && failure.message) || 'network error'

async function refusal(response: Response) {
  const body = (await response.json().catch(() => null)) as { detail?: unknown } | null
  return new StreamRefused(response.status, body?.detail)
}

/** Its signal aborts with the caller's, after too long a silence, and at the end: a browser has only few connections. */
function openConnection(silence: number, caller?: AbortSignal) {
  const reading = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  function end() {
    clearTimeout(timer)
    caller?.removeEventListener('abort', end)
    reading.abort()
  }
  function heard() {
    clearTimeout(timer)
    timer = setTimeout(end, silence)
  }
  heard()
  caller?.addEventListener('abort', end)
  if (caller?.aborted) end()
  return { signal: reading.signal, heard, end }
}

/** Hands on the pieces and returns the frame that ends the answer, when one comes. */
async function readAnswer(
  frames: AsyncGenerator<StreamFrame, void>,
  heard: () => void,
  add: (piece: string) => void,
) {
  for (;;) {
    const { done, value: frame } = await frames.next()
    heard()
    if (done) return
    if (frame.type === 'done' || frame.type === 'error') return frame
    if (frame.type === 'delta' && frame.text) add(frame.text)
  }
}

/** The backend may still be storing the answer; a dead connection must not hold the page, though. */
function closed(frames: AsyncGenerator<StreamFrame, void>) {
  const rest = async () => {
    while (!(await frames.next()).done);
  }
  return Promise.race([rest().catch(() => undefined), new Promise((done) => setTimeout(done, CLOSING_MS))])
}

/** A fast stream brings many pieces per display frame; the page draws once. */
function gather(deliver: (pieces: string) => void) {
  let waiting = ''
  let frame = 0
  const flush = () => {
    cancelAnimationFrame(frame)
    const pieces = waiting
    frame = 0
    waiting = ''
    if (pieces) deliver(pieces)
  }
  return {
    flush,
    add(piece: string) {
      waiting += piece
      frame ||= requestAnimationFrame(flush)
    },
  }
}

import { onScopeDispose, ref } from 'vue'
import { consultationAPI, type ReplyRequest } from '@/api/consultation'
import { limited, PATIENCE } from '@/lib/limited'
import { streamSSE, type StreamResult } from '@/net/sse'

interface Turn {
  /**
   * Gets the whole answer, or the empty text, in the same breath in which the growing one goes: the page draws the
   * change once.
   */
  take: (answer: string) => void
  /** An answer that is there already, so that nobody has to be asked. */
  known?: () => Promise<string>
}

/** One line to whoever sits opposite, and the answer while it grows. Leaving the page drops both. */
export function useConsultationTurn() {
  const waiting = ref(false)
  const partial = ref('')
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  const stream = (body: ReplyRequest) =>
    streamSSE(
      '/consultation/reply/stream',
      body,
      {
        onDelta: (_, text) => (partial.value = text),
        fallback: async () =>
          (await limited(() => consultationAPI.reply(body), PATIENCE.ai, leaving.signal)).reply,
      },
      leaving.signal,
    )

  /** Nothing happens while a turn still runs. Rejects when the backend refuses the line. */
  async function ask(body: ReplyRequest, { take, known }: Turn): Promise<StreamResult | undefined> {
    if (waiting.value) return
    waiting.value = true
    try {
      const text = await known?.()
      if (leaving.signal.aborted) return
      const result = text ? { ok: true, text } : await stream(body)
      if (leaving.signal.aborted) return
      take(result.text)
      return result
    } finally {
      waiting.value = false
      partial.value = ''
    }
  }

  return { waiting, partial, ask }
}

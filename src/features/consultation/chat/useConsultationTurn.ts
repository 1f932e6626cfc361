import { onScopeDispose, ref } from 'vue'
import { consultationAPI, type ReplyRequest } from '@/api/consultation'
import { streamSSE, type StreamResult } from '@/net/sse'

/** One line to whoever sits opposite, and the answer while it grows. Leaving the page drops both. */
export function useConsultationTurn() {
  const waiting = ref(false)
  const partial = ref('')
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  /**
   * `take` gets the whole answer, or the empty text, in the same breath in which the growing one goes: the page
   * draws the change once. Nothing happens while a turn still runs. Rejects when the backend refuses the line.
   */
  async function ask(body: ReplyRequest, take: (answer: string) => void): Promise<StreamResult | undefined> {
    if (waiting.value) return
    waiting.value = true
    try {
      const result = await streamSSE(
        '/consultation/reply/stream',
        body,
        {
          onDelta: (_, text) => (partial.value = text),
          fallback: async () => (await consultationAPI.reply(body)).reply,
        },
        leaving.signal,
      )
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

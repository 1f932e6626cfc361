import { computed, markRaw, shallowRef } from 'vue'
import type { ConsultationRecord } from '@/api/consultation'
import { errorText } from '@/lib/reply'
import { store } from '@/store'
import type { ConsultationMessage } from '@/store/types'
import { showToast } from '@/ui/toast'
import { useConsultationTurn } from './useConsultationTurn'
import { useDraft } from './useDraft'

const said = (line: Pick<ConsultationMessage, 'sender' | 'content' | 'canSpeak'>): ConsultationMessage => ({
  ...line,
  timestamp: new Date().toISOString(),
})

const spoken = (lines: ConsultationMessage[] = []) => lines.filter(({ sender }) => sender !== 'system')

interface Surroundings {
  onAnswer: () => void
  /** The record as the server has it now. */
  look: () => Promise<ConsultationRecord | null>
  /** An answer that breaks off is marked in the talk, without a notice. */
  quiet?: boolean
}

/** What the trainee types and sends, and what comes back into the running consultation. */
export function useInterview({ onAnswer, look, quiet = false }: Surroundings) {
  const { waiting, partial, ask } = useConsultationTurn()
  const draft = useDraft()

  /** The last answer, when its end never came. */
  const half = shallowRef<ConsultationMessage>()

  const lastLine = () => spoken(store.chatHistory).at(-1)

  /** What the trainee can ask for once more: the "end" of an answer or all of it. */
  const missing = computed(() => {
    if (waiting.value) return
    const last = lastLine()
    if (half.value) return 'end'
    return last?.sender === 'doctor' && !last.guided ? 'answer' : undefined
  })

  /** The answer while it grows. It is read where it is drawn, so that nothing else follows each piece. */
  const answer: ConsultationMessage = markRaw({
    sender: 'patient',
    get content() {
      return partial.value
    },
  })
  const withoutHalf = () => store.chatHistory.filter((line) => line !== half.value)
  const lines = computed(() => (waiting.value ? [...withoutHalf(), answer] : store.chatHistory))

  function take(text: string) {
    if (!text) return
    if (half.value) store.setChatHistory(withoutHalf())
    half.value = undefined
    store.addChatMessage(said({ sender: 'patient', content: text, canSpeak: true }))
    draft.sent.value = ''
  }

  /** What the backend answered although the connection broke: it must not hear a line twice. */
  async function answerMeanwhile(line: string) {
    const [asked, answer] = spoken((await look())?.chat_history).slice(-2)
    const heard = asked?.sender === 'doctor' && asked.content === line && answer?.sender === 'patient'
    return heard ? answer.content : ''
  }

  /** True when an answer has come, or some of it. */
  async function deliver(line: string, again = false) {
    const { consultationId } = store
    if (!consultationId) return false
    draft.sent.value = line
    const known = again ? () => answerMeanwhile(line) : undefined
    try {
      const result = await ask({ consultationId, message: line, sender: 'doctor' }, { take, known })
      if (result?.text) onAnswer()
      if (result?.error) {
        if (result.text) half.value = lastLine()
        if (!result.text || !quiet) showToast(result.error, 'error')
      }
      return Boolean(result?.text)
    } catch (error) {
      showToast(errorText(error, '网络错误，请稍后重试'), 'error')
      // the talk may have ended in another tab
      void look()
      return false
    }
  }

  async function say(line: string) {
    half.value = undefined
    store.addChatMessage(said({ sender: 'doctor', content: line }))
    await deliver(line)
  }

  async function send() {
    const line = draft.typed.value.trim()
    if (!line || waiting.value) return
    // an open line goes first, while this one waits in its field
    if (missing.value === 'answer' && !(await retry())) return
    if (draft.typed.value.trim() !== line) return
    draft.typed.value = ''
    await say(line)
  }

  /** A spoken line. Where an earlier one is still without an answer, it waits in the field. */
  async function sendSpoken(line: string) {
    if (!waiting.value && (missing.value !== 'answer' || (await retry()))) return say(line)
    draft.typed.value = [draft.typed.value.trim(), line].filter(Boolean).join(' ')
  }

  async function retry() {
    const question = spoken(store.chatHistory).findLast(({ sender }) => sender === 'doctor')
    return question && !waiting.value ? deliver(question.content, true) : false
  }

  /** Takes over what the same talk has brought in another tab. */
  async function catchUp() {
    const known = (await look())?.chat_history ?? []
    if (waiting.value || known.length <= store.chatHistory.length) return
    half.value = undefined
    store.setChatHistory(known)
    draft.restore()
  }

  return {
    typed: draft.typed,
    restoreDraft: draft.restore,
    waiting,
    answer,
    lines,
    missing,
    send,
    sendSpoken,
    retry,
    catchUp,
  }
}

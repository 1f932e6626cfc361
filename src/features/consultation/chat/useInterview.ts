import { computed, shallowRef } from 'vue'
import { consultationAPI } from '@/api/consultation'
import { refusalOf } from '@/lib/reply'
import { store } from '@/store'
import type { ConsultationMessage } from '@/store/types'
import { showToast } from '@/ui/toast'
import { useConsultationTurn } from './useConsultationTurn'
import { useDraft } from './useDraft'

const said = (sender: 'doctor' | 'patient', content: string): ConsultationMessage => ({
  sender,
  content,
  timestamp: new Date().toISOString(),
})

const spoken = (lines: ConsultationMessage[] = []) => lines.filter(({ sender }) => sender !== 'system')

/** What the backend answered although the connection broke: it must not hear a line twice. */
async function answerMeanwhile(consultationId: string, line: string) {
  const record = await consultationAPI.getDetail(consultationId).catch(() => null)
  const [asked, answer] = spoken(record?.data?.chat_history).slice(-2)
  const heard = asked?.sender === 'doctor' && asked.content === line && answer?.sender === 'patient'
  return heard ? answer.content : ''
}

/** What the trainee types and sends, and what comes back into the running consultation. */
export function useInterview(onAnswer: () => void) {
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
  const answer: ConsultationMessage = {
    sender: 'patient',
    get content() {
      return partial.value
    },
  }
  const withoutHalf = () => store.chatHistory.filter((line) => line !== half.value)
  const lines = computed(() => (waiting.value ? [...withoutHalf(), answer] : store.chatHistory))

  function take(text: string) {
    if (!text) return
    if (half.value) store.setChatHistory(withoutHalf())
    half.value = undefined
    store.addChatMessage(said('patient', text))
    draft.sent.value = ''
  }

  async function deliver(line: string, again = false) {
    const { consultationId } = store
    if (!consultationId) return
    draft.sent.value = line
    const known = again ? () => answerMeanwhile(consultationId, line) : undefined
    try {
      const result = await ask({ consultationId, message: line, sender: 'doctor' }, { take, known })
      if (result?.text) onAnswer()
      if (!result?.error) return
      if (result.text) half.value = lastLine()
      showToast(result.error, 'error')
    } catch (error) {
      const { status, code, message } = refusalOf(error)
      console.error('发送消息失败:', status ?? '', code ?? '')
      showToast((code && message) || '网络错误，请稍后重试', 'error')
    }
  }

  function send() {
    const line = draft.typed.value.trim()
    if (!line || waiting.value) return
    draft.typed.value = ''
    half.value = undefined
    store.addChatMessage(said('doctor', line))
    return deliver(line)
  }

  function retry() {
    const question = spoken(store.chatHistory).findLast(({ sender }) => sender === 'doctor')
    if (question && !waiting.value) return deliver(question.content, true)
  }

  return { typed: draft.typed, restoreDraft: draft.restore, waiting, answer, lines, missing, send, retry }
}

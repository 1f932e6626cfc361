import { computed, ref } from 'vue'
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

/** What the trainee types and sends, and what comes back into the running consultation. */
export function useInterview(onAnswer: () => void) {
  const { waiting, partial, ask } = useConsultationTurn()
  const draft = useDraft()

  /** The last answer broke off before its end. */
  const brokenOff = ref(false)

  const lastLine = () => store.chatHistory.filter(({ sender }) => sender !== 'system').at(-1)
  /** The trainee's last line, as long as nobody answers it. */
  const unanswered = computed(() => {
    const last = lastLine()
    return !waiting.value && last?.sender === 'doctor' && !last.guided
  })

  /** The answer while it grows. It is read where it is drawn, so that nothing else follows each piece. */
  const answer: ConsultationMessage = {
    sender: 'patient',
    get content() {
      return partial.value
    },
  }

  async function deliver(line: string) {
    const { consultationId } = store
    if (!consultationId) return
    draft.sent.value = line
    brokenOff.value = false
    try {
      const result = await ask({ consultationId, message: line, sender: 'doctor' }, (text) => {
        if (!text) return
        store.addChatMessage(said('patient', text))
        draft.sent.value = ''
      })
      if (result?.text) onAnswer()
      if (!result?.error) return
      brokenOff.value = Boolean(result.text)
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
    store.addChatMessage(said('doctor', line))
    return deliver(line)
  }

  /** Asks once more; half an answer makes room for the whole one. */
  function retry() {
    if (waiting.value) return
    const half = brokenOff.value && lastLine()
    if (half) store.setChatHistory(store.chatHistory.filter((line) => line !== half))
    const line = lastLine()
    if (line?.sender === 'doctor') return deliver(line.content)
  }

  return {
    typed: draft.typed,
    restoreDraft: draft.restore,
    waiting,
    answer,
    unanswered,
    brokenOff,
    send,
    retry,
  }
}

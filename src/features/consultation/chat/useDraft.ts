import { ref, watch } from 'vue'
import { local } from '@/lib/storage'
import { store } from '@/store'

interface Draft {
  typed: string
  /** The line that was sent and not yet answered. */
  sent: string
}

const keyOf = (consultationId: unknown) => `consultationDraft:${String(consultationId)}`
export const forgetDraft = (consultationId: unknown) => local.remove(keyOf(consultationId))

/** What the trainee types, kept on the phone until it has been answered: it outlives calls, reloads and refusals. */
export function useDraft() {
  const typed = ref('')
  const sent = ref('')

  /** Brings back what was typed, and a line that the backend never got. */
  function restore() {
    const draft = local.read<Draft>(keyOf(store.consultationId))
    if (!draft) return
    const arrived = store.chatHistory.some(
      ({ sender, content }) => sender === 'doctor' && content === draft.sent,
    )
    typed.value = [!arrived && draft.sent, draft.typed].filter(Boolean).join(' ')
    sent.value = ''
  }

  watch([typed, sent], () => {
    if (typed.value || sent.value)
      local.write(keyOf(store.consultationId), { typed: typed.value, sent: sent.value } satisfies Draft)
    else forgetDraft(store.consultationId)
  })

  return { typed, sent, restore }
}

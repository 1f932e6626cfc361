/*
 * Ties the guided opening to the store: its lines join the chat history before the caller hears of
 * a reply.
 */
import { consultationAPI } from '@/api/consultation'
import { store } from '@/store'
import type { ConsultationMessage } from '@/store/types'
import { useGuidedOpening } from './useGuidedOpening'

interface Surroundings {
  onReply?: () => void
  onEnd: (lost: boolean) => void
}

/** The guided opening of the store's consultation. */
export function useGuidedInterview({ onReply, onEnd }: Surroundings) {
  // Read anew for each request, so it follows the store's current consultation.
  const id = () => store.consultationId ?? ''
  return useGuidedOpening({
    nextRound: () => consultationAPI.guidedNextRound({ consultationId: id() }),
    skip: () => consultationAPI.guidedSkip(id()),
    onDoctorLine: (line) => store.addChatMessage(line),
    onReply(line: ConsultationMessage) {
      store.addChatMessage({ ...line, canSpeak: true })
      onReply?.()
    },
    onEnd(lost) {
      // Cleared before the caller is told, whose handler then finds no opening left to resume.
      store.setGuidedState(null)
      onEnd(lost)
    },
  })
}

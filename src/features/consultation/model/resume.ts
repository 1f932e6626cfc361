import { store } from '@/store'

/** Where a running consultation goes on. The chat loads it anew: what a list holds may be old. */
export function resumeRoute(id: string, mode?: string) {
  store.setConsultationId(null)
  return { name: mode === 'voice' ? 'VoiceChat' : 'TextChat', params: { id }, query: { resume: 'true' } }
}

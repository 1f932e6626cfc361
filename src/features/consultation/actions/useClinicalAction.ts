import type { ActionReply, ActionTarget } from '@/api/consultation'
import { refusalOf } from '@/lib/reply'
import type { ConsultationMessage } from '@/store/types'
import { useSubmitLock } from '@/ui/useSubmitLock'

export interface ActionHost {
  mode: string
  consultationId: string
  patientId: string
  userId: string
}

interface ActionTexts {
  /** The backend answered without a result. */
  refused: string
  failed: string
}

interface ActionEvents {
  result: (message: ConsultationMessage) => void
  error: (text: string) => void
}

/** Sends what the trainee orders, one order at a time, and hands the result on. */
export function useClinicalAction(host: ActionHost, events: ActionEvents) {
  const lock = useSubmitLock()

  function target(): ActionTarget | null {
    if (host.mode === 'assessment') {
      if (host.patientId) return { mode: 'assessment', patient_id: host.patientId, user_id: host.userId }
      events.error('病人未就绪，无法操作')
    } else {
      if (host.consultationId) return { consultationId: host.consultationId }
      events.error('对话未就绪，无法开单')
    }
    return null
  }

  /**
   * Whether a result came. `send` answers null when the trainee thought better of it; `lost` looks for the result of
   * an order whose reply never came, so that nothing is carried out twice.
   */
  async function perform(
    send: (target: ActionTarget) => Promise<ActionReply | null>,
    { refused, failed }: ActionTexts,
    lost?: () => Promise<ConsultationMessage | undefined>,
  ) {
    const patient = target()
    if (!patient) return false
    try {
      const reply = await send(patient)
      if (!reply) return false
      if (reply.success && reply.message) {
        events.result(reply.message)
        return true
      }
      events.error(refused)
    } catch (error) {
      const { status, message, handled } = refusalOf(error)
      const result = status ? undefined : await lost?.().catch(() => undefined)
      if (result) {
        events.result(result)
        return true
      }
      if (!handled) events.error(message || failed)
    }
    return false
  }

  return {
    submitting: () => lock.busy('action'),
    submit: async (...order: Parameters<typeof perform>) =>
      Boolean(await lock.run('action', () => perform(...order))),
  }
}

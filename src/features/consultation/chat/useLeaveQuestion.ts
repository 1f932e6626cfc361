import { onBeforeRouteLeave, useRouter } from 'vue-router'
import { platformConfirm } from '@/ui/platformDialog'
import { RECORDS } from './useOpenConsultation'

interface LeaveQuestion {
  question: string
  /** Nothing to ask about while this is false. */
  running: () => boolean
  /** The talk is over, and leaving it tidies up instead of asking. */
  over: () => boolean
  tidy: () => void
}

const placeInHistory = () => (window.history.state as { position?: number } | null)?.position

/** Asks before a running talk is left. The phone's back key does what the page's own button does: behind the chat lies the wizard. */
export function useLeaveQuestion({ question, running, over, tidy }: LeaveQuestion) {
  const router = useRouter()
  const ownPlace = placeInHistory()
  let leaving = false

  const mayLeave = () => platformConfirm(question)

  onBeforeRouteLeave(async () => {
    if (placeInHistory() === ownPlace || !running() || leaving) return
    if (over()) tidy()
    else if (!(await mayLeave())) return false
    leaving = true
    return { path: '/consultation', query: { tab: 'history' }, replace: true }
  })

  return async () => {
    if (await mayLeave()) await router.replace(RECORDS)
  }
}

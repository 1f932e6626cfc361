import { useEventListener } from '@vueuse/core'
import { reactive } from 'vue'
import { store } from '@/store'
import { useReloadHold } from '@/ui/useReloadHold'
import { useEnding } from './useEnding'
import { useGuidedInterview } from './useGuidedInterview'
import { useInterview } from './useInterview'
import { useLeaveQuestion } from './useLeaveQuestion'
import { useOpenConsultation } from './useOpenConsultation'

interface TalkOptions {
  /** Asked before the running talk is left. */
  leaveQuestion: string
  onReady?: () => void
  onAnswer: () => void
  onGuidedReply?: () => void
  onGuidedEnd?: () => void
  /** An answer that breaks off is marked in the talk, without a notice. */
  quiet?: boolean
  /** Also a diagnosis that only resembles the right one counts. */
  lenient?: boolean
}

/** A consultation as it is held on a page: opened, led, ended and left. */
export function useTalk({
  leaveQuestion,
  onReady,
  onAnswer,
  onGuidedReply,
  onGuidedEnd,
  quiet,
  lenient = false,
}: TalkOptions) {
  const openedAt = Date.now()
  const { ready, look } = useOpenConsultation(() => {
    restoreDraft()
    onReady?.()
    void guided.begin(store.guidedState)
  })
  const { restoreDraft, catchUp, ...interview } = useInterview({ onAnswer, look, quiet })
  const guided = useGuidedInterview({
    onReply: onGuidedReply,
    onEnd(lost) {
      if (lost) void catchUp()
      onGuidedEnd?.()
    },
  })
  const ending = useEnding({ openedAt, look, lenient })
  const leave = useLeaveQuestion({
    question: leaveQuestion,
    running: () => ready.value,
    over: () => Boolean(ending.verdict.value),
    tidy: store.clearChatHistory,
  })

  useEventListener(document, 'visibilitychange', () => {
    const busy = ending.asking.value || interview.waiting.value || guided.running
    if (!document.hidden && ready.value && !busy) void catchUp()
  })
  useReloadHold(true)

  return reactive({ openedAt, ready, ...interview, guided, ...ending, leave })
}

export type Talk = ReturnType<typeof useTalk>

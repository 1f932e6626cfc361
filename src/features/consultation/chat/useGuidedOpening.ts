import { computed, reactive, ref } from 'vue'
import type { GuidedRoundReply } from '@/api/consultation'
import { later } from '@/lib/later'
import { limited } from '@/lib/limited'
import { errorText } from '@/lib/reply'
import type { ConsultationMessage, GuidedState } from '@/store/types'
import { showToast } from '@/ui/toast'
import { useRun } from '@/ui/useRun'

const BEFORE_ANSWER = 500
const BETWEEN_ROUNDS = 800

interface GuidedOpening {
  nextRound: () => Promise<GuidedRoundReply>
  /** Tells the backend that the trainee has taken over. */
  skip: () => Promise<unknown>
  onDoctorLine: (line: ConsultationMessage) => void
  onReply: (line: ConsultationMessage) => void
  /** However it ended, unless the page was left; `lost` when a round may have been played unseen. */
  onEnd: (lost: boolean) => void
}

const count = (value: unknown) => (typeof value === 'number' ? value : 0)
const saidNow = (line: ConsultationMessage) => ({ ...line, timestamp: new Date().toISOString() })

/** The first rounds of a talk, played before the trainee, who may take over at any time. */
export function useGuidedOpening({ nextRound, skip, onDoctorLine, onReply, onEnd }: GuidedOpening) {
  const run = useRun()
  const running = ref(false)
  /** A round is on its way. */
  const waiting = ref(false)
  const takingOver = ref(false)
  const done = ref(0)
  const total = ref(0)
  /** The round in play, counted from 1. */
  const round = computed(() => Math.min(done.value + 1, total.value))

  /** A round was played that this page hasn't shown. */
  let lost = false

  /** True when there is another round to come. */
  async function playRound(alive: ReturnType<typeof run.begin>) {
    waiting.value = true
    const reply = await limited(nextRound, undefined, alive.signal)
    if (!alive()) return false
    waiting.value = false
    lost ||= !reply.success || (reply.roundsDone ?? 0) > done.value + 1
    if (!reply.success) return false
    if (reply.doctorMessage?.content) {
      onDoctorLine(saidNow(reply.doctorMessage))
      await run.wait(BEFORE_ANSWER)
      if (!alive()) return false
    }
    if (reply.replyMessage?.content) onReply(saidNow(reply.replyMessage))
    done.value = reply.roundsDone ?? done.value + 1
    total.value = reply.roundsTotal ?? total.value
    return !reply.finished && done.value < total.value
  }

  /** Plays what is left of this opening; nothing when there is none. */
  async function begin(state: GuidedState | null) {
    const [planned, played] = [count(state?.rounds_total), count(state?.rounds_done)]
    if (running.value || !state?.active || played >= planned) return
    const alive = run.begin()
    ;[total.value, done.value, running.value] = [planned, played, true]
    lost = false
    try {
      while (!takingOver.value && (await playRound(alive))) await run.wait(BETWEEN_ROUNDS)
      if (alive() && !takingOver.value && done.value >= total.value)
        showToast('🧭 引导结束，接下来由你继续', 'success')
    } catch (error) {
      lost = true
      if (alive()) showToast(errorText(error, '引导生成失败，你可以直接开始提问'), 'warning')
    }
    if (!alive()) return
    running.value = waiting.value = takingOver.value = false
    onEnd(lost)
  }

  function takeOver() {
    if (takingOver.value || !running.value) return
    takingOver.value = true
    later(() => limited(skip))
  }

  return reactive({ running, waiting, takingOver, round, total, begin, takeOver })
}

/*
 * Runs one practice paper at a time: `start` fetches it and sets the clock, `submit` hands in the
 * answers and stores the result, `leave` clears the run. Both countdowns end in `submit`: `clock`
 * when the time is up, `retry` after a late attempt has failed. The run object serves as identity,
 * so `submit` and `leave` compare it again after waiting and stop if it is no longer the current
 * one.
 */
import { computed, reactive, shallowRef } from 'vue'
import { examAPI, type PersonalExam, type PersonalExamResult, type Question } from '@/api/exam'
import type { Id } from '@/api/call'
import { hasAnswer } from '@/lib/questionAnswers'
import { PATIENCE } from '@/lib/limited'
import { refuseFailed } from '@/lib/reply'
import { store } from '@/store'
import { platformConfirm } from '@/ui/platformDialog'
import { toast } from '@/ui/toast'
import { useCountdown } from '@/ui/useCountdown'
import { useSubmitLock } from '@/ui/useSubmitLock'
import { answerOf, type Answers } from '../question/model'

/** One run through a practice paper. What comes late belongs to its run. */
interface Run {
  paper: PersonalExam
  questions: Question[]
  index: number
  answers: Answers
  startedAt: number
  timed: boolean
  result: PersonalExamResult | null
}

const RETRY = 5

/** Takes a practice paper, against the clock where it has one. */
export function usePractice(onSubmitted: () => unknown) {
  const lock = useSubmitLock()
  const run = shallowRef<Run | null>(null)
  const retry = useCountdown(() => void submit())
  const clock = useCountdown(() => void submit())
  // The clock isn't started for an untimed paper, so its zero counts only where `timed` is set.
  const isOver = (one: Run) => one.timed && clock.left.value === 0

  async function start(id: Id) {
    const userId = store.userId ?? ''
    const found = await lock.send(
      'open',
      async () => {
        const { exam } = refuseFailed(await examAPI.getPersonalExamDetail(id, userId))
        if (!exam) throw new Error('No paper')
        return exam
      },
      '加载练习卷失败',
    )
    // If another run has begun during the fetch, this paper is dropped and the running clock left
    // alone.
    if (!found || run.value) return
    const seconds = found.time_limit_seconds ?? 0
    // `shallowRef` doesn't track what lies inside the run; `reactive` makes changes to the
    // answers, the index and the result visible.
    run.value = reactive({
      paper: found,
      questions: found.questions ?? [],
      index: 0,
      answers: {},
      startedAt: Date.now(),
      timed: seconds > 0,
      result: null,
    })
    if (seconds > 0) clock.start(seconds)
  }

  /** Hands in; once the time is up it goes on trying by itself. */
  async function submit() {
    const one = run.value
    if (!one || one.result) return
    // Settled before the wait, so the request, the retry and the toast agree even if the clock
    // runs out meanwhile.
    const timedOut = isOver(one)
    // Every question is sent, those without an answer with what `answerOf` gives for their type.
    const answers = one.questions.map(({ id, type }) => ({
      question_id: id,
      answer: one.answers[id] ?? answerOf(type),
    }))
    const seconds = Math.floor((Date.now() - one.startedAt) / 1000)
    const reply = await lock.send(
      'submit',
      () => examAPI.submitPersonalExam(one.paper.id, store.userId ?? '', answers, seconds, timedOut),
      '提交失败',
      PATIENCE.ai,
    )
    if (run.value !== one) return
    // A failed attempt within the time is left to the user to repeat. After it, the next one
    // follows in 5 seconds, until a result comes or the run is left.
    if (!reply?.result) return void (timedOut && retry.start(RETRY))
    one.result = reply.result
    clock.stop()
    retry.stop()
    if (timedOut) toast.success('答题时间已到，已自动交卷')
    void onSubmitted()
  }

  const answered = computed(() => {
    const { questions = [], answers = {} } = run.value ?? {}
    return questions.filter(({ id }) => hasAnswer(answers[id])).length
  })

  async function leave() {
    const one = run.value
    // Asks only when answers would be lost: not after a result, nor while nothing is answered.
    if (one && !one.result && answered.value && !(await platformConfirm('练习尚未提交，确定退出吗？'))) return
    if (run.value !== one) return
    clock.stop()
    retry.stop()
    run.value = null
  }

  return reactive({ run, left: clock.left, answered, busy: lock.busy, start, submit, leave })
}

export type Practice = ReturnType<typeof usePractice>

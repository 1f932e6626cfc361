import { whenever } from '@vueuse/core'
import { computed, reactive, ref, shallowRef } from 'vue'
import type { AnswerEntry, ExamPaper, ExamSubmitResult, Question } from '@/api/exam'
import { errorText } from '@/lib/reply'
import { userTicket } from '@/store/userTicket'
import { usePageShown } from '@/ui/pageShown'
import { toast } from '@/ui/toast'
import { useCountdown } from '@/ui/useCountdown'
import { useReloadHold } from '@/ui/useReloadHold'
import { useRun } from '@/ui/useRun'
import { answerFor, buildAnswerEntries, type Answers } from '../question/model'
import { countAnswered } from './drafts'

export interface AnswerSheet {
  answers: AnswerEntry[]
  /** Seconds since the paper was opened. */
  spent: number
  timedOut: boolean
}

type Graded = NonNullable<ExamSubmitResult['result']>

interface SittingOptions<Result> {
  /** Runs the clock; none without it. */
  seconds?: number
  failed?: string
  /** Hands in, and gives what the grading says. */
  send: (sheet: AnswerSheet) => Promise<Result>
}

/** Seconds between tries once the time is up. */
const PAUSE = 5

/** One paper that is being taken: its answers, its clock and its handing in, once. */
export function useSitting<Result extends Graded>(
  paper: ExamPaper,
  { seconds, failed = '提交试卷失败，请重试', send }: SittingOptions<Result>,
) {
  const questions = paper.questions ?? []
  const started = Date.now()
  const isSameUser = userTicket()
  const run = useRun()
  const shown = usePageShown()
  const open = run.begin()
  const answers = ref<Answers>({})
  const place = ref(0)
  const result = shallowRef<Result | null>(null)
  const sending = ref(false)
  const timedOut = ref(false)
  const endedByClock = ref(false)
  let underway = Promise.resolve()

  async function deliver(quiet: boolean) {
    sending.value = true
    const late = timedOut.value
    try {
      result.value = await send({
        answers: questions.flatMap((question) => buildAnswerEntries(question, answers.value)),
        spent: Math.floor((Date.now() - started) / 1000),
        timedOut: late,
      })
      endedByClock.value = late
      clock.stop()
    } catch (error) {
      if (!quiet && run.shown()) toast.error(errorText(error, failed))
      if (timedOut.value && open()) again.start(PAUSE)
    } finally {
      sending.value = false
    }
  }
  const handIn = ({ quiet = false } = {}) => {
    if (!sending.value && !result.value && isSameUser()) underway = deliver(quiet)
    return underway
  }
  const again = useCountdown(() => void handIn({ quiet: true }))

  const timed = Number.isFinite(seconds) && seconds! > 0
  const clock = useCountdown(async () => {
    timedOut.value = true
    // what was sent in time counts; only when that fails the paper goes out now
    await underway
    if (open()) await handIn()
  })
  if (timed) clock.start(seconds!)
  // also to somebody who comes back to the page
  whenever(
    () => endedByClock.value && shown.value,
    () => toast.info('答题时间已到，已自动交卷'),
    { once: true },
  )
  useReloadHold(() => !result.value && (timed || sending.value))

  return reactive({
    questions,
    answers,
    /** Of the question on screen, from 0. */
    place,
    question: computed(() => questions[place.value]),
    isLast: computed(() => place.value >= questions.length - 1),
    timed,
    /** Seconds that are left. */
    left: clock.left,
    timedOut,
    sending,
    result,
    answered: computed(() => countAnswered(answers.value)),
    answerOf: (question: Question) => answerFor(question, answers.value),
    answer: ({ id }: Question, value: unknown) => (answers.value[id] = value),
    go: (next: number) => (place.value = Math.max(0, Math.min(next, questions.length - 1))),
    handIn,
  })
}

export type Sitting = ReturnType<typeof useSitting>

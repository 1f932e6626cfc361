import type { ExamPaper } from '@/api/exam'
import type { Id } from '@/api/call'
import { hasAnswer } from '@/lib/questionAnswers'
import { local } from '@/lib/storage'
import { store } from '@/store'
import type { Answers } from '../question/model'

const KEPT_MS = 7 * 24 * 60 * 60 * 1000

/** The answers of a paper that was left before it was handed in; they stay on the phone. */
export interface AnswerDraft {
  examId: Id
  title: string
  total: number
  answers: Answers
  currentQuestionIndex: number
  savedAt?: number
}

export interface ResumeHint {
  answeredCount: number
  /** From 1. */
  nextNo: number
}

const prefix = () => `exam_answer_draft_v1::${store.userId ?? 'guest'}::`

export const countAnswered = (answers: Answers) => Object.values(answers).filter(hasAnswer).length

const begun = ({ answers, currentQuestionIndex }: Pick<AnswerDraft, 'answers' | 'currentQuestionIndex'>) =>
  countAnswered(answers) > 0 || currentQuestionIndex > 0

function readAt(key: string): AnswerDraft | null {
  const draft = local.read<AnswerDraft>(key)
  if (typeof draft?.answers !== 'object' || !draft.answers) return null
  if (draft.savedAt && Date.now() - draft.savedAt > KEPT_MS) {
    local.remove(key)
    return null
  }
  return begun(draft) ? draft : null
}

/** The draft of one paper, under the user who opened it. */
export function draftOf({ id, title, total_questions: total = 0 }: ExamPaper) {
  const key = prefix() + id
  const forget = () => local.remove(key)
  return {
    read: () => readAt(key),
    forget,
    keep(answers: Answers, currentQuestionIndex: number) {
      const draft = { examId: id, title, total, answers, currentQuestionIndex, savedAt: Date.now() }
      if (begun(draft)) local.write(key, draft)
      else forget()
    },
  }
}

/** How far the user came in papers that wait for them, by the paper's id. */
export function resumeHints() {
  const hints = new Map<string, ResumeHint>()
  for (const key of local.keys(prefix())) {
    const draft = readAt(key)
    if (!draft) continue
    const { answers, currentQuestionIndex } = draft
    hints.set(key.slice(prefix().length), {
      answeredCount: countAnswered(answers),
      nextNo: currentQuestionIndex + 1,
    })
  }
  return hints
}

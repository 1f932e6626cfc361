import type { LeaderboardEntry, QuestionBankTodayStats } from '@/api/exam'
import { midnight, nextId, now, people, table } from '../core'
import { seedAnswers, type Answer } from '../seed/practice'
import { finished } from './credits'
import type { Grade } from './questionGrading'
import type { BankQuestion } from './questions'
import { noteWrong } from './wrongQuestions'

/** Every graded answer of everybody; the figures of a day and the weak points come from here. */
const answers = table<Answer>('questionAnswers', seedAnswers, { owner: (one) => one.doctor_id })
export const answersOf = (userId: string) => answers.all().filter((one) => one.doctor_id === userId)

interface Given {
  question: BankQuestion
  answer: unknown
  grade: Grade
  seconds: number
  /** Where it was answered, for the wrong book. */
  source: string
}

/** A phone that lay aside doesn't practise. */
const practised = (seconds: number) => Math.min(600, Math.max(0, Math.round(seconds) || 0))

/** Remembers a graded answer. A wrong one enters the wrong book. */
export function noteAnswer(userId: string, { question, answer, grade, seconds, source }: Given) {
  answers.add({
    id: nextId('qa'),
    doctor_id: userId,
    question_id: question.id,
    knowledge_point: question.knowledge_point,
    correct: grade.right,
    seconds: practised(seconds),
    answered_at: now(),
  })
  if (!grade.right) noteWrong(userId, question.id, answer, source)
  const score = today().filter((one) => one.doctor_id === userId).length
  finished(userId, { what: 'questions', title: '当日刷题满 20 题', score })
}

/** How long the last answer to a question took, which the phone tells afterwards. */
export function timeAnswer(userId: string, questionId: unknown, seconds: number) {
  const last = answersOf(userId).findLast((one) => one.question_id === questionId)
  if (last && seconds > 0) answers.change(last.id, (one) => (one.seconds = practised(seconds)))
}

const share = (part: number, whole: number) => (whole ? Math.round((part / whole) * 100) : 0)
const today = () => answers.all().filter((one) => Date.parse(one.answered_at) >= midnight())

/** Who has practised today, whoever answered most first; guests don't take part. */
export function leaderboard(): LeaderboardEntry[] {
  const counts = new Map<string, { count: number; right: number }>()
  for (const { doctor_id, correct } of today()) {
    const { count, right } = counts.get(doctor_id) ?? { count: 0, right: 0 }
    counts.set(doctor_id, { count: count + 1, right: right + Number(correct) })
  }
  return [...counts]
    .flatMap(([user_id, { count, right }]) => {
      const person = people.get(user_id)
      if (!person) return []
      const { display_name, name, avatar } = person
      return { user_id, name: display_name || name, avatar, count, accuracy: share(right, count) }
    })
    .toSorted((one, other) => other.count - one.count || other.accuracy - one.accuracy)
    .map((entry, place) => ({ ...entry, rank: place + 1 }))
}

export function practisedToday(userId: string): QuestionBankTodayStats {
  const own = today().filter((one) => one.doctor_id === userId)
  const right = own.filter((one) => one.correct).length
  const seconds = own.reduce((sum, one) => sum + one.seconds, 0)
  const rank = leaderboard().find((one) => one.user_id === userId)?.rank
  return {
    count: own.length,
    accuracy: share(right, own.length),
    duration_min: Math.round(seconds / 60),
    // a few answers say little, so they only move it away from a pass
    est_score: own.length ? share(right + 6, own.length + 10) : 0,
    rank: rank ?? 0,
    ranked: rank !== undefined,
    updated_at: now(),
  }
}

/** Knowledge points answered wrong too often before `end`, the weakest first. */
export function weakPoints(userId: string, end = Infinity) {
  const points = new Map<string, { correct: number; attempts: number }>()
  for (const { knowledge_point, correct, answered_at } of answersOf(userId)) {
    if (Date.parse(answered_at) >= end) continue
    const point = points.get(knowledge_point) ?? { correct: 0, attempts: 0 }
    points.set(knowledge_point, { correct: point.correct + Number(correct), attempts: point.attempts + 1 })
  }
  return [...points]
    .map(([label, point]) => ({ key: label, label, mastery: share(point.correct, point.attempts), ...point }))
    .filter(({ mastery }) => mastery < 80)
    .toSorted((one, other) => one.mastery - other.mastery)
}

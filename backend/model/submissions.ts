/*
 * Keeps the papers people hand in and works out marks, results and evaluations from the stored
 * answers on demand. An attempt enters through `handIn`, which notes the answers that need no
 * reading and then either queues the reading or treats it as done. The queued reading arrives at
 * `readSubmission`, which sets `read_at`, notes the written answers and tries for the credits. The
 * views all go through `detailsOf`, where `read_at` decides whether written answers are marked, so
 * a row holds no computed score that could go stale.
 */
import type { AnswerDetail, ExamSubmission, PaperResult, SubmissionDetail } from '@/api/exam'
import type { ExamEvaluation, ExamEvaluationDetails } from '@/api/examEvaluation'
import { hasAnswer } from '../../src/lib/questionAnswers'
import { wholePoints } from '../../src/lib/scores'
import { evaluateLater, nextId, now, onEvaluated, table } from '../core'
import { firstSubmissions } from '../seed/exams'
import { noteAnswer } from './answers'
import { finished } from './credits'
import type { Paper } from './papers'
import { answerDetail, gradeAnswer, partsOf, scoreOf } from './questionGrading'
import { isWritten, questionById } from './questions'

/** A paper that was handed in. Its grades are worked out from the answers whenever it is looked at. */
export interface Submission {
  id: string
  doctor_id: string
  exam_id: string
  exam_title: string
  /** For every question and sub-question, also those left empty. */
  answers: { question_id: string; answer: unknown }[]
  /**
   * Seconds for the whole paper; `noteAnswers` divides them evenly among the answers.
   */
  spent_time: number
  timed_out: boolean
  submitted_at: string
  /** When the AI read it; until then written answers have no score. */
  read_at: string | null
  manual_score: number | null
  manual_comment: string
  /**
   * This, and not `manual_score`, decides whether `evaluationsOf` shows a manual evaluation.
   */
  manual_at: string | null
}

export const submissions = table<Submission>('examSubmissions', firstSubmissions, {
  owner: (row) => row.doctor_id,
})

/** The attempts of a person, the newest first; at one paper or at all. */
export const submissionsOf = (userId: string, examId?: string) =>
  submissions
    .all()
    .filter((one) => one.doctor_id === userId && (!examId || one.exam_id === examId))
    .toReversed()

/**
 * An answer for which `answerDetail` has nothing is dropped, so the list can be shorter than
 * `answers`.
 */
export const detailsOf = ({ answers, read_at }: Submission): AnswerDetail[] =>
  answers.flatMap(({ question_id, answer }) => answerDetail(question_id, answer, read_at !== null) ?? [])

/** Written answers count for the figures once somebody has read them, all others at once. */
function noteAnswers({ doctor_id, answers, spent_time, exam_title }: Submission, written: boolean) {
  for (const { question_id, answer } of answers) {
    const question = questionById(question_id)
    // Each answer belongs to just one value of `written`, so one call with false and one with true
    // never note it twice. Empty answers are left out of the figures altogether.
    if (!question || isWritten(question) !== written || !hasAnswer(answer)) continue
    // Answers that were skipped above take their share too: 600 seconds over 20 answers give 30
    // each, even if only 15 are noted.
    const seconds = spent_time / answers.length
    noteAnswer(doctor_id, {
      question,
      answer,
      grade: gradeAnswer(question, answer),
      seconds,
      source: exam_title,
    })
  }
}

/** A graded paper earns credits; one with written answers does once these have been read. */
function reward(submission: Submission) {
  const { id, doctor_id, exam_title } = submission
  const marks = detailsOf(submission).map(({ is_correct }) => is_correct)
  // One mark that is not yet a boolean holds the credits back until the reading. The length check
  // keeps an attempt without details from dividing by zero.
  if (!marks.length || marks.some((mark) => typeof mark !== 'boolean')) return
  // The share of fully right answers, without part points: 3 of 4 give 75. It can therefore differ
  // from `scoreOf`.
  const score = (100 * marks.filter(Boolean).length) / marks.length
  finished(doctor_id, { what: 'paper', id, title: `试卷 · ${exam_title}`, score })
}

/**
 * Nothing about these values is taken for granted; `handIn` brings each into shape.
 */
interface HandedIn {
  answers: unknown
  spent_time?: unknown
  timed_out?: unknown
}

/** Takes in a paper, grades it and lets the AI read it; `readNow` has the written answers graded at once. */
export function handIn(
  userId: string,
  { id: exam_id, title: exam_title, questions }: Paper,
  { answers, spent_time, timed_out }: HandedIn,
  { readNow = false } = {},
) {
  // Anything but an array counts as a paper left empty, and single entries may be null.
  const entries = (Array.isArray(answers) ? answers : []) as ({
    question_id?: unknown
    answer?: unknown
  } | null)[]
  // When a question is answered twice, the later entry wins.
  const given = new Map(entries.map((entry) => [String(entry?.question_id), entry?.answer]))
  // The paper, not the client, sets which answers are stored: ids it doesn't contain are dropped,
  // and parts without an answer get null. A time that is no number becomes 0, as does a negative
  // one; 12.6 becomes 13.
  const submission = submissions.add({
    id: nextId('es'),
    doctor_id: userId,
    exam_id,
    exam_title,
    answers: questions
      .flatMap(partsOf)
      .map((question_id) => ({ question_id, answer: given.get(question_id) ?? null })),
    spent_time: Math.max(0, Math.round(Number(spent_time) || 0)),
    timed_out: timed_out === true,
    submitted_at: now(),
    read_at: readNow ? now() : null,
    manual_score: null,
    manual_comment: '',
    manual_at: null,
  })
  noteAnswers(submission, false)
  if (readNow) {
    noteAnswers(submission, true)
  } else {
    // Gives credits at once if every mark is already there; otherwise it returns without effect
    // and `readSubmission` tries again. The `readNow` branch gives none.
    reward(submission)
    evaluateLater('exam_submission', submission.id, userId)
  }
  return submission
}

/** The AI reads an attempt; it does so once. */
export function readSubmission(id: string) {
  // A missing row yields undefined, which is not null either, so both unknown and already read
  // attempts stop here.
  if (submissions.get(id)?.read_at !== null) return
  // `read_at` must be set before `reward`, which sees marks for the written answers only through
  // it.
  const submission = submissions.change(id, (one) => (one.read_at = now()))
  noteAnswers(submission, true)
  reward(submission)
}
onEvaluated('exam_submission', readSubmission)

/** A row of somebody's attempts. */
export function shownSubmission(submission: Submission): ExamSubmission {
  const { id, submitted_at, read_at, manual_score } = submission
  // Before the reading this covers what can be marked so far; `ai_score` stays null until then.
  const score = scoreOf(detailsOf(submission))
  return { id, score, submitted_at, ai_score: read_at ? wholePoints(score) : null, manual_score }
}

export const submissionDetail = (submission: Submission): SubmissionDetail => ({
  ...shownSubmission(submission),
  exam_title: submission.exam_title,
  manual_comment: submission.manual_comment,
  answer_details: detailsOf(submission),
})

/**
 * Unmarked answers count in `total` but not in `correct`.
 */
const share = (details: AnswerDetail[]) => ({
  correct: details.filter(({ is_correct }) => is_correct === true).length,
  total: details.length,
})

/** How the latest attempt at a paper went, in numbers. */
export function lastResult(userId: string, examId: string): Partial<PaperResult> {
  const [latest] = submissionsOf(userId, examId)
  if (!latest) return {}
  const details = detailsOf(latest)
  const ofType = (type: string) => details.filter(({ question_type }) => question_type === type)
  const { correct, total } = share(details)
  // A missing point and an empty one both fall under "其他".
  const pointOf = ({ knowledge_point }: AnswerDetail) => knowledge_point || '其他'
  const subjects = [...new Set(details.map(pointOf))]
  // Without details the accuracy is 0, as the divisor is then 1; 2 right of 3 give 66.67.
  return {
    score: scoreOf(details),
    correct_count: correct,
    accuracy: Number(((100 * correct) / (total || 1)).toFixed(2)),
    manual_score: latest.manual_score,
    manual_comment: latest.manual_comment,
    single_choice_stats: share(ofType('single')),
    multiple_choice_stats: share(ofType('multiple')),
    subject_scores: Object.fromEntries(
      subjects.map((subject) => [subject, scoreOf(details.filter((one) => pointOf(one) === subject))]),
    ),
  }
}

/** What the AI makes of a graded paper. */
function evaluationOf(details: AnswerDetail[]): ExamEvaluationDetails {
  const points = new Map<string, { correct: number; total: number }>()
  for (const { knowledge_point: point = '其他', is_correct } of details) {
    const { correct, total } = points.get(point) ?? { correct: 0, total: 0 }
    points.set(point, { correct: correct + Number(is_correct === true), total: total + 1 })
  }
  // Weakest first, which the slices below rely on to pick the points most in need of work. `total`
  // is at least 1 here, since a point only enters the map with an answer.
  const mastery = [...points]
    .map(([point, { correct, total }]) => ({ point, correct, total, mastery: correct / total }))
    .toSorted((one, other) => one.mastery - other.mastery)
  // The limit itself is good enough: 3 of 5 is not weak, 2 of 5 is.
  const weak = mastery.filter((one) => one.mastery < 0.6)
  const wrong = details.filter(({ is_correct }) => !is_correct)
  const empty = wrong.filter(({ user_answer }) => !hasAnswer(user_answer)).length
  // Wrong as a whole, but with some points earned.
  const partly = wrong.filter(({ points: got = 0 }) => got > 0).length
  const names = weak.slice(0, 3).map(({ point }) => point)
  // The last error reason appears only if wrong answers remain besides the empty and the partly
  // right ones: with 6 wrong, 2 empty and 1 partly right, 3 remain. Without weak points the
  // assessment calls the mastery even, whatever the number of wrong answers.
  return {
    overall_assessment: names.length
      ? `共 ${details.length} 题，答对 ${details.length - wrong.length} 题。${names.join('、')}还不牢固，建议先补这几处。`
      : `共 ${details.length} 题，答对 ${details.length - wrong.length} 题。各考点掌握均衡，可以挑战更难的试卷。`,
    knowledge_points: mastery,
    weak_areas: weak.slice(0, 4).map(({ point, correct, total }) => ({
      area: point,
      description: `${total} 题中答对 ${correct} 题。`,
    })),
    error_analysis: [
      ...(empty
        ? [{ reason: `有 ${empty} 题没有作答`, suggestion: '先做有把握的题，最后留出时间回看空题。' }]
        : []),
      ...(partly
        ? [{ reason: `有 ${partly} 题只答对一部分`, suggestion: '逐项核对要点，不要见到一个就停笔。' }]
        : []),
      ...(wrong.length > empty + partly
        ? [{ reason: '部分概念相互混淆', suggestion: '对照解析，写出正确项与所选项的一条区别。' }]
        : []),
    ],
    improvement_suggestions: [
      ...names.map((name) => `在“标签刷题”里集中练习“${name}”。`),
      ...(wrong.length ? ['三天后在错题集里重做这次的错题。'] : ['换一份限时试卷，练习在压力下保持准确。']),
    ],
  }
}

/** Both evaluations of an attempt, as far as they exist. */
export function evaluationsOf(submission: Submission): ExamEvaluation {
  const { read_at, manual_score, manual_comment, manual_at } = submission
  const details = detailsOf(submission)
  // The two are independent: either can exist without the other.
  return {
    ai_evaluation: read_at
      ? {
          score: wholePoints(scoreOf(details)),
          comment: '',
          created_at: read_at,
          evaluation: evaluationOf(details),
        }
      : null,
    manual_evaluation: manual_at
      ? { score: manual_score, comment: manual_comment, created_at: manual_at }
      : null,
  }
}

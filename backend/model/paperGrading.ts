/*
 * Grades the answers to a paper and sums up the result. markPaper sends each question through
 * mark, which calls itself for sub-questions, leaves written answers to read, and compares blanks
 * and letters itself, with worth as the full score. summarise takes the marked list: totals and
 * the wrong list treat a stem as one question, while topics and the objective count look at its
 * sub-questions.
 */
import { blankMatches, hasAnswer, parseAnswerLetters } from '../../src/lib/questionAnswers'
import type { AssessedQuestion } from '../seed/assessmentPapers'
import { listed } from '../simulator/marks'

export type PaperAnswers = Record<string, unknown>

const WRITTEN: ReadonlySet<string> = new Set(['essay', 'image_text', 'short_answer', 'case_analysis'])
const CHOICE_POINTS = 5
const WRITTEN_POINTS = 10

/** What a question is worth. */
export const worth = ({ question_type, sub_questions, answer = [] }: AssessedQuestion): number => {
  if (sub_questions) return sub_questions.reduce((sum, sub) => sum + worth(sub), 0)
  // Each blank is worth 5, so a question with three blanks counts 15.
  if (question_type === 'fill_blank') return CHOICE_POINTS * answer.length
  return WRITTEN.has(question_type) ? WRITTEN_POINTS : CHOICE_POINTS
}

/** A question as its grader leaves it. */
export interface Marked {
  question: AssessedQuestion
  given: unknown
  points: number
  /** Written answers are neither right nor wrong. */
  correct?: boolean
  comment?: string
  subs?: Marked[]
}

/**
 * Rounds to the nearest half point: 6.67 becomes 6.5.
 */
const half = (points: number) => Math.round(points * 2) / 2
const told = (answer: unknown) => (typeof answer === 'string' ? answer : '')

function read(question: AssessedQuestion, given: unknown): Marked {
  const wanted = question.points_wanted ?? []
  const text = told(given)
  // Each wanted point has its own pattern; the names of those whose pattern finds nothing are kept
  // for the comment.
  const missed = wanted.flatMap(([point, words]) => (words.test(text) ? [] : [point]))
  const found = wanted.length - missed.length
  return {
    question,
    given,
    points: half((worth(question) * found) / (wanted.length || 1)),
    comment: !text.trim()
      ? '没有作答。'
      : missed.length
        ? `答到 ${found}/${wanted.length} 个要点，还缺${listed(missed, 5)}。`
        : '要点齐全。',
  }
}

function mark(question: AssessedQuestion, answers: PaperAnswers, id = question.id): Marked {
  const given = answers[id]
  const { question_type, answer = [], sub_questions } = question
  if (sub_questions) {
    // Answers to sub-questions are looked up under the joined id, such as "q7:2" for sub-question
    // 2 of q7, so the answer keys must be built in the same way.
    const subs = sub_questions.map((sub) => mark(sub, answers, `${id}:${sub.id}`))
    return {
      question,
      given: undefined,
      subs,
      points: subs.reduce((sum, sub) => sum + sub.points, 0),
      correct: subs.every(({ correct }) => correct),
    }
  }
  if (WRITTEN.has(question_type)) return read(question, given)
  if (question_type === 'fill_blank') {
    const blanks = Array.isArray(given) ? (given as unknown[]) : []
    // Blanks are compared by position and each right one earns its points: two of three give 10 of
    // 15, though the question as a whole is not correct.
    const right = answer.filter((key, place) => blankMatches(blanks[place], key)).length
    return { question, given, points: CHOICE_POINTS * right, correct: right === answer.length }
  }
  const letters = new Set(parseAnswerLetters(given))
  // Order does not matter, but a letter too many or too few costs all the points: for the key A, C
  // the answer "AB" fails on C and "ABC" on the size.
  const correct = letters.size === answer.length && answer.every((letter) => letters.has(letter))
  return { question, given, points: correct ? worth(question) : 0, correct }
}

export const markPaper = (questions: readonly AssessedQuestion[], answers: PaperAnswers) =>
  questions.map((question) => mark(question, answers))

/** Everything that is answered by itself: the sub-questions in place of their stem. */
const single = (marked: readonly Marked[]) => marked.flatMap((one) => one.subs ?? [one])

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

/** What a marked paper says of its writer. */
export function summarise(marked: readonly Marked[]) {
  const all = single(marked)
  const objective = all.filter(({ correct }) => correct !== undefined)
  const right = objective.filter(({ correct }) => correct).length
  const topics = [...new Set(all.map(({ question }) => question.knowledge_point))].map((point) => {
    const own = all.filter(({ question }) => question.knowledge_point === point)
    const mastery = sum(own.map(({ points }) => points)) / sum(own.map(({ question }) => worth(question)))
    // From 60% of its points a question counts as correct here, so a written answer, which has no
    // verdict of its own, passes with 6 of 10.
    const correct = own.filter(({ points, question }) => points >= 0.6 * worth(question)).length
    return { point, correct, total: own.length, mastery }
  })
  // Compares with false, not with falsy, so that written answers, whose verdict is undefined, stay
  // off this list. The id reported is the place in the paper, counted from 1.
  const wrong = marked.flatMap((one, index) =>
    one.correct === false
      ? [
          {
            question_id: String(index + 1),
            reason: (one.subs ?? [one]).every(({ given }) => !hasAnswer(given))
              ? '没有作答。'
              : one.question.explanation,
            suggestion: `复习「${one.question.knowledge_point}」`,
          },
        ]
      : [],
  )
  return {
    earned: sum(marked.map(({ points }) => points)),
    possible: sum(marked.map(({ question }) => worth(question))),
    objective: { right, total: objective.length },
    topics,
    wrong,
  }
}

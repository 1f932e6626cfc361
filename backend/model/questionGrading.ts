import type { AnswerDetail, GradedAnswer } from '@/api/exam'
import { blankMatches, normalizeOptions, optionLetters, subQuestionId } from '../../src/lib/questionAnswers'
import { explained, isWritten, questionById, type BankQuestion } from './questions'

export interface Grade {
  right: boolean
  /** Of the points, from 0 to 1. */
  share: number
  /** Blanks, scoring points or sub-questions that are right, and all there are. */
  hits: number
  of: number
  /** Scoring points that a written answer lacks. */
  missing: string[]
}

const PASS = 0.6

const graded = (marks: boolean[], missing: string[] = [], pass = 1): Grade => {
  const hits = marks.filter(Boolean).length
  const share = marks.length ? hits / marks.length : 0
  return { right: marks.length > 0 && share >= pass, share, hits, of: marks.length, missing }
}

const plain = (value: unknown) => (typeof value === 'string' ? value.replace(/\s/g, '').toLowerCase() : '')

/** Grades an answer of any type, as the client sends it. Choices count only when they are wholly right. */
export function gradeAnswer(question: BankQuestion, answer: unknown): Grade {
  const { type, correct_answer: key, words = [], score_points = [], sub_questions = [] } = question
  if (type === 'shared_stem') {
    const given = (typeof answer === 'object' && answer ? answer : {}) as Record<string, unknown>
    const marks = sub_questions.map((sub, place) => {
      const id = subQuestionId(sub, place)
      const part = questionById(`${question.id}:${id}`)
      return Boolean(part && gradeAnswer(part, given[id]).right)
    })
    return graded(marks)
  }
  if (isWritten(question)) {
    const text = plain(Array.isArray(answer) ? answer[0] : answer)
    const marks = words.map((signs) => signs.some((sign) => text.includes(plain(sign))))
    return graded(
      marks,
      score_points.filter((_, place) => !marks[place]),
      PASS,
    )
  }
  if (type === 'fill_blank') {
    const given = Array.isArray(answer) ? answer : [answer]
    return graded((key as string[]).map((accepted, place) => blankMatches(given[place], accepted)))
  }
  const rows = normalizeOptions(question)
  const [chosen, right] = [optionLetters(answer, rows), optionLetters(key, rows)]
  return graded([chosen.size === right.size && [...right].every((letter) => chosen.has(letter))])
}

/** What somebody who practises one question learns of the answer. */
export function gradedReply(question: BankQuestion, answer: unknown): GradedAnswer {
  const { type, ...told } = explained(question)
  return {
    success: true,
    is_correct: gradeAnswer(question, answer).right,
    is_subjective: isWritten(question),
    question_type: question.type,
    user_answer: answer ?? null,
    correct_answer: told.correct_answer ?? null,
    reference_answer: told.reference_answer,
    score_points: told.score_points,
    knowledge_point: told.knowledge_point,
    explanation: told.explanation,
    ...(type === 'shared_stem' && { sub_questions: told.sub_questions }),
  }
}

/** The ids under which a question is answered in a paper: its own, or those of its parts. */
export const partsOf = ({ id, type, sub_questions = [] }: BankQuestion) =>
  type === 'shared_stem' ? sub_questions.map((sub, place) => `${id}:${subQuestionId(sub, place)}`) : [id]

/** One graded question of a paper. Written answers wait for somebody who reads them. */
export function answerDetail(id: string, answer: unknown, writtenRead: boolean): AnswerDetail | null {
  const question = questionById(id)
  if (!question) return null
  const { type, content, points = 1, sub_questions: _parts, ...told } = explained(question)
  const grade = gradeAnswer(question, answer)
  const written = isWritten(question)
  const open = written && !writtenRead
  return {
    ...told,
    question_id: id,
    question_type: type,
    question_text: content,
    user_answer: answer ?? null,
    max_points: points,
    points: open ? 0 : Math.round(points * grade.share * 10) / 10,
    is_correct: open ? null : grade.right,
    ...(type === 'fill_blank' && { fill_blank_hit: grade.hits, fill_blank_total: grade.of }),
    ...(written &&
      writtenRead && { ai_score: Math.round(grade.share * 100), ai_comment: commentOn(grade, answer) }),
  }
}

function commentOn({ hits, of, missing }: Grade, answer: unknown) {
  if (!plain(answer)) return '没有作答，请对照参考答案学习。'
  if (!missing.length) return '要点完整，表述清楚。'
  return `答到 ${of} 个要点中的 ${hits} 个，还可以补充：${missing.join('、')}。`
}

/** The score out of 100 of what has been graded so far. */
export function scoreOf(details: readonly AnswerDetail[]) {
  const counted = details.filter(({ is_correct }) => typeof is_correct === 'boolean')
  const sum = (key: 'points' | 'max_points') => counted.reduce((total, one) => total + (one[key] ?? 0), 0)
  return counted.length ? Math.round((sum('points') / sum('max_points')) * 1000) / 10 : 0
}

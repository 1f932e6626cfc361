/*
 * Calls for going over what went wrong. Wrong questions are read in pages, answered again one by
 * one or marked as mastered by hand, and they can be gathered into a personal paper, which is then
 * opened, taken and handed in like any other. In the calls for one paper or attempt the path names
 * only that paper or attempt, so the owner's id travels beside it. Pages, queries and graded
 * answers have the same shapes as in the question bank.
 */
import { at, del, get, post, type Id } from '../call'
import type { AnswerEntry, ExamPaper } from './papers'
import type { GradedAnswer, LeafedPage, QuestionQuery, TypeCount } from './questionBank'
import type { AnswerDetail, Question } from './questions'

/** A question that somebody answered wrong, with the last answer. */
export interface WrongQuestion extends Omit<Question, 'id' | 'type'> {
  /** A part of a question has an id of its own: "12:sq2". */
  question_id: Id
  /**
   * `question_type` and `question_id` stand in for the `type` and `id` of `Question`, which are
   * left out above so that nobody reads a field that isn't there.
   */
  question_type: string
  question_text: string
  last_user_answer: unknown
  is_subjective: boolean
  mastered: boolean
  wrong_count: number
  last_wrong_at: string
  last_exam_title?: string
  /**
   * Tells to which question a part belongs; null or absent has to be expected.
   */
  parent_question_id?: Id | null
}

export interface WrongQuestionStats {
  success: boolean
  total: number
  pending: number
  mastered: number
  high_frequency: number
  by_type: TypeCount[]
  by_knowledge_point: { knowledge_point: string; count: number }[]
}

/** A paper made from somebody's wrong questions. */
export interface PersonalExam extends ExamPaper {
  build_mode: string
}

export interface PersonalExamResult {
  score: number
  /** Wrong questions that this attempt has settled. */
  mastered_count: number
  ai_graded: boolean
  answer_details: AnswerDetail[]
}

export interface PersonalExamAttempt {
  id: Id
  score: number
  submitted_at: string
  timed_out: boolean
  ai_graded: boolean
}

/**
 * `question_ids` has the type that `PersonalExamRequest` takes, so a recommendation can be handed
 * on to `buildPersonalExam` as it is.
 */
export interface PersonalExamRecommendation {
  success: boolean
  count: number
  question_ids: Id[]
  knowledge_points: string[]
  high_frequency: number
}

export interface PersonalExamTrends {
  success: boolean
  total_papers: number
  total_submissions: number
  avg_score: number
  /** By day, YYYY-MM-DD. */
  daily: { date: string; avg_score: number; count: number }[]
}

/**
 * Only the owner and the mode are required. The type doesn't tie the other fields to a mode: a
 * "knowledge" request without `knowledge_point` compiles, so the caller has to see to it.
 */
export interface PersonalExamRequest {
  owner_user_id: Id
  mode: 'manual' | 'random' | 'knowledge' | 'recommend'
  title?: string
  include_subjective?: boolean
  /** 0 for an untimed paper. */
  time_limit_minutes?: number
  question_ids?: Id[]
  count?: number
  knowledge_point?: string
  question_type?: string
}

/**
 * Sends one new answer and brings its grading back in the same call. It is offered as
 * `redoWrongQuestion` and `practiceWrongQuestion`, which are one function. The id of a part, such
 * as "12:sq2", goes into the body unchanged.
 */
const redoWrongQuestion = (userId: Id, question_id: Id, answer: unknown) =>
  post<GradedAnswer>(at`/exams/wrong-questions/${userId}/practice-submit`, { question_id, answer })

export const practice = {
  // Wrong questions
  getWrongQuestions: (
    userId: Id,
    query: QuestionQuery & { status?: string; knowledge_point?: string } = {},
  ) => get<LeafedPage<WrongQuestion>>(at`/exams/wrong-questions/${userId}`, query),
  getWrongQuestionsStats: (userId: Id) => get<WrongQuestionStats>(at`/exams/wrong-questions/${userId}/stats`),
  // Takes a list even for a single question, so one id is sent as [id].
  // `unmarkWrongQuestionsMastered` is the way back and has the same arguments.
  markWrongQuestionsMastered: (userId: Id, question_ids: Id[]) =>
    post(at`/exams/wrong-questions/${userId}/mastered`, { question_ids }),
  unmarkWrongQuestionsMastered: (userId: Id, question_ids: Id[]) =>
    post(at`/exams/wrong-questions/${userId}/unmastered`, { question_ids }),
  redoWrongQuestion,
  practiceWrongQuestion: redoWrongQuestion,

  // Personal papers
  buildPersonalExam: (body: PersonalExamRequest) =>
    post<{ success: boolean; exam?: PersonalExam; message?: string }>('/exams/personal/build', body),
  listPersonalExams: (userId: Id, page = 1, page_size = 20) =>
    get<LeafedPage<PersonalExam>>(at`/exams/personal/list/${userId}`, { page, page_size }),
  // Only proposes questions; no paper comes back, so building one takes a second call.
  recommendPersonalExam: (userId: Id, limit = 10) =>
    get<PersonalExamRecommendation>(at`/exams/personal/recommend/${userId}`, { limit }),
  getPersonalExamTrends: (userId: Id) => get<PersonalExamTrends>(at`/exams/personal/trends/${userId}`),
  // Asks for the paper as one to be taken unless told otherwise; a caller that opens it for
  // another purpose has to pass false.
  getPersonalExamDetail: (examId: Id, owner_user_id: Id, for_taking = true) =>
    get<{ success: boolean; exam?: PersonalExam }>(at`/exams/personal/detail/${examId}`, {
      owner_user_id,
      for_taking,
    }),
  // Gives the attempts at one paper as short rows without their answers; the id of a row is what
  // `getPersonalExamSubmissionDetail` expects.
  getPersonalExamSubmissions: (examId: Id, owner_user_id: Id) =>
    get<{ success: boolean; items: PersonalExamAttempt[] }>(
      at`/exams/personal/detail/${examId}/submissions`,
      { owner_user_id },
    ),
  // The path doesn't go through the paper, so this needs the id of the attempt and the owner, but
  // not the paper's id.
  getPersonalExamSubmissionDetail: (submissionId: Id, owner_user_id: Id) =>
    get(at`/exams/personal/submission/${submissionId}`, { owner_user_id }),
  // The owner comes before the answers here, while `submitExam` takes the answers first. As in
  // `submitAvailableExam`, `timed_out` must be passed when the clock ended the attempt.
  submitPersonalExam: (
    examId: Id,
    owner_user_id: Id,
    answers: AnswerEntry[],
    spent_time = 0,
    timed_out = false,
  ) =>
    post<{ success: boolean; result?: PersonalExamResult }>(at`/exams/personal/detail/${examId}/submit`, {
      owner_user_id,
      answers,
      spent_time,
      timed_out,
    }),
  deletePersonalExam: (examId: Id, owner_user_id: Id) =>
    del<{ success: boolean }>(at`/exams/personal/detail/${examId}`, { owner_user_id }),
}

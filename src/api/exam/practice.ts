import { at, del, get, post, type Id } from '../call'
import type { AnswerEntry } from './papers'
import type { QuestionQuery } from './questionBank'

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

const redoWrongQuestion = (userId: Id, question_id: Id, answer: unknown) =>
  post(at`/exams/wrong-questions/${userId}/practice-submit`, { question_id, answer })

export const practice = {
  // Wrong questions
  getWrongQuestions: (
    userId: Id,
    query: QuestionQuery & { status?: string; knowledge_point?: string } = {},
  ) => get(at`/exams/wrong-questions/${userId}`, query),
  getWrongQuestionsStats: (userId: Id) => get(at`/exams/wrong-questions/${userId}/stats`),
  markWrongQuestionsMastered: (userId: Id, question_ids: Id[]) =>
    post(at`/exams/wrong-questions/${userId}/mastered`, { question_ids }),
  unmarkWrongQuestionsMastered: (userId: Id, question_ids: Id[]) =>
    post(at`/exams/wrong-questions/${userId}/unmastered`, { question_ids }),
  redoWrongQuestion,
  practiceWrongQuestion: redoWrongQuestion,

  // Personal papers
  buildPersonalExam: (body: PersonalExamRequest) => post('/exams/personal/build', body),
  listPersonalExams: (userId: Id, page = 1, page_size = 20) =>
    get(at`/exams/personal/list/${userId}`, { page, page_size }),
  recommendPersonalExam: (userId: Id, limit = 10) => get(at`/exams/personal/recommend/${userId}`, { limit }),
  getPersonalExamTrends: (userId: Id) => get(at`/exams/personal/trends/${userId}`),
  getPersonalExamDetail: (examId: Id, owner_user_id: Id, for_taking = true) =>
    get(at`/exams/personal/detail/${examId}`, { owner_user_id, for_taking }),
  getPersonalExamSubmissions: (examId: Id, owner_user_id: Id) =>
    get(at`/exams/personal/detail/${examId}/submissions`, { owner_user_id }),
  getPersonalExamSubmissionDetail: (submissionId: Id, owner_user_id: Id) =>
    get(at`/exams/personal/submission/${submissionId}`, { owner_user_id }),
  submitPersonalExam: (
    examId: Id,
    owner_user_id: Id,
    answers: AnswerEntry[],
    spent_time = 0,
    timed_out = false,
  ) => post(at`/exams/personal/detail/${examId}/submit`, { owner_user_id, answers, spent_time, timed_out }),
  deletePersonalExam: (examId: Id, owner_user_id: Id) =>
    del(at`/exams/personal/detail/${examId}`, { owner_user_id }),
}

import { at, del, filled, get, noVipPrompt, post, put, truthy, type Id, type PageQuery } from '../call'

export interface QuestionFavorite {
  doctor_id: Id
  exam_id: Id
  question_id: Id
  exam_title?: string
  question_type?: string
  favorited: boolean
  /** The whole question, only when it becomes a favourite. */
  snapshot?: object
}

export type QuestionQuery = PageQuery & { question_type?: string; keyword?: string }

export type BankQuery = PageQuery & {
  category_id?: Id
  /** Knowledge points joined with ",". */
  tags?: string
}

/** The questions that somebody answered today. */
export interface QuestionBankTodayStats {
  success?: boolean
  count?: number
  /** Percent answered right. */
  accuracy?: number
  duration_min?: number
  est_score?: number
}

export interface BankProgress {
  doctorId: Id
  categoryId?: Id
  position?: number
  questionId?: Id | null
  total?: number | null
  elapsedMs?: number | null
}

export interface StudyNote {
  title: string
  content: string
  ref_type?: string
  ref_id?: Id
  ref_label?: string
}

const getQuestionBankKnowledgePoints = (
  category_id: Id | null = null,
  { offset = 0, limit = 60, keyword = '' }: { offset?: number; limit?: number; keyword?: string } = {},
) =>
  get('/exams/question-bank/knowledge-points', {
    category_id: filled(category_id),
    offset: truthy(offset),
    limit: truthy(limit),
    keyword: filled(keyword),
  })

export const questionBank = {
  getQuestionBankCategories: () => get('/exams/question-bank/categories'),
  getQuestionBankQuestions: (query: BankQuery = {}) =>
    get('/exams/question-bank/questions', query, noVipPrompt),
  getQuestionBankMemorizeQuestions: (query: BankQuery = {}) => get('/exams/question-bank/memorize', query),
  getQuestionBankKnowledgePoints,
  getQuestionBankTags: getQuestionBankKnowledgePoints,
  getOutlineKnowledgePoints: (course_code: string) =>
    get('/exams/question-bank/outline-kps', { course_code }),
  getWeakOutlineKnowledgePoints: () => get('/exams/question-bank/outline-kps/weak'),
  openChapterSelfTest: (course_code: string, unit_code: string) =>
    post('/exams/question-bank/chapter-self-test', { course_code, unit_code }),
  getQuestionBankQuestion: (questionId: Id) => get(at`/exams/question-bank/questions/${questionId}`),
  gradeQuestionBankPractice: (
    doctor_id: Id,
    question_id: Id,
    answer: unknown,
    elapsedMs: number | null = null,
    categoryId: Id | null = null,
  ) =>
    post('/exams/question-bank/grade', {
      doctor_id,
      question_id,
      answer,
      elapsed_ms: elapsedMs === null ? undefined : Math.max(0, Math.round(elapsedMs)),
      category_id: filled(categoryId),
    }),
  getQuestionBankQuestionStats: (questionId: Id) =>
    get(at`/exams/question-bank/questions/${questionId}/stats`),
  getQuestionBankProgress: (doctor_id: Id) => get('/exams/question-bank/progress', { doctor_id }),
  saveQuestionBankProgress: ({
    doctorId,
    categoryId = 'all',
    position = 0,
    questionId = null,
    total = null,
    elapsedMs = null,
  }: BankProgress) =>
    post('/exams/question-bank/progress', {
      doctor_id: doctorId,
      category_id: categoryId,
      position,
      question_id: questionId,
      total,
      elapsed_ms: elapsedMs,
    }),
  getTodayPlan: (draft_ids: Id[] = []) =>
    get('/exams/question-bank/today-plan', { draft_ids: truthy(draft_ids.filter(truthy).join(',')) }),
  saveStudyPlan: (body: object) => put('/exams/question-bank/study-plan', body),
  getQuestionBankTodayStats: () => get<QuestionBankTodayStats>('/exams/question-bank/stats/today'),
  getQuestionBankLeaderboard: (limit = 50) => get('/exams/question-bank/leaderboard', { limit }),

  // Favourite questions
  toggleQuestionFavorite: (body: QuestionFavorite) => post('/exams/question-favorites', body),
  getQuestionFavorites: (userId: Id, query: QuestionQuery = {}) =>
    get(at`/exams/question-favorites/${userId}`, query),
  getQuestionFavoriteKeys: (userId: Id) => get(at`/exams/question-favorites/${userId}/keys`),
  getQuestionFavoriteStats: (userId: Id) => get(at`/exams/question-favorites/${userId}/stats`),

  // Study notes
  listStudyNotes: (query: PageQuery = {}) => get('/exams/notes', query),
  getStudyNote: (id: Id) => get(at`/exams/notes/${id}`),
  createStudyNote: (body: StudyNote) => post('/exams/notes', body),
  updateStudyNote: (id: Id, body: Pick<StudyNote, 'title' | 'content'>) => put(at`/exams/notes/${id}`, body),
  deleteStudyNote: (id: Id) => del(at`/exams/notes/${id}`),
}

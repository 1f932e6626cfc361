/*
 * Calls for practising from the question bank, with its favourites and study notes. Somebody picks
 * a category or knowledge point, reads questions in pages, sends each answer to be graded and
 * saves the place reached, so that the category can be taken up again later. Grading and saving
 * are separate calls: neither method makes the other. The page, count and grading types are also
 * used by the wrong questions and personal papers in `practice`.
 */
import type { Question } from './questions'
import { at, del, filled, get, noVipPrompt, post, put, truthy, type Id, type PageQuery } from '../call'

/**
 * `favorited` is the wanted state, so the same body sent twice asks for the same thing. Paper and
 * question are both needed to name a favourite.
 */
export interface QuestionFavoriteBody {
  doctor_id: Id
  exam_id: Id
  question_id: Id
  exam_title?: string
  question_type?: string
  favorited: boolean
  /** The whole question, only when it becomes a favourite. */
  snapshot?: object
}

/** A favourite question as it was when it became one. */
export interface FavoriteQuestion extends Omit<Question, 'id'> {
  /**
   * The plain `id` of `Question` is left out: a favourite is told by its paper and its question
   * together, as in `QuestionFavoriteBody`.
   */
  exam_id: Id
  question_id: Id
  exam_title?: string
  question_type?: string
  question_text?: string
  is_subjective?: boolean
  created_at?: string
}

/** A page of a list that says how many pages there are. */
export interface LeafedPage<Row> {
  success: boolean
  items: Row[]
  total: number
  total_pages: number
}

export interface TypeCount {
  type: string
  count: number
}

export type QuestionQuery = PageQuery & { question_type?: string; keyword?: string }

export type BankQuery = PageQuery & {
  category_id?: Id
  /** Knowledge points joined with ",". */
  tags?: string
}

/** The questions that somebody answered today. */
export interface QuestionBankTodayStats {
  /**
   * Each figure may be absent, which isn't the same as 0; check before showing a rate or a place.
   */
  success?: boolean
  count?: number
  /** Percent answered right. */
  accuracy?: number
  duration_min?: number
  est_score?: number
  /** The place on today's leaderboard, for whoever is on it. */
  rank?: number
  ranked?: boolean
  updated_at?: string | null
}

export interface LeaderboardEntry {
  /**
   * A string, while an `Id` may also be a number, so convert before comparing the two with `===`.
   */
  user_id: string
  rank: number
  name: string
  avatar?: string | null
  count: number
  accuracy: number
}

export interface QuestionBankCategory {
  id: string
  name: string
  /** One letter names a field, more its parts. */
  code?: string
  count: number
  /** Questions open to everybody, from the first; negative for all. */
  free_limit?: number
  locked_count?: number
}

export interface QuestionBankCategories {
  success: boolean
  categories: QuestionBankCategory[]
  uncategorized_count: number
  total: number
  default_free_limit: number
  is_vip: boolean
}

/**
 * The limits come along with each page, so a list can show what is locked without reading the
 * categories again.
 */
export interface BankQuestionPage extends LeafedPage<Question> {
  free_limit: number
  locked_count: number
  accessible_count: number
  is_vip: boolean
}

export interface QuestionTag {
  tag: string
  count: number
}

/**
 * Has no number of pages, unlike `LeafedPage`: read on with a larger offset while `has_more` is
 * true.
 */
export interface QuestionTagPage {
  success: boolean
  tags: QuestionTag[]
  total: number
  has_more: boolean
}

/** What the grading of one question tells. */
export interface GradedAnswer {
  success: boolean
  is_correct: boolean
  is_subjective: boolean
  question_type: string
  user_answer: unknown
  correct_answer: unknown
  reference_answer?: string
  score_points?: string[]
  knowledge_point?: string
  explanation?: string
  /** Of a question with a shared stem, with their keys. */
  sub_questions?: Question['sub_questions']
}

/** Where somebody stopped in a category. */
export interface SavedProgress {
  category_id: string
  /** From 0. */
  position: number
  total: number
}

export interface SavedProgresses {
  success: boolean
  progress: Record<string, SavedProgress>
  /**
   * May be null, so there isn't always a category to offer for going on.
   */
  latest: SavedProgress | null
}

export interface StudyNoteRow extends StudyNote {
  id: string
  images?: string[]
  created_at: string
  updated_at: string
}

/**
 * What the caller hands to `saveQuestionBankProgress`, which renames the fields and fills the
 * gaps; only the doctor is required.
 */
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

/**
 * Steps by offset, not by page number: with the usual limit of 60 the third batch starts at offset
 * 120. A null category asks without naming one. It stands apart because
 * `getQuestionBankKnowledgePoints` and `getQuestionBankTags` are both this function.
 */
const getQuestionBankKnowledgePoints = (
  category_id: Id | null = null,
  { offset = 0, limit = 60, keyword = '' }: { offset?: number; limit?: number; keyword?: string } = {},
) =>
  get<QuestionTagPage>('/exams/question-bank/knowledge-points', {
    category_id: filled(category_id),
    offset: truthy(offset),
    limit: truthy(limit),
    keyword: filled(keyword),
  })

export const questionBank = {
  getQuestionBankCategories: () => get<QuestionBankCategories>('/exams/question-bank/categories'),
  // Takes the same query and gives the same kind of page as the memorize call below, but only this
  // one passes `noVipPrompt`; keep that in mind when merging the two.
  getQuestionBankQuestions: (query: BankQuery = {}) =>
    get<BankQuestionPage>('/exams/question-bank/questions', query, noVipPrompt),
  getQuestionBankMemorizeQuestions: (query: BankQuery = {}) =>
    get<BankQuestionPage>('/exams/question-bank/memorize', query),
  getQuestionBankKnowledgePoints,
  getQuestionBankTags: getQuestionBankKnowledgePoints,
  getOutlineKnowledgePoints: (course_code: string) =>
    get('/exams/question-bank/outline-kps', { course_code }),
  // Takes no course, unlike `getOutlineKnowledgePoints`, so it can't be narrowed to one from here.
  getWeakOutlineKnowledgePoints: () => get('/exams/question-bank/outline-kps/weak'),
  // A post although it is called opening: course and unit travel in the body, and both are
  // required.
  openChapterSelfTest: (course_code: string, unit_code: string) =>
    post('/exams/question-bank/chapter-self-test', { course_code, unit_code }),
  getQuestionBankQuestion: (questionId: Id) =>
    get<{ success: boolean; question?: Question }>(at`/exams/question-bank/questions/${questionId}`),
  // A time that is null stays out as undefined, while a measured one is rounded and kept from
  // going below zero: 1234.6 becomes 1235 and -20 becomes 0. The check is for null and not for
  // falsy, so a real 0 is still sent.
  gradeQuestionBankPractice: (
    doctor_id: Id,
    question_id: Id,
    answer: unknown,
    elapsedMs: number | null = null,
    categoryId: Id | null = null,
  ) =>
    post<GradedAnswer>('/exams/question-bank/grade', {
      doctor_id,
      question_id,
      answer,
      elapsed_ms: elapsedMs === null ? undefined : Math.max(0, Math.round(elapsedMs)),
      category_id: filled(categoryId),
    }),
  getQuestionBankQuestionStats: (questionId: Id) =>
    get(at`/exams/question-bank/questions/${questionId}/stats`),
  getQuestionBankProgress: (doctor_id: Id) =>
    get<SavedProgresses>('/exams/question-bank/progress', { doctor_id }),
  // The defaults replace only undefined; a null given for the question, total or time is sent as
  // null. Without a category the place is saved under "all". `position` counts from 0, so 4 means
  // the fifth question. Unlike in grading, the time is sent as it comes, neither rounded nor
  // limited.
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
  // Empty ids are dropped before joining, so ["a", "", "b"] becomes "a,b". With no ids left the
  // join gives an empty string, which is why the result passes through `truthy` once more.
  getTodayPlan: (draft_ids: Id[] = []) =>
    get('/exams/question-bank/today-plan', { draft_ids: truthy(draft_ids.filter(truthy).join(',')) }),
  saveStudyPlan: (body: object) => put('/exams/question-bank/study-plan', body),
  // Takes no user id, unlike the saved progress, which is asked for by doctor.
  getQuestionBankTodayStats: () => get<QuestionBankTodayStats>('/exams/question-bank/stats/today'),
  getQuestionBankLeaderboard: (limit = 50) =>
    get<{ success: boolean; items: LeaderboardEntry[] }>('/exams/question-bank/leaderboard', { limit }),

  // Favourite questions
  toggleQuestionFavorite: (body: QuestionFavoriteBody) =>
    post<{ success: boolean }>('/exams/question-favorites', body),
  // Type, keyword and page all go into the query as they are; the user is part of the path.
  getQuestionFavorites: (userId: Id, query: QuestionQuery = {}) =>
    get<LeafedPage<FavoriteQuestion>>(at`/exams/question-favorites/${userId}`, query),
  // Brings only keys, not whole questions, so a list can tell which of its questions are
  // favourites without loading the pages of them.
  getQuestionFavoriteKeys: (userId: Id) =>
    get<{ success: boolean; keys: string[] }>(at`/exams/question-favorites/${userId}/keys`),
  getQuestionFavoriteStats: (userId: Id) =>
    get<{ success: boolean; total: number; by_type: TypeCount[] }>(
      at`/exams/question-favorites/${userId}/stats`,
    ),

  // Study notes
  listStudyNotes: (query: PageQuery = {}) => get<LeafedPage<StudyNoteRow>>('/exams/notes', query),
  getStudyNote: (id: Id) => get(at`/exams/notes/${id}`),
  createStudyNote: (body: StudyNote) => post('/exams/notes', body),
  // Only title and content can be changed; what the note refers to is given when it is created and
  // isn't part of this body.
  updateStudyNote: (id: Id, body: Pick<StudyNote, 'title' | 'content'>) => put(at`/exams/notes/${id}`, body),
  deleteStudyNote: (id: Id) => del(at`/exams/notes/${id}`),
}

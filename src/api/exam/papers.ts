/*
 * Calls for exam papers: they are made, listed, opened, handed in and marked as favourites, and
 * the scores, figures and goals are read from here too. The methods lay out path, query and body
 * and leave the request to the helpers of `call`. Parameters written in snake_case go into the
 * request under their own names; camelCase ones are renamed or put into the path. `examAPI`
 * spreads this object first, so a method of the same name in `questionBank` or `practice` would
 * silently replace the one here.
 */
import {
  at,
  del,
  filled,
  get,
  none,
  notBlank,
  post,
  put,
  truthy,
  type ApiResult,
  type Id,
  type ListPage,
} from '../call'
import type { AnswerDetail, Question } from './questions'

/**
 * One answer as it is handed in; personal papers use the same shape. `answer` is unknown because
 * its form depends on the type of the question, so the compiler can't check it.
 */
export interface AnswerEntry {
  question_id: Id
  answer: unknown
}

/**
 * What a caller may ask of the list of available papers. A new field has no effect until
 * `availableExamsQuery` maps it to a query key; `signal` is the exception and goes to the request
 * itself.
 */
export interface AvailableExamsFilter {
  filter?: string
  audienceType?: string
  professionType?: string
  courseCode?: string
  unitCode?: string
  promotionLevel?: string
  curriculumOnly?: boolean
  uncategorized?: boolean
  templateId?: Id
  excludeTemplateId?: Id
  templateIds?: Id[]
  examCode?: string
  /** Counts only together with `examCode`, like `paperKind`. */
  examLevel?: string
  paperKind?: string
  withTotal?: boolean
  signal?: AbortSignal
}

/** A paper as it stands in a list; one that was opened brings its questions. */
export interface ExamPaper {
  id: Id
  title: string
  description?: string
  /** "institution" for public papers. */
  exam_type?: string
  total_questions?: number
  question_count?: number
  questions?: Question[]
  /** For labels only; the clock runs by the seconds. */
  time_limit_minutes?: number
  time_limit_seconds?: number
  is_favorited?: boolean
  is_paid_exam?: boolean
  price_cny?: number
  can_purchase?: boolean
  requires_member?: boolean
  is_unlocked?: boolean
  /** "ai_practice" or "member_daily_exam". */
  source?: string
  job_date?: string
  tags?: string[]
  submissions_count?: number
  best_score?: number | null
  created_at?: string
}

interface TypeStats {
  correct: number
  total: number
}

/** A paper of one's own with how it went; absent while it hasn't been handed in. */
export interface PaperResult extends ExamPaper {
  score?: number | null
  correct_count?: number
  /** In percent. */
  accuracy?: number
  manual_score?: number | null
  manual_comment?: string
  single_choice_stats?: TypeStats
  multiple_choice_stats?: TypeStats
  subject_scores?: Record<string, number>
}

/** The detail of a refused paper; what it doesn't say is taken from the paper. */
export interface MemberExamRequiredDetail {
  code?: string
  is_paid_exam?: boolean
  can_purchase?: boolean
  price_cny?: number
  message?: string
}

/**
 * `exam` is optional whatever `success` says, so check for it before opening the paper.
 */
export interface PaperReply {
  success: boolean
  exam?: ExamPaper
  message?: string
}

/** An attempt in a list. */
export interface ExamSubmission {
  id: Id
  score: number
  submitted_at: string
  ai_score?: number | null
  manual_score?: number | null
}

export interface SubmissionDetail extends ExamSubmission {
  exam_title?: string
  manual_comment?: string
  answer_details?: AnswerDetail[]
}

/** What the handing in of a paper brings. */
export interface ExamSubmitResult {
  /**
   * The score sits inside `result`, which may be absent; `submission_id` is what
   * `getSubmissionDetail` takes to open the attempt later.
   */
  success: boolean
  message?: string
  result?: { score: number; answer_details: AnswerDetail[] }
  submission_id?: Id
}

/** The paper that members get each day. */
export interface MemberExam {
  id?: Id
  exam_id?: Id
  /** YYYY-MM-DD, in UTC. */
  exam_date?: string
}

/**
 * A goal as the caller states it. `saveExamGoal` turns an empty level or date into null and makes
 * the goal the current one unless `makeCurrent` is false.
 */
export interface ExamGoal {
  code: string
  level?: string | null
  date?: string | null
  makeCurrent?: boolean
}

/**
 * Maps the filter to the names used in the query. Level and kind are joined to the exam code with
 * `&&`, so without a code they drop out even when the caller set them. The list of templates
 * becomes one value: [3, 7] is sent as "3,7". `with_total` is 1 or undefined, never false.
 */
const availableExamsQuery = (options: AvailableExamsFilter) => ({
  filter: notBlank(options.filter),
  audience_type: notBlank(options.audienceType),
  profession_type: notBlank(options.professionType),
  course_code: notBlank(options.courseCode),
  unit_code: notBlank(options.unitCode),
  promotion_level: notBlank(options.promotionLevel),
  curriculum_only: truthy(options.curriculumOnly),
  uncategorized: truthy(options.uncategorized),
  template_id: notBlank(options.templateId),
  exclude_template_id: notBlank(options.excludeTemplateId),
  template_ids: options.templateIds?.join(','),
  exam_code: notBlank(options.examCode),
  exam_level: notBlank(options.examCode) && notBlank(options.examLevel),
  paper_kind: notBlank(options.examCode) && notBlank(options.paperKind),
  with_total: options.withTotal ? 1 : undefined,
})

/**
 * Stands apart because it is offered under two names below, `getScoreStats` and `getExamStats`; a
 * change here reaches both.
 */
const getScoreStats = (userId: Id) => get(at`/exams/analytics/stats/${userId}`)

export const papers = {
  generateExam: (doctor_id: Id) => post<PaperReply>('/exams/generate', { doctor_id }),
  // The answers have to be asked for: the flag is 1 when wanted and undefined otherwise, so a
  // plain `getExam(5)` makes no mention of them.
  getExam: (examId: Id, { withAnswers = false } = {}) =>
    get<PaperReply>(at`/exams/exam/${examId}`, { with_answers: withAnswers ? 1 : undefined }),
  listExams: (doctor_id: Id, page = 1, page_size = 10) =>
    get<ApiResult<{ exams?: PaperResult[] }>>('/exams', { doctor_id, page, page_size }),
  // Differs from `submitAvailableExam` in its path and in having no `timed_out`; the order of the
  // other arguments is the same. `spent_time` is 0 unless given.
  submitExam: (examId: Id, answers: AnswerEntry[], doctor_id: Id, spent_time = 0) =>
    post<ExamSubmitResult>(at`/exams/${examId}/submit`, { answers, doctor_id, spent_time }),
  getExamResults: (examId: Id) => get(at`/exams/${examId}/results`),
  // The doctor may be left out or null, in which case the figures are asked for without one.
  // `with_questions` is sent either way, as true or false, unlike the 1 or undefined of
  // `with_answers`.
  getExamCommunityStats: (
    examId: Id,
    { doctorId, withQuestions = true }: { doctorId?: Id | null; withQuestions?: boolean } = {},
  ) =>
    get(at`/exams/${examId}/community-stats`, {
      with_questions: withQuestions,
      doctor_id: filled(doctorId),
    }),
  getSeriesRecommend: (examId: Id) => get(at`/exams/${examId}/series-recommend`),
  getExamSubmissions: (examId: Id, doctor_id?: Id | null) =>
    get<{ success: boolean; data: ExamSubmission[]; count?: number }>(at`/exams/${examId}/submissions`, {
      doctor_id: filled(doctor_id),
    }),
  // Takes the id of an attempt, not of a paper. The path says "submissions" here but "submission"
  // in `deleteSubmission`, so the two can't share one.
  getSubmissionDetail: (submissionId: Id) =>
    get<ApiResult<SubmissionDetail>>(at`/exams/submissions/${submissionId}`),
  // Deletes the paper, whereas `deleteSubmission` deletes a single attempt; both ids have the same
  // type, so the compiler won't notice when they are mixed up.
  deleteExam: (examId: Id) => del<{ success: boolean; message?: string }>(at`/exams/${examId}`),
  deleteSubmission: (submissionId: Id) =>
    del<{ success: boolean; message?: string }>(at`/exams/submission/${submissionId}`),
  // `signal` is kept out of the query and passed with the request options, so a caller can abort a
  // list when the filter changes before it arrives.
  getAvailableExams: (doctor_id: Id, page = 1, page_size = 20, options: AvailableExamsFilter = {}) =>
    get<{ success: boolean; data: ExamPaper[] }>(
      '/exams/available',
      { doctor_id, page, page_size, ...availableExamsQuery(options) },
      { signal: options.signal },
    ),
  // `timed_out` comes last and is false by default, so a paper that is handed in because its time
  // ran out has to say so.
  submitAvailableExam: (
    examId: Id,
    answers: AnswerEntry[],
    doctor_id: Id,
    spent_time = 0,
    timed_out = false,
  ) =>
    post<ExamSubmitResult>(at`/exams/available/${examId}/submit`, {
      answers,
      doctor_id,
      spent_time,
      timed_out,
    }),
  getMemberDailyExams: (doctor_id: Id, limit = 30) =>
    get<ListPage<MemberExam>>('/exams/member-daily', { doctor_id, limit }),
  getExamPicks: (limit = 2) => get('/exams/picks', { limit }),
  // Sends the wanted state rather than flipping the present one: without a third argument the
  // paper becomes a favourite, and only false takes that back.
  toggleExamFavorite: (examId: Id, doctor_id: Id, favorited = true) =>
    post<{ success: boolean }>(at`/exams/${examId}/favorite`, { doctor_id, favorited }),

  // Figures
  getExamStatistics: (userId: Id) => get(at`/exams/statistics/${userId}`),
  getSubmissionCount: (userId: Id) =>
    get<{ success: boolean; count: number }>(at`/exams/stats/submissions/${userId}`),
  getScoreTrend: (userId: Id, limit = 30) => get(at`/exams/analytics/score-trend/${userId}`, { limit }),
  getKnowledgePointAnalysis: (userId: Id) => get(at`/exams/analytics/knowledge-points/${userId}`),
  // Without a paper `exam_id` is passed on as null, not through `filled` as in the calls above.
  getRankingComparison: (exam_id: Id | null = null) => get('/exams/analytics/ranking', { exam_id }),
  exportExamData: (userId: Id, format_type = 'json') => get(at`/exams/export/${userId}`, { format_type }),
  // There is nothing to send as a body, so `none` holds its place and the paper goes into the
  // query through `params`.
  generateShareCode: (id: Id, exam_id: Id | null = null) =>
    post(at`/exams/share-code/${id}`, none, { params: { exam_id } }),
  getScoreStats,
  getExamStats: getScoreStats,
  getWeeklyCount: (userId: Id) => get(at`/exams/weekly-count/${userId}`),

  // Goals
  getTargetExam: () => get('/exams/target-exam'),
  getExamGoalOptions: () => get('/exams/goals/options'),
  getExamGoals: () => get('/exams/goals'),
  getExamGoalDetail: (key?: string) => get('/exams/goals/detail', { key: notBlank(key) }),
  // `||` makes an empty string from a form field null as well: a goal with level "" and no date is
  // sent with both as null, and as the current goal.
  saveExamGoal: ({ code, level, date, makeCurrent = true }: ExamGoal) =>
    put('/exams/goals', { code, level: level || null, date: date || null, make_current: makeCurrent }),
  setCurrentExamGoal: (key: string) => put('/exams/goals/current', { key }),
  // Goals are named by a key in the body, so removing one is a post to a path of its own and not a
  // delete.
  removeExamGoal: (key: string) => post('/exams/goals/remove', { key }),
}

/*
 * Runs practice on the question bank: browsing, grading, saved progress, daily figures and the
 * leaderboard. What a caller may see hangs on limitFor, which both the category list and the
 * question pages use, so their locked counts follow the same limit. Graded answers go to the
 * answers model, which the daily figures and the leaderboard are read from, while positions within
 * a category are kept separately in bankProgress. Routes that write check first whose account is
 * meant.
 */
import type { Context, Hono } from 'hono'
import type {
  BankQuestionPage,
  GradedAnswer,
  LeaderboardEntry,
  Question,
  QuestionBankCategories,
  QuestionBankTodayStats,
  QuestionTagPage,
  SavedProgresses,
} from '@/api/exam'
import {
  comments,
  isMember,
  mine,
  now,
  paged,
  refuse,
  reply,
  seedComments,
  signedIn,
  whoIsCalling,
} from '../core'
import { leaderboard, noteAnswer, practisedToday, timeAnswer } from '../model/answers'
import { gradeAnswer, gradedReply } from '../model/questionGrading'
import {
  ALL,
  asked,
  categories,
  explained,
  questionById,
  questionsOf,
  tagsOf,
  UNCATEGORIZED,
  type BankQuestion,
} from '../model/questions'
import { bankProgress } from '../model/studyShelf'
import { questionTalk } from '../seed/questionBank'

const BASE = '/exams/question-bank'
/** Questions of a category that everybody may practise. */
const FREE = 10

seedComments(questionTalk)

/**
 * Infinity for members lets the slicing and subtracting below work without a special case. It has
 * to become -1 in replies, since JSON would turn it into null.
 */
const limitFor = (c: Context) => (isMember(whoIsCalling(c).user) ? Infinity : FREE)

/** A page of a category as far as it is open to the caller; beyond that the questions stay here. */
function questionPage(c: Context, show: (question: BankQuestion) => Question): BankQuestionPage {
  const { category_id = ALL, tags = '' } = c.req.query()
  const limit = limitFor(c)
  // Practising by tag is for members, so a limited caller is refused outright instead of getting
  // the first few questions.
  if (category_id.startsWith('tag:') && limit < Infinity) return refuse.vip('标签刷题', 'tag_practice')
  // Splitting an empty string gives one empty entry; filtering it out makes a missing tags
  // parameter mean no filter.
  const wanted = tags.split(',').filter(Boolean)
  // One matching tag is enough; a question needn't have all of them.
  const all = questionsOf(category_id).filter(
    (question) => !wanted.length || wanted.some((tag) => question.tags.includes(tag)),
  )
  // Cut before paging, so no page number leads past the limit. With 25 matching questions and a
  // limit of 10, open has 10, total still says 25 and locked_count is 15, while total_pages covers
  // just the open ones.
  const open = all.slice(0, limit)
  const { items, total_pages = 0 } = paged(c, open, 10)
  return {
    success: true,
    items: items.map(show),
    total: all.length,
    total_pages,
    free_limit: limit === Infinity ? -1 : limit,
    locked_count: all.length - open.length,
    accessible_count: open.length,
    is_vip: limit === Infinity,
  }
}

/** The question bank: categories, practice with real grading, tags, today's figures and what is said below. */
export default function questionBank(api: Hono) {
  api.get(`${BASE}/categories`, (c) => {
    const limit = limitFor(c)
    const free_limit = limit === Infinity ? -1 : limit
    return reply<QuestionBankCategories>(c, {
      success: true,
      categories: categories.map((one) => ({
        ...one,
        free_limit,
        locked_count: Math.max(0, one.count - limit),
      })),
      uncategorized_count: questionsOf(UNCATEGORIZED).length,
      total: questionsOf(ALL).length,
      default_free_limit: free_limit,
      is_vip: limit === Infinity,
    })
  })
  api.get(`${BASE}/questions`, (c) => reply<BankQuestionPage>(c, questionPage(c, asked)))
  // Same limits and paging as the questions route; only the function that turns a question into
  // its reply differs.
  api.get(`${BASE}/memorize`, (c) => reply<BankQuestionPage>(c, questionPage(c, explained)))
  api.get(`${BASE}/questions/:id`, (c) => {
    whoIsCalling(c)
    const question = questionById(c.req.param('id'))
    // An unknown id is answered with success false and no question, not with a 404.
    return reply<{ success: boolean; question?: Question }>(c, {
      success: Boolean(question),
      question: question && explained(question),
    })
  })
  api.get(`${BASE}/knowledge-points`, (c) => {
    whoIsCalling(c)
    const { category_id = ALL, keyword = '' } = c.req.query()
    const found = tagsOf(category_id).filter(({ tag }) => tag.toLowerCase().includes(keyword.toLowerCase()))
    const { items, total, has_more } = paged(c, found, 60)
    return reply<QuestionTagPage>(c, { success: true, tags: items, total, has_more })
  })

  api.post(`${BASE}/grade`, async (c) => {
    const body = await c.req.json<Record<string, unknown>>()
    const userId = String(body.doctor_id)
    // Has to come before noteAnswer, or answers could be recorded under somebody else's id.
    mine(c, userId)
    const question = questionById(body.question_id) ?? refuse(404, '题目不存在或已下架')
    const { answer } = body
    // The grade is worked out here from the stored question, and nothing the client says about it
    // is used. Time is turned into seconds, so 30000 gives 30; a missing, unreadable or zero time
    // counts as 45.
    noteAnswer(userId, {
      question,
      answer,
      grade: gradeAnswer(question, answer),
      seconds: Number(body.elapsed_ms) / 1000 || 45,
      source: '题库',
    })
    return reply<GradedAnswer>(c, gradedReply(question, answer))
  })
  api.get(`${BASE}/progress`, (c) => {
    const userId = c.req.query('doctor_id') ?? ''
    mine(c, userId)
    // Sorted from oldest to newest because latest is taken from the end; with no rows it becomes
    // null.
    const rows = bankProgress
      .all()
      .filter((one) => one.doctor_id === userId)
      .toSorted((one, other) => one.saved_at.localeCompare(other.saved_at))
      .map(({ category_id, position, total }) => ({ category_id, position, total }))
    return reply<SavedProgresses>(c, {
      success: true,
      progress: Object.fromEntries(rows.map((row) => [row.category_id, row])),
      latest: rows.at(-1) ?? null,
    })
  })
  api.post(`${BASE}/progress`, async (c) => {
    const { id } = signedIn(c)
    const { category_id, position, total, question_id, elapsed_ms } =
      await c.req.json<Record<string, unknown>>()
    if (typeof category_id !== 'string' || category_id.length > 100) return refuse.invalid('category_id')
    timeAnswer(id, question_id, Number(elapsed_ms) / 1000)
    // The id joins person and category, so saving again in the same category addresses the same
    // row and one position is kept for each.
    bankProgress.put({
      id: `${id}:${category_id}`,
      doctor_id: id,
      category_id,
      position: Math.max(0, Math.round(Number(position)) || 0),
      total: Math.max(0, Math.round(Number(total)) || 0),
      saved_at: now(),
    })
    return c.json({ success: true })
  })
  api.get(`${BASE}/stats/today`, (c) =>
    reply<QuestionBankTodayStats>(c, { success: true, ...practisedToday(signedIn(c).id) }),
  )
  api.get(`${BASE}/leaderboard`, (c) => {
    signedIn(c)
    const { items } = paged(c, leaderboard(), 50)
    return reply<{ success: boolean; items: LeaderboardEntry[] }>(c, { success: true, items })
  })

  comments(api, '/community/questions', {
    exists: (id) => Boolean(questionById(id)),
    place: (question_id) => ({ parent_type: 'question', question_id }),
  })
}

/*
 * Lets a user browse the questions they got wrong, redo them one at a time, or build practice
 * papers from those not yet mastered. Handlers first check that the caller owns the named user id,
 * then read the wrong book or the stored papers. Papers are built from the filtered pool, most
 * often wrong first, and handed in through handIn; right answers mark their questions as mastered,
 * which takes them out of the pool for the next paper. Scores and trends aren't stored on the
 * paper but worked out from its submissions at each request.
 */
import type { Context, Hono } from 'hono'
import type {
  GradedAnswer,
  LeafedPage,
  PersonalExam,
  PersonalExamAttempt,
  PersonalExamRecommendation,
  PersonalExamResult,
  PersonalExamTrends,
  WrongQuestion,
  WrongQuestionStats,
} from '@/api/exam'
import { mine, nextId, now, paged, refuse, reply } from '../core'
import { finished } from '../model/credits'
import { noteAnswer } from '../model/answers'
import { asPaper, ownPapers, ownPapersOf, type OwnPaper } from '../model/ownPapers'
import { gradeAnswer, gradedReply } from '../model/questionGrading'
import { countsBy, filtered, typeCounts } from '../model/questionLists'
import { asked, isWritten, questionById } from '../model/questions'
import { detailsOf, handIn, shownSubmission, submissions, submissionsOf } from '../model/submissions'
import { setMastered, wrongQuestionsOf } from '../model/wrongQuestions'

const BOOK = '/exams/wrong-questions'
const PAPERS = '/exams/personal'
/**
 * The wrong_count from which a question counts as high_frequency, in the stats and in
 * recommendations alike.
 */
const FREQUENT = 2
const MOST_QUESTIONS = 50

/**
 * Returns the id only after mine has accepted the caller, so its result can go straight into a
 * lookup. Routes without :userId pass the id from the query or body; a missing path id becomes '',
 * which mine refuses for users and guests.
 */
const own = (c: Context, userId = c.req.param('userId') ?? '') => {
  mine(c, userId)
  return userId
}

/**
 * An unknown id, another person's paper and a paper of another kind all get the same 404, so the
 * reply doesn't reveal which it was.
 */
function practicePaper(c: Context, userId: string) {
  own(c, userId)
  const paper = ownPapers.get(c.req.param('id'))
  return paper?.doctor_id === userId && paper.kind === 'practice'
    ? paper
    : refuse(404, '练习卷不存在或已删除')
}

/**
 * Attempts with scores 60 and 85 give submissions_count 2 and best_score 85. Without attempts
 * best_score is left out: spreading 0 adds nothing, whereas Math.max() of an empty list would be
 * -Infinity.
 */
function shown(paper: OwnPaper): PersonalExam {
  const attempts = submissionsOf(paper.doctor_id, paper.id).map((one) => shownSubmission(one).score)
  return {
    id: paper.id,
    title: paper.title,
    build_mode: paper.build_mode ?? '',
    total_questions: paper.question_ids.length,
    time_limit_seconds: paper.time_limit_seconds ?? 0,
    submissions_count: attempts.length,
    ...(attempts.length && { best_score: Math.max(...attempts) }),
    created_at: paper.created_at,
  }
}

/** Those to be practised next: not yet learnt, the most often wrong first. */
const pressing = (userId: string) =>
  wrongQuestionsOf(userId)
    .filter(({ mastered }) => !mastered)
    .toSorted((one, other) => other.wrong_count - one.wrong_count)

const TITLES: Record<string, string> = { manual: '自选错题', knowledge: '知识点练习', recommend: '智能推荐' }

/**
 * Picks questions for a new paper. An absent filter lets everything through, and ids are compared
 * as strings because the body may carry numbers. Filtering keeps the order of pressing, so cutting
 * the list drops the least often wrong.
 */
function choose(userId: string, body: Record<string, unknown>): WrongQuestion[] {
  const { mode, question_ids, knowledge_point, question_type, include_subjective } = body
  const wanted = Array.isArray(question_ids) ? question_ids.map(String) : []
  const count = Math.round(Number(body.count))
  const pool = pressing(userId).filter(
    (one) =>
      (!wanted.length || wanted.includes(String(one.question_id))) &&
      (!knowledge_point || one.knowledge_point === knowledge_point) &&
      (!question_type || one.question_type === question_type) &&
      (mode === 'manual' || include_subjective || !one.is_subjective),
  )
  // Manual choice ignores count and keeps subjective questions; only the upper limit applies.
  if (mode === 'manual') return pool.slice(0, MOST_QUESTIONS)
  // Written as a negation so that NaN from a missing or non-numeric count is refused too: both
  // comparisons are false for it. A count of 2.5 has already become 3.
  if (!(count >= 1 && count <= MOST_QUESTIONS)) return refuse(400, `题量应在 1 到 ${MOST_QUESTIONS} 之间`)
  return pool.slice(0, count)
}

/** The wrong book, and the practice papers that are made from it. */
export default function wrongQuestions(api: Hono) {
  api.get(`${BOOK}/:userId`, (c) => {
    const { status = 'all', knowledge_point } = c.req.query()
    // A status other than 'all' or 'mastered' selects the questions not yet mastered.
    const rows = filtered(c, wrongQuestionsOf(own(c))).filter(
      (one) =>
        (status === 'all' || one.mastered === (status === 'mastered')) &&
        (!knowledge_point || one.knowledge_point === knowledge_point),
    )
    const { items, total, total_pages = 0 } = paged(c, rows, 10)
    return reply<LeafedPage<WrongQuestion>>(c, { success: true, items, total, total_pages })
  })
  api.get(`${BOOK}/:userId/stats`, (c) => {
    const rows = wrongQuestionsOf(own(c))
    const mastered = rows.filter((one) => one.mastered).length
    // Questions without a knowledge point are counted together under ''.
    const points = countsBy(rows, (row) => row.knowledge_point ?? '')
    return reply<WrongQuestionStats>(c, {
      success: true,
      total: rows.length,
      pending: rows.length - mastered,
      mastered,
      high_frequency: rows.filter(({ wrong_count }) => wrong_count >= FREQUENT).length,
      by_type: typeCounts(rows),
      by_knowledge_point: points.map(([knowledge_point, count]) => ({ knowledge_point, count })),
    })
  })
  for (const [path, settled] of [
    ['mastered', true],
    ['unmastered', false],
  ] as const)
    api.post(`${BOOK}/:userId/${path}`, async (c) => {
      const { question_ids } = await c.req.json<{ question_ids?: unknown }>()
      // own runs while the arguments are evaluated, so a refused caller changes nothing. Anything
      // but an array counts as an empty list.
      const count = setMastered(own(c), Array.isArray(question_ids) ? question_ids : [], settled)
      return c.json({ success: true, count })
    })
  api.post(`${BOOK}/:userId/practice-submit`, async (c) => {
    const userId = own(c)
    const { question_id, answer } = await c.req.json<Record<string, unknown>>()
    const question = questionById(question_id) ?? refuse(404, '题目不存在或已下架')
    const grade = gradeAnswer(question, answer)
    // whoever has compared a written answer with the reference has reviewed it
    const done = grade.right || isWritten(question)
    // The stored grade carries done, not the raw result, so a written answer is noted as right
    // whatever gradeAnswer said. The 60 seconds are a fixed figure, not a measured time.
    noteAnswer(userId, {
      question,
      answer,
      grade: { ...grade, right: done },
      seconds: 60,
      source: '错题重做',
    })
    if (done) setMastered(userId, [question_id], true)
    // is_correct must follow the spread, or the reply could contradict what was just noted.
    return reply<GradedAnswer>(c, { ...gradedReply(question, answer), is_correct: done })
  })

  api.get(`${PAPERS}/list/:userId`, (c) => {
    const { items, total, total_pages = 0 } = paged(c, ownPapersOf(own(c), 'practice'))
    return reply<LeafedPage<PersonalExam>>(c, { success: true, items: items.map(shown), total, total_pages })
  })
  api.get(`${PAPERS}/recommend/:userId`, (c) => {
    const { items } = paged(
      c,
      pressing(own(c)).filter((one) => !one.is_subjective),
      10,
    )
    // The figures describe the page of items picked above, not the whole pool. Questions without a
    // knowledge point add none, and the Set drops repeats.
    return reply<PersonalExamRecommendation>(c, {
      success: true,
      count: items.length,
      question_ids: items.map(({ question_id }) => question_id),
      knowledge_points: [...new Set(items.flatMap(({ knowledge_point }) => knowledge_point ?? []))],
      high_frequency: items.filter(({ wrong_count }) => wrong_count >= FREQUENT).length,
    })
  })
  api.get(`${PAPERS}/trends/:userId`, (c) => {
    const userId = own(c)
    const papers = ownPapersOf(userId, 'practice')
    const attempts = papers.flatMap(({ id }) => submissionsOf(userId, id)).map(shownSubmission)
    // Scores 70 and 85 average 77.5 and give 78; no rows give 0 instead of NaN.
    const average = (rows: typeof attempts) =>
      rows.length ? Math.round(rows.reduce((sum, { score }) => sum + score, 0) / rows.length) : 0
    // The first ten characters of submitted_at serve as the day. Days without a submission don't
    // appear, so the 14 kept below are the latest active days, not two calendar weeks.
    const days = [...new Set(attempts.map(({ submitted_at }) => submitted_at.slice(0, 10)))].toSorted()
    return reply<PersonalExamTrends>(c, {
      success: true,
      total_papers: papers.length,
      total_submissions: attempts.length,
      avg_score: average(attempts),
      daily: days.slice(-14).map((date) => {
        const rows = attempts.filter(({ submitted_at }) => submitted_at.startsWith(date))
        return { date, avg_score: average(rows), count: rows.length }
      }),
    })
  })
  api.post(`${PAPERS}/build`, async (c) => {
    const body = await c.req.json<Record<string, unknown>>()
    const userId = own(c, String(body.owner_user_id))
    const questions = choose(userId, body)
    // Finding nothing is an ordinary reply with success false, unlike a bad count, which choose
    // refuses with a 400.
    if (!questions.length)
      return reply<{ success: boolean; exam?: PersonalExam; message?: string }>(c, {
        success: false,
        message: '没有符合条件的错题，换个条件试试',
      })
    const mode = String(body.mode)
    const title = typeof body.title === 'string' ? body.title.trim().slice(0, 60) : ''
    // A blank title falls back to one made from the mode and size, such as "知识点练习 · 12 题". A limit
    // of 1.5 minutes is stored as 90 seconds; a missing, non-numeric or negative one becomes 0.
    const paper = ownPapers.add({
      id: nextId('own'),
      doctor_id: userId,
      kind: 'practice',
      title: title || `${TITLES[mode] ?? '随机错题'} · ${questions.length} 题`,
      question_ids: questions.map(({ question_id }) => String(question_id)),
      created_at: now(),
      build_mode: mode,
      time_limit_seconds: Math.max(0, Math.round(Number(body.time_limit_minutes) * 60) || 0),
    })
    return reply<{ success: boolean; exam?: PersonalExam }>(c, { success: true, exam: shown(paper) })
  })
  api.get(`${PAPERS}/detail/:id`, (c) => {
    const paper = practicePaper(c, c.req.query('owner_user_id') ?? '')
    const questions = asPaper(paper).questions.map(asked)
    return reply<{ success: boolean; exam?: PersonalExam }>(c, {
      success: true,
      exam: { ...shown(paper), questions },
    })
  })
  api.get(`${PAPERS}/detail/:id/submissions`, (c) => {
    const paper = practicePaper(c, c.req.query('owner_user_id') ?? '')
    // ai_graded depends on the paper's questions alone, so it is the same for all attempts at one
    // paper.
    const items = submissionsOf(paper.doctor_id, paper.id).map((one) => ({
      ...shownSubmission(one),
      timed_out: one.timed_out,
      ai_graded: hasWritten(paper),
    }))
    return reply<{ success: boolean; items: PersonalExamAttempt[] }>(c, { success: true, items })
  })
  api.post(`${PAPERS}/detail/:id/submit`, async (c) => {
    const body = await c.req.json<Record<string, unknown>>()
    const paper = practicePaper(c, String(body.owner_user_id))
    // The null comes before the spread, so it stands only when the body has no answers field.
    const submission = handIn(paper.doctor_id, asPaper(paper), { answers: null, ...body }, { readNow: true })
    const details = detailsOf(submission)
    // Here is_correct alone decides; written questions get no exception as they do in
    // practice-submit.
    const right = details.filter(({ is_correct }) => is_correct).map(({ question_id }) => question_id)
    finished(paper.doctor_id, {
      what: 'wrong_questions',
      id: submission.id,
      title: `错题练习 · ${paper.title}`,
    })
    // Building this object also does work: setMastered marks the right questions and its return
    // value becomes mastered_count.
    return reply<{ success: boolean; result?: PersonalExamResult }>(c, {
      success: true,
      result: {
        score: Math.round(shownSubmission(submission).score),
        mastered_count: setMastered(paper.doctor_id, right, true),
        ai_graded: hasWritten(paper),
        answer_details: details,
      },
    })
  })
  api.delete(`${PAPERS}/detail/:id`, (c) => {
    const paper = practicePaper(c, c.req.query('owner_user_id') ?? '')
    // Submissions are looked up through their paper, so they are removed along with it. The
    // paper's attempts thereby leave the trends as well.
    for (const { id } of submissionsOf(paper.doctor_id, paper.id)) submissions.remove(id)
    ownPapers.remove(paper.id)
    return reply<{ success: boolean }>(c, { success: true })
  })
}

/**
 * An id whose question can no longer be found counts as not written. Handlers above may use this
 * constant because they run only after the module has loaded.
 */
const hasWritten = ({ question_ids }: OwnPaper) =>
  question_ids.some((id) => {
    const question = questionById(id)
    return question && isWritten(question)
  })

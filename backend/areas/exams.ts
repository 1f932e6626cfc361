/*
 * Serves the routes under /exams: listing papers, taking and handing them in, looking back at
 * attempts, and buying papers. A paper to be taken is fetched through openPaper, which decides
 * whether the caller may have it, and leaves through shown or whole, which turn it into what a
 * page gets. Handing in runs ownId, openPaper and handIn in that order, so nothing is stored for a
 * caller who is refused. Attempts, own papers, favourites and orders sit in tables shared with the
 * models, and the unlocked flag, attempt count and best score are worked out from them per
 * request.
 */
import type { Context, Hono } from 'hono'
import type { ApiResult, ListPage } from '@/api/call'
import type {
  ExamPaper,
  PaperResult,
  ExamSubmission,
  ExamSubmitResult,
  MemberExam,
  MemberExamRequiredDetail,
  PaperReply,
  SubmissionDetail,
} from '@/api/exam'
import type { ExamEvaluation } from '@/api/examEvaluation'
import type { ExamOrder } from '@/api/examPurchase'
import {
  isMember,
  mine,
  nextId,
  now,
  pageExamples,
  paged,
  paidOrders,
  people,
  refuse,
  reply,
  signedIn,
  whoIsCalling,
} from '../core'
import { weakPoints } from '../model/answers'
import { asPaper, ownPapers, ownPapersOf } from '../model/ownPapers'
import { drawQuestions, memberDailyExams, paperById, papersFor, type Paper } from '../model/papers'
import { asked, questionsOf } from '../model/questions'
import { examFavorites, examPurchases, hasBought } from '../model/studyShelf'
import {
  detailsOf,
  evaluationsOf,
  handIn,
  lastResult,
  readSubmission,
  shownSubmission,
  submissionDetail,
  submissions,
  submissionsOf,
} from '../model/submissions'
import { examSubmissionIds } from '../seed/ids'

pageExamples({ ExamSubmissionDetail: { id: examSubmissionIds[0]! } })

const member = (userId: string) => isMember(people.get(userId))

/** Why somebody may not take a paper, or nothing. */
function refusalOf(
  { id, price_cny, requires_member }: Paper,
  userId: string,
): MemberExamRequiredDetail | null {
  // Membership is looked at first and settles everything: a member is refused neither for a
  // members' paper nor for a priced one.
  if (member(userId)) return null
  const code = 'MEMBER_EXAM_REQUIRED'
  // This comes before the price, so a members' paper stays closed to a non-member even if it also
  // has a price and was bought.
  if (requires_member)
    return { code, is_paid_exam: false, message: '该试卷为会员专属，开通会员后可免费畅做。' }
  // A price that is missing or 0 means a free paper. With a price of 9.9 the caller passes once
  // hasBought finds the purchase, and otherwise gets the offer below.
  if (!price_cny || hasBought(userId, id)) return null
  return { code, is_paid_exam: true, can_purchase: true, price_cny, message: '该试卷需要购买后作答。' }
}

/** A paper that the caller may take, public or their own. */
function openPaper(userId: string, id: string): Paper {
  // Own papers are looked up first and skip refusalOf, so somebody whose membership has ended can
  // still take the papers they own. Another person's paper gets the same 404 as a missing one,
  // which doesn't tell that it exists.
  const own = ownPapers.get(id)
  if (own) return own.doctor_id === userId ? asPaper(own) : refuse(404, '试卷不存在或已下架')
  const paper = paperById(id, userId) ?? refuse(404, '试卷不存在或已下架')
  const refusal = refusalOf(paper, userId)
  // The refusal object itself is the body of the 403, so the page can tell a membership offer from
  // a purchase by is_paid_exam.
  return refusal ? refuse(403, refusal) : paper
}

/**
 * Describes a paper without its questions: they and the owner are taken out of the rest, and just
 * the number of questions goes back in. The lists use this form as it is, and whole adds the
 * questions. A price of 0 or none spreads nothing, so the three purchase fields are then absent.
 * Without attempts best_score is null, because Math.max of nothing would be -Infinity.
 */
function shown(paper: Paper, userId: string): ExamPaper {
  const { questions, owner: _owner, price_cny, ...rest } = paper
  const attempts = submissionsOf(userId, paper.id)
  const scores = attempts.map((one) => shownSubmission(one).score)
  return {
    ...rest,
    exam_type: ownPapers.get(paper.id) ? 'personalized' : 'institution',
    total_questions: questions.length,
    ...(price_cny && { is_paid_exam: true, can_purchase: true, price_cny }),
    is_unlocked: !refusalOf(paper, userId),
    is_favorited: Boolean(examFavorites.get(`${userId}:${paper.id}`)),
    submissions_count: attempts.length,
    best_score: scores.length ? Math.max(...scores) : null,
  }
}

/**
 * The questions pass through asked one by one instead of being copied from the paper, so what a
 * page gets is decided there.
 */
const whole = (paper: Paper, userId: string): ExamPaper => ({
  ...shown(paper, userId),
  questions: paper.questions.map(asked),
})

/** The id that a call names as its own; guests have one as well. */
function ownId(c: Context, given: unknown) {
  // Anything but a string becomes the empty id, which mine then has to accept or refuse like any
  // other.
  const userId = typeof given === 'string' ? given : ''
  mine(c, userId)
  return userId
}

function ownSubmission(c: Context) {
  // The row is fetched before mine is asked, because the owner to compare with is known from the
  // row alone.
  const one = submissions.get(c.req.param('id')) ?? refuse(404, '答题记录不存在或已删除')
  mine(c, one.doctor_id)
  return one
}

/**
 * Two routes share this handler. The doctor_id is split off so that it names the caller and
 * doesn't travel on with the answers; openPaper then checks access again, since the page may have
 * been opened under other conditions.
 */
async function submit(c: Context) {
  const { doctor_id, ...body } = await c.req.json<Record<string, unknown>>()
  const userId = ownId(c, doctor_id)
  // The null stands before the spread, so it holds just when the body has no answers of its own.
  const submission = handIn(userId, openPaper(userId, c.req.param('id') ?? ''), { answers: null, ...body })
  const { score } = shownSubmission(submission)
  return reply<ExamSubmitResult>(c, {
    success: true,
    result: { score, answer_details: detailsOf(submission) },
    submission_id: submission.id,
  })
}

/**
 * How many weak points, at most, a generated paper is built around.
 */
const POINTS_OF_A_PAPER = 4

/** Papers: public, bought, daily and one's own, with their attempts and evaluations. */
export default function exams(api: Hono) {
  api.get('/exams/available', (c) => {
    const userId = ownId(c, c.req.query('doctor_id'))
    // Paging comes before shown, so attempts and favourites are looked up for the papers of this
    // page alone.
    const { items } = paged(c, papersFor(userId))
    return reply<{ success: boolean; data: ExamPaper[] }>(c, {
      success: true,
      data: items.map((paper) => shown(paper, userId)),
    })
  })
  // Everybody gets the list: a refusal would open the membership offer on the home page.
  api.get('/exams/member-daily', (c) => {
    const userId = ownId(c, c.req.query('doctor_id'))
    // A limit that is missing, 0 or not a number falls back to 30, since NaN and 0 are both falsy.
    const items = memberDailyExams(userId, Number(c.req.query('limit')) || 30)
    return reply<ListPage<MemberExam>>(c, { items, total: items.length })
  })
  api.get('/exams', (c) => {
    const userId = ownId(c, c.req.query('doctor_id'))
    const { items, total } = paged(c, ownPapersOf(userId, 'ai'), 10)
    // Later spreads win: the fields of lastResult replace those of the same name from shown, and
    // created_at is that of the stored paper in the end.
    const papers = items.map((one) => ({
      ...shown(asPaper(one), userId),
      ...lastResult(userId, one.id),
      created_at: one.created_at,
    }))
    return reply<ApiResult<{ exams?: PaperResult[]; total: number }>>(c, {
      success: true,
      data: { exams: papers, total },
    })
  })
  api.get('/exams/exam/:id', (c) => {
    // A guest has the empty id here, so public papers without a price or membership rule open for
    // them too.
    const userId = whoIsCalling(c).user?.id ?? ''
    return reply<PaperReply>(c, { success: true, exam: whole(openPaper(userId, c.req.param('id')), userId) })
  })
  // Builds a paper from the weak points of a member. Up to four labels are taken, questions with
  // at least one matching tag are kept, and ten are asked for from them. The stored row holds
  // question ids, not the questions, and asPaper makes a full paper of it for the reply.
  api.post('/exams/generate', async (c) => {
    const person = signedIn(c)
    if (!isMember(person)) return refuse.vip('个性化试卷', 'personalized_exam')
    const weak = weakPoints(person.id)
      .slice(0, POINTS_OF_A_PAPER)
      .map(({ label }) => label)
    const fitting = questionsOf('all').filter(({ tags }) => tags.some((tag) => weak.includes(tag)))
    // The id is made before the paper because the draw takes it as well.
    const id = nextId('own')
    // Somebody without weak points, or whose weak points match no question, draws from all
    // questions instead of getting an empty paper.
    const chosen = fitting.length ? fitting : questionsOf('all')
    const paper = ownPapers.add({
      id,
      doctor_id: person.id,
      kind: 'ai',
      title: `个性化试卷：${weak.slice(0, 2).join('、') || '综合练习'}`,
      question_ids: drawQuestions(id, chosen, 10).map((question) => question.id),
      created_at: now(),
    })
    return reply<PaperReply>(c, { success: true, exam: whole(asPaper(paper), person.id) })
  })
  api.delete('/exams/:id', (c) => {
    const { id } = signedIn(c)
    const paper = ownPapers.get(c.req.param('id'))
    // A missing paper gives undefined here, which never equals the id of a signed-in person, so
    // one comparison covers both "not there" and "not yours".
    if (paper?.doctor_id !== id) return refuse(404, '试卷不存在或已删除')
    // The attempts go along with the paper; left behind, they would point to a paper that can no
    // longer be found.
    for (const one of submissionsOf(id, paper.id)) submissions.remove(one.id)
    ownPapers.remove(paper.id)
    return c.json({ success: true })
  })

  api.post('/exams/available/:id/submit', submit)
  api.post('/exams/:id/submit', submit)
  api.post('/exams/:id/favorite', async (c) => {
    const user = signedIn(c)
    const exam_id = c.req.param('id')
    const { favorited } = await c.req.json<{ favorited?: unknown }>()
    // The key joins person and paper, so there is one row for a pair and marking twice doesn't add
    // a second. The shown function reads the same key, so both must change together.
    const id = `${user.id}:${exam_id}`
    // Marking needs a paper that can be found. Any other call, also a mark on an unknown paper,
    // takes an existing row away or does nothing, and the reply is a success either way.
    if (favorited && paperById(exam_id, user.id)) examFavorites.put({ id, doctor_id: user.id, exam_id })
    else if (examFavorites.get(id)) examFavorites.remove(id)
    return reply<{ success: boolean }>(c, { success: true })
  })

  api.get('/exams/:id/submissions', (c) => {
    // The id in the query is optional: without it the caller must be signed in and gets their own
    // attempts.
    const userId = c.req.query('doctor_id') ?? signedIn(c).id
    mine(c, userId)
    // pages number them as they come
    const data = submissionsOf(userId, c.req.param('id')).toReversed().map(shownSubmission)
    return reply<{ success: boolean; data: ExamSubmission[]; count?: number }>(c, {
      success: true,
      data,
      count: data.length,
    })
  })
  api.get('/exams/stats/submissions/:userId', (c) => {
    const userId = ownId(c, c.req.param('userId'))
    return reply<{ success: boolean; count: number }>(c, {
      success: true,
      count: submissionsOf(userId).length,
    })
  })
  api.get('/exams/submissions/:id', (c) =>
    reply<ApiResult<SubmissionDetail>>(c, { success: true, data: submissionDetail(ownSubmission(c)) }),
  )
  api.delete('/exams/submission/:id', (c) => {
    submissions.remove(ownSubmission(c).id)
    return c.json({ success: true })
  })
  api.get('/exams/evaluations/submissions/:id', (c) =>
    reply<ApiResult<ExamEvaluation>>(c, { success: true, data: evaluationsOf(ownSubmission(c)) }),
  )
  // The reply carries no evaluation, just the success; the evaluation itself is fetched with the
  // GET on the path above.
  api.post('/exams/evaluations/submissions/:id/ai-evaluate', (c) => {
    readSubmission(ownSubmission(c).id)
    return reply<{ success: boolean; message?: string }>(c, { success: true })
  })

  api.post('/exams/purchases', async (c) => {
    const user = signedIn(c)
    const { exam_id } = await c.req.json<{ exam_id?: unknown }>()
    const paper = paperById(String(exam_id), user.id)
    // One answer covers an unknown paper and a free one, as neither can be ordered.
    if (!paper?.price_cny) return refuse(404, '该试卷不单独出售')
    if (hasBought(user.id, paper.id)) return refuse(400, '您已购买该试卷，可以直接作答')
    // An order still waiting for payment is handed out again, so pressing "buy" twice leaves one
    // order and not two. It keeps the amount it was opened with.
    const open = examPurchases
      .all()
      .find((one) => one.user_id === user.id && one.exam_id === paper.id && one.status === 'pending_payment')
    const order =
      open ??
      examPurchases.add({
        id: nextId('ep'),
        user_id: user.id,
        status: 'pending_payment',
        amount_cny: paper.price_cny,
        exam_id: paper.id,
        exam_title: paper.title,
        created_at: now(),
      })
    return reply<ApiResult<ExamOrder>>(c, { success: true, data: order })
  })
  // whoever has paid is let in by the order itself
  paidOrders(api, '/exams/purchases', { orders: examPurchases, settled: () => undefined })
}

// @vitest-environment node
import { expect, it } from 'vitest'
import type { ExamPaper, ExamSubmitResult, GradedAnswer, WrongQuestion } from '@/api/exam'
import { notificationsOf } from '../core'
import { creditsOf } from '../model/credits'
import { questionById } from '../model/questions'
import { sampleAnswer } from '../model/questions/sample'
import { examIds, examSubmissionIds, questionIds } from '../seed/ids'
import { backend } from '../testing'

const { call, send, signIn } = backend()
const LIN = '13800000001'
const STUDENT = '13800000002'
/**
 * The ids of the accounts behind the two phone numbers above. Requests that carry a `doctor_id`
 * need the id, signing in needs the number.
 */
const [me, student] = ['u1001', 'u1002']

interface List<Row> {
  items: Row[]
  total: number
}
/**
 * Grading leaves traces: each call raises today's count, and a wrong answer enters the list of
 * wrong questions.
 */
const grade = (question_id: string, answer: unknown) =>
  call<GradedAnswer>('/exams/question-bank/grade', { doctor_id: me, question_id, answer })
const today = () => call<{ count: number }>('/exams/question-bank/stats/today')
const wrong = (query = '') => call<List<WrongQuestion>>(`/exams/wrong-questions/${me}${query}`)
const paper = async (id: string) => (await call<{ exam: ExamPaper }>(`/exams/exam/${id}`)).exam

it('keeps what the notices promise', async () => {
  await signIn(LIN)
  const listed = await call<{ data: ExamPaper[] }>(`/exams/available?doctor_id=${me}&page_size=500`)
  const ids = listed.data.map(({ id }) => id)
  // A set drops duplicates, so equal sizes mean that no paper is listed twice.
  expect(new Set(ids).size).toBe(ids.length)
  expect(ids.length).toBeGreaterThan(50)
  expect(ids).toEqual(expect.arrayContaining(examIds))
  // Each listed paper is opened as well, because a list entry alone does not show that its
  // questions exist. The id is passed as the message that names the paper on failure.
  for (const id of ids) expect((await paper(String(id))).questions?.length, String(id)).toBeGreaterThan(2)
  for (const id of examSubmissionIds) expect((await send(`/exams/submissions/${id}`)).status).toBe(200)
  for (const id of questionIds)
    expect((await call<List<unknown>>(`/community/questions/${id}/comments`)).total).toBeGreaterThan(0)
  const { items } = await call<List<{ id: string }>>(`/exams/member-daily?doctor_id=${me}`)
  for (const { id } of items) expect((await send(`/exams/exam/${id}`)).status).toBe(200)
})

it('grades letters and whole texts, and counts every answer', async () => {
  await signIn(LIN)
  const { count } = await today()
  // The answer is given as the text of an option. The next check shows that the same option is
  // also known by its letter, A.
  expect(await grade('q133', ['B超'])).toMatchObject({ is_correct: true })
  expect(await grade('q133', ['CT'])).toMatchObject({ is_correct: false, correct_answer: ['A'] })
  // A question with several parts takes one answer per part. The letters of `sq3` are deliberately
  // not in alphabetical order.
  expect(await grade('q108', { sq1: ['B'], sq2: ['B'], sq3: ['C', 'A', 'B'] })).toMatchObject({
    is_correct: true,
  })
  // Three answers were graded since `count` was read. The wrong one counts too, and the one with
  // three parts counts once.
  expect((await today()).count).toBe(count + 3)
  const { items } = await wrong('?keyword=Murphy')
  // The earlier right answer to the same question leaves no mark here; just the wrong one is
  // counted and remembered.
  expect(items).toMatchObject([{ question_id: 'q133', wrong_count: 1, last_user_answer: ['CT'] }])
})

it('never tells the answers of a paper before it is handed in', async () => {
  await signIn(LIN)
  const { questions = [] } = await paper('mix-3')
  // Makes sure that the paper contains a question with parts, so that the search below also covers
  // what is nested inside it.
  expect(questions.some(({ type }) => type === 'shared_stem')).toBe(true)
  expect(JSON.stringify(questions)).not.toMatch(
    /correct_answer|reference_answer|explanation|score_points|words/,
  )
})

it('grades a paper; written answers wait until the AI has read them', async () => {
  await signIn(LIN)
  const id = examIds[3]!
  const { questions = [] } = await paper(id)
  // Parts are answered one by one under ids counted from 1: a question `q108` with three parts
  // would give `q108:sq1` to `q108:sq3`. A question without parts is answered under its own id.
  const answers = questions.flatMap((question) => {
    const parts = question.sub_questions?.map((_, place) => `${question.id}:sq${place + 1}`) ?? [
      String(question.id),
    ]
    return parts.map((question_id) => ({
      question_id,
      answer: sampleAnswer(questionById(question_id)!, true),
    }))
  })
  const { result, submission_id } = await call<ExamSubmitResult>(`/exams/available/${id}/submit`, {
    doctor_id: me,
    answers,
  })
  // The score is already 100 although written answers are still waiting, so those cannot have
  // pulled it down.
  expect(result).toMatchObject({ score: 100 })
  expect(result?.answer_details).toHaveLength(answers.length)
  // `is_correct` is null as long as an answer has not been judged, which differs from false for a
  // wrong one.
  const waiting = (details: ExamSubmitResult['result']) =>
    details?.answer_details.filter(({ is_correct }) => is_correct === null).length
  expect(waiting(result)).toBeGreaterThan(0)
  await call(`/exams/evaluations/submissions/${submission_id}/ai-evaluate`, {})
  // The submission is fetched anew, since the result of handing in dates from before the
  // evaluation.
  const { data } = await call<{ data: ExamSubmitResult['result'] & { ai_score: number } }>(
    `/exams/submissions/${submission_id}`,
  )
  expect([waiting(data), data.ai_score]).toEqual([0, 100])
})

it('gives credits for a graded paper once', async () => {
  await signIn(LIN)
  const earned = () => creditsOf(me).filter(({ what }) => what === 'paper')
  // The account may already have credits for papers, so the check at the end looks just at the
  // entries added after this point.
  const before = earned().length
  const { questions = [] } = await paper('timed-sprint')
  const answers = questions.map(({ id }) => ({
    question_id: id,
    answer: sampleAnswer(questionById(String(id))!, true),
  }))
  const { submission_id } = await call<ExamSubmitResult>('/exams/available/timed-sprint/submit', {
    doctor_id: me,
    answers,
  })
  await call(`/exams/evaluations/submissions/${submission_id}/ai-evaluate`, {})
  // An array match also compares the length: exactly two entries may be added for this submission,
  // 15 and 20, together 35.
  expect(earned().slice(before)).toMatchObject([
    { about: submission_id, amount: 15 },
    { about: submission_id, amount: 20 },
  ])
})

it('lets in members and whoever has bought the paper', async () => {
  await signIn(STUDENT)
  expect(await call('/exams/exam/member-1')).toMatchObject({
    detail: { code: 'MEMBER_EXAM_REQUIRED', is_paid_exam: false },
  })
  expect(await call('/exams/exam/paid-5')).toMatchObject({ detail: { can_purchase: true, price_cny: 6 } })
  const { data } = await call<{ data: { id: string } }>('/exams/purchases', { exam_id: 'paid-5' })
  // Ordering the paper does not open it yet; access comes with the payment below.
  expect((await send('/exams/exam/paid-5')).status).toBe(403)
  // Sets the balance to 10 so that the wallet can cover the price of 6.
  await call('/__control/world', { wallets: [{ id: student, balance: 10 }] })
  await call(`/exams/purchases/${data.id}/pay/wallet`, {})
  expect((await send('/exams/exam/paid-5')).status).toBe(200)
})

it('opens ten questions of a category to everybody and all to members', async () => {
  // The page size of 50 is larger than the 30 questions of the category, so a shorter list comes
  // from the free limit and not from paging.
  const page = () => call('/exams/question-bank/questions?category_id=A&page_size=50')
  await signIn(STUDENT)
  // The total still names all 30 questions, of which 10 are open and 20 locked.
  expect(await page()).toMatchObject({ total: 30, free_limit: 10, locked_count: 20 })
  expect((await page()).items).toHaveLength(10)
  expect((await send('/exams/question-bank/questions?category_id=tag:胸痛')).status).toBe(403)
  await signIn(LIN)
  expect(await page()).toMatchObject({ total: 30, free_limit: -1, locked_count: 0 })
})

it('tells the author of a comment that somebody answered it', async () => {
  await signIn(STUDENT)
  const path = `/community/questions/${questionIds[0]}/comments`
  const { items } = await call<List<{ id: string; author_id: string }>>(path)
  // The reply must go to a comment written by the other account, because that is the one whose
  // notifications are examined. The seed has to contain such a comment.
  const root = items.find(({ author_id }) => author_id === me)!
  await call(path, { content: '明白了', reply_to_comment_id: root.id })
  // Other notifications of that account do not disturb the check; one entry with these fields is
  // enough.
  expect(notificationsOf(me)).toContainEqual(
    expect.objectContaining({
      notification_type: 'community_comment_reply',
      extras: expect.objectContaining({ question_id: questionIds[0], comment_id: root.id }) as unknown,
    }),
  )
})

import type { Hono } from 'hono'
import type { ApiResult, ListPage } from '@/api/call'
import type { CompetenceProfile } from '@/api/competence'
import type { TodayOverview } from '@/api/consultation'
import type { MemberExam } from '@/api/exam/papers'
import type { QuestionBankTodayStats } from '@/api/exam/questionBank'
import { DAY, isMember, midnight, mine, refuse, reply, signedIn, table } from '../core'
import { documentType } from '../model/docTypes'
import { recordsOf } from '../model/writtenRecords'
import { seedAnswers, type Answer } from '../seed/practice'
import { practisedSince, since } from './consultationRecords'

const answers = table<Answer>('questionAnswers', seedAnswers)
const answersOf = (userId: string) => answers.all().filter((one) => one.doctor_id === userId)

function writtenSince(userId: string, time: number) {
  const rows = recordsOf(userId).filter(({ created_at }) => Date.parse(created_at) >= time)
  const names = rows.map(({ doc_type }) => documentType(doc_type)?.name ?? '病历')
  return { count: rows.length, doc_types: [...new Set(names)] }
}

const share = (part: number, whole: number) => (whole ? Math.round((part / whole) * 100) : 0)

function practisedToday(userId: string) {
  const today = answersOf(userId).filter((one) => Date.parse(one.answered_at) >= midnight())
  const right = today.filter((one) => one.correct).length
  const seconds = today.reduce((sum, one) => sum + one.seconds, 0)
  return {
    count: today.length,
    accuracy: share(right, today.length),
    duration_min: Math.round(seconds / 60),
    // a few answers say little, so they only move it away from a pass
    est_score: today.length ? share(right + 6, today.length + 10) : 0,
  }
}

/** Knowledge points answered wrong too often, the weakest first. */
function weakPoints(userId: string) {
  const points = new Map<string, { correct: number; attempts: number }>()
  for (const { knowledge_point, correct } of answersOf(userId)) {
    const point = points.get(knowledge_point) ?? { correct: 0, attempts: 0 }
    points.set(knowledge_point, { correct: point.correct + Number(correct), attempts: point.attempts + 1 })
  }
  return [...points]
    .map(([label, point]) => ({ key: label, label, mastery: share(point.correct, point.attempts), ...point }))
    .filter(({ mastery }) => mastery < 80)
    .sort((one, other) => one.mastery - other.mastery)
}

/** A paper for each day, named by its UTC date, for whoever has practised enough to have weak points. */
function dailyExams(userId: string, limit: number) {
  const weak = weakPoints(userId).map(({ label }) => label)
  if (!weak.length) return []
  return Array.from({ length: Math.min(limit, 14) }, (_, before) => {
    const exam_date = new Date(Date.now() - before * DAY).toISOString().slice(0, 10)
    return {
      id: `md-${userId}-${exam_date}`,
      title: '今日专属试卷',
      exam_date,
      knowledge_points: weak.slice(0, 3),
    }
  })
}

/** What the home page tells of a day. */
export default function home(api: Hono) {
  api.get('/consultation/today-overview/:userId', (c) => {
    const userId = c.req.param('userId')
    mine(c, userId)
    const time = since(c)
    return reply<TodayOverview>(c, {
      consultations: practisedSince(userId, time),
      medical_records: writtenSince(userId, time),
    })
  })
  api.get('/exams/question-bank/stats/today', (c) =>
    reply<QuestionBankTodayStats>(c, { success: true, ...practisedToday(signedIn(c).id) }),
  )
  // Everybody gets the list: a refusal would open the membership offer on the home page.
  api.get('/exams/member-daily', (c) => {
    const userId = c.req.query('doctor_id') ?? ''
    mine(c, userId)
    const items = dailyExams(userId, Number(c.req.query('limit')) || 30)
    return reply<ListPage<MemberExam>>(c, { items, total: items.length })
  })
  api.get('/competence/profile/v2', (c) => {
    const person = signedIn(c)
    if (!isMember(person)) return refuse.vip('能力画像', 'competence')
    return reply<ApiResult<CompetenceProfile>>(c, {
      success: true,
      data: { weak_knowledge_points: weakPoints(person.id) },
    })
  })
}

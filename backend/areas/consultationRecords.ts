/*
 * Lets doctors read and delete their stored consultations and see figures about them. A request
 * passes through ownRecords, for a path that names a person, or own, for one that names a single
 * talk; both check the owner before handing out rows. The rows are then shaped for display, paged
 * or counted. Nothing is cached, so the figures are computed from the table on each call. since
 * and practisedSince are exported and use the same rule for what counts as started in time.
 */
import type { Context, Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type {
  ConsultationHistory,
  ConsultationRecord,
  ConsultationStatistics,
  ConsultationStats,
} from '@/api/consultation'
import type { ConsultationAiEvaluation, ConsultationEvaluation } from '@/api/consultationEval'
import { DAY, midnight, mine, pageExamples, paged, refuse, reply, signedIn } from '../core'
import { consultationIds } from '../seed/ids'
import { scenarioOf } from '../simulator/scenarios'
import {
  activeSeconds,
  consultationById,
  consultations,
  consultationsOf,
  quotaOf,
  shownRecord,
  type Consultation,
} from '../model/consultations'

pageExamples({ ConsultationDetail: { id: consultationIds[0]! } })

/** Lists tell how long a talk was, not what was said. */
function shownInList(one: Consultation) {
  const { chat_history, ...record } = shownRecord(one)
  return { ...record, message_count: chat_history.length }
}

/**
 * Passes on the empty value while a talk has no evaluation, so callers can drop it with ?? or send
 * it as it is.
 */
const evaluationOf = (one: Consultation) =>
  one.evaluation && {
    consultation_id: one.id,
    symptom: one.symptom,
    department: one.department,
    start_time: one.start_time,
    evaluation_data: one.evaluation,
  }

/** Whose records the path names; only the owner reads them. */
function ownRecords(c: Context) {
  const id = c.req.param('userId') ?? ''
  mine(c, id)
  return consultationsOf(id)
}

function own(c: Context) {
  // The row comes first, because its doctor_id is what the caller is checked against.
  const one = consultationById(c.req.param('id')) ?? refuse(404, '对话不存在或已删除')
  mine(c, one.doctor_id)
  return one
}

/**
 * Rounds to one decimal: 100 seconds are 1.67 minutes, times ten rounds to 17, which gives 1.7.
 */
const minutes = (seconds: number) => Math.round((seconds / 60) * 10) / 10
/** The time that a call asks about, today's beginning unless it names one. */
export const since = (c: Context) => Date.parse(c.req.query('since') ?? '') || midnight()
/**
 * A talk that started exactly at the given time counts.
 */
const startedSince = (rows: Consultation[], time: number) =>
  rows.filter((one) => Date.parse(one.start_time) >= time)

/** Stored consultations: lists, details, evaluations and figures. */
export default function consultationRecords(api: Hono) {
  api.get('/consultation/history/:userId', (c) => {
    const { items, total, has_more } = paged(c, ownRecords(c), 10)
    return reply<ConsultationHistory>(c, {
      success: true,
      data: items.map(shownInList),
      total,
      hasMore: has_more,
    })
  })
  api.get('/consultation/detail/:id', (c) =>
    reply<ApiResult<ConsultationRecord>>(c, { success: true, data: shownRecord(own(c)) }),
  )
  api.delete('/consultation/:id', (c) => {
    consultations.remove(own(c).id)
    return c.json({ success: true, message: '已删除' })
  })

  api.get('/consultation/stats/:id', (c) => {
    const one = own(c)
    const { status, duration, chat_history } = one
    const now = new Date().toISOString()
    // A running talk has no final duration yet, so its active time is worked out up to this
    // moment.
    return reply<ConsultationStats>(c, {
      success: true,
      duration: status === 'in_progress' ? activeSeconds(one, now) : duration,
      chatCount: chat_history.filter(({ sender }) => sender !== 'system').length,
    })
  })

  api.get('/consultation/evaluations/:id', (c) => {
    const one = own(c)
    const evaluation = evaluationOf(one)
    // A score or a comment alone is enough. A score of 0 counts too, because the test is against
    // null.
    const scored = one.manual_score !== null || one.manual_comment !== ''
    return reply<ConsultationEvaluation>(c, {
      success: true,
      ai_evaluation: evaluation,
      evaluation,
      manual_evaluation: scored ? { score: one.manual_score, comment: one.manual_comment } : null,
    })
  })
  api.get('/consultation/evaluations/doctor/:userId', (c) => {
    // Talks without an evaluation are dropped before paging, so the pages and their total count
    // evaluated talks only.
    const evaluations = ownRecords(c).flatMap((one) => evaluationOf(one) ?? [])
    const { items, ...page } = paged(c, evaluations, 10)
    return reply<ApiResult<{ evaluations?: ConsultationAiEvaluation[] }>>(c, {
      success: true,
      data: { evaluations: items, ...page },
    })
  })

  api.get('/consultation/quota/status', (c) => {
    // A limit of null means that there is none, and remaining is null as well. More used than
    // allowed shows as nothing left: 12 of 10 gives 0, not -2.
    const { used, limit } = quotaOf(signedIn(c))
    return c.json({
      success: true,
      data: { used, limit, remaining: limit === null ? null : Math.max(0, limit - used) },
    })
  })
  api.get('/consultation/count/:userId', (c) => c.json({ success: true, count: ownRecords(c).length }))
  api.get('/consultation/weekly-count/:userId', (c) => {
    // Seven full days back from this moment, not the calendar week.
    const week = Date.now() - 7 * DAY
    return c.json({ success: true, count: startedSince(ownRecords(c), week).length })
  })
  api.get('/consultation/today-count/:userId', (c) =>
    c.json({ success: true, count: startedSince(ownRecords(c), since(c)).length }),
  )

  api.get('/consultation/statistics/:userId', (c) => {
    const rows = ownRecords(c)
    // Leaves out missing durations and 0, so they do not pull the average or the minimum down.
    const lengths = rows.flatMap(({ duration }) => (duration ? [duration] : []))
    // Counts by department, then by name; the inner map is made when a department first turns up.
    const departments = new Map<string, Map<string, number>>()
    for (const one of rows) {
      const symptoms = departments.get(one.department) ?? new Map<string, number>()
      departments.set(one.department, symptoms)
      // A hidden illness stays hidden until its talk has ended.
      const name = one.disease_mode === 'blind' && one.status !== 'ended' ? '盲盒病例' : one.symptom
      symptoms.set(name, (symptoms.get(name) ?? 0) + 1)
    }
    const by_department = [...departments].map(([name, symptoms]) => {
      const count = [...symptoms.values()].reduce((sum, one) => sum + one, 0)
      return [name, { count, symptoms: Object.fromEntries(symptoms) }] as const
    })
    // Averaged in seconds and rounded only for the reply: 90 and 200 seconds give 145, shown as
    // 2.4 minutes. The 1 keeps an empty list from dividing by zero; the reply then holds nulls,
    // since Math.max and Math.min of nothing are infinite.
    const average = lengths.reduce((sum, one) => sum + one, 0) / (lengths.length || 1)
    return reply<ApiResult<ConsultationStatistics>>(c, {
      success: true,
      data: {
        total: rows.length,
        duration_stats: lengths.length
          ? {
              average: minutes(average),
              max: minutes(Math.max(...lengths)),
              min: minutes(Math.min(...lengths)),
            }
          : { average: null, max: null, min: null },
        by_department: Object.fromEntries(by_department),
      },
    })
  })
}

/** What somebody practised since a time, for the day's overview. */
export function practisedSince(userId: string, time: number) {
  const rows = startedSince(consultationsOf(userId), time)
  // Talks are counted singly but scenario names once: three talks in two scenarios give a count of
  // 3 and two names.
  return {
    count: rows.length,
    scenarios: [...new Set(rows.map((one) => scenarioOf(one.scenario_type).name))],
  }
}

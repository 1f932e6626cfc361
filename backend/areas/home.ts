import type { Hono } from 'hono'
import type { ApiResult } from '@/api/call'
import type { CompetenceProfile } from '@/api/competence'
import type { TodayOverview } from '@/api/consultation'
import { isMember, mine, refuse, reply, signedIn } from '../core'
import { weakPoints } from '../model/answers'
import { documentType } from '../model/docTypes'
import { recordsOf } from '../model/writtenRecords'
import { practisedSince, since } from './consultationRecords'

function writtenSince(userId: string, time: number) {
  const rows = recordsOf(userId).filter(({ created_at }) => Date.parse(created_at) >= time)
  const names = rows.map(({ doc_type }) => documentType(doc_type)?.name ?? '病历')
  return { count: rows.length, doc_types: [...new Set(names)] }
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
  api.get('/competence/profile/v2', (c) => {
    const person = signedIn(c)
    if (!isMember(person)) return refuse.vip('能力画像', 'competence')
    return reply<ApiResult<CompetenceProfile>>(c, {
      success: true,
      data: { weak_knowledge_points: weakPoints(person.id) },
    })
  })
}

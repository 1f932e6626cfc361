/*
 * Sums up what somebody has practised and written since a moment given by the request. The moment
 * is read once and used for both halves, so they cover the same span.
 */
import type { Hono } from 'hono'
import type { TodayOverview } from '@/api/consultation'
import { mine, reply } from '../core'
import { documentType } from '../model/docTypes'
import { recordsOf } from '../model/writtenRecords'
import { practisedSince, since } from './consultationRecords'

function writtenSince(userId: string, time: number) {
  // The dates are compared as numbers, and the moment itself still counts as inside.
  const rows = recordsOf(userId).filter(({ created_at }) => Date.parse(created_at) >= time)
  const names = rows.map(({ doc_type }) => documentType(doc_type)?.name ?? '病历')
  // The count is of records, the names are of kinds: three records of which two share a type give
  // 3 and two names. Types without a known name all appear as one 病历.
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
}

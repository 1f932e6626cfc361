/*
 * Stores what signed-in people report about news, posts and comments. The body passes through
 * text, which makes unknown values into short strings, and a report is added only when kind,
 * target and reason are all there. The reporter is the signed-in person, never a field of the
 * body.
 */
import type { Hono } from 'hono'
import type { Done } from '@/api/community'
import { nextId, now, refuse, reply, signedIn, table } from '../core'

const reports = table<{
  id: string
  user_id: string
  target_type: string
  target_id: string
  reason: string
  detail: string
  created_at: string
}>('communityReports', () => [])

const KINDS = ['news', 'post', 'comment']
/**
 * Numbers are let through because ids may come as such: 42 becomes '42'. Trimming comes before the
 * cut, so leading spaces do not use up the length.
 */
const text = (value: unknown, longest = 100) =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim().slice(0, longest) : ''

/** What people report about others' words. */
export default function area(api: Hono) {
  api.post('/community/reports', async (c) => {
    const { id } = signedIn(c)
    const body = await c.req.json<Record<string, unknown>>()
    const [target_type, target_id, reason] = [text(body.target_type), text(body.target_id), text(body.reason)]
    if (!KINDS.includes(target_type) || !target_id) return refuse(400, '没有要举报的内容')
    if (!reason) return refuse(400, '请选择举报理由')
    reports.add({
      id: nextId('report'),
      user_id: id,
      target_type,
      target_id,
      reason,
      detail: text(body.detail, 1000),
      created_at: now(),
    })
    return reply<Done>(c, { success: true })
  })
}

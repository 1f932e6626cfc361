/*
 * Reviews an ended consultation for the member it belongs to. The table stores no text, just that
 * a review was made; its rows serve both the daily quota and the choice of which version
 * `deepReviewOf` computes. Asking again without `regenerate` therefore costs nothing.
 */
import type { Hono } from 'hono'
import type { DeepReviewReply } from '@/api/consultation'
import { isMember, midnight, nextId, now, pause, refuse, reply, signedIn, table } from '../core'
import { consultationById } from '../model/consultations'
import { deepReviewOf } from '../model/deepReview'
import { privilege } from '../model/privileges'
import { isHidden } from '../model/recordMaterial'

const PRIVILEGE = 'deep_review'
const A_DAY = 20

/** One row for each review that was made. Its text follows from the talk and is computed anew. */
const reviews = table<{ id: string; user_id: string; consultation_id: string; at: string }>(
  'deepReviews',
  () => [],
)
const accessOf = privilege(PRIVILEGE, {
  free: 0,
  member: A_DAY,
  used: (userId) =>
    reviews.all().filter((one) => one.user_id === userId && Date.parse(one.at) >= midnight()).length,
})

export default function area(api: Hono) {
  api.post('/consultation/member/deep-review', async (c) => {
    const person = signedIn(c)
    if (!isMember(person)) return refuse.vip('深度复盘', PRIVILEGE)
    const { consultation_id, regenerate } = await c.req.json<Record<string, unknown>>()
    const one = consultationById(consultation_id)
    if (one?.doctor_id !== person.id) return refuse(404, '对话不存在或已删除')
    if (one.status === 'in_progress') return refuse(400, '对话结束后才能复盘')
    if (isHidden(one)) return refuse(400, '这次对话没有给出诊断，病种还没有揭晓，不能复盘')

    // A function and not a value, because the count is needed again after a row may have been
    // added. The first review passes 0 to `deepReviewOf`, the first regeneration 1.
    const made = () => reviews.all().filter((review) => review.consultation_id === one.id).length
    if (!made() || regenerate === true) {
      // The quota is checked before the row is added, so a refused request uses up nothing.
      if (!accessOf(person).allowed) refuse.quota(`每天最多复盘 ${A_DAY} 次，请明天再来`, PRIVILEGE)
      reviews.add({ id: nextId('review'), user_id: person.id, consultation_id: one.id, at: now() })
      await pause(900)
    }
    return reply<DeepReviewReply>(c, { success: true, review: deepReviewOf(one, made() - 1) })
  })
}

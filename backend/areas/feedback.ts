/*
 * Takes in feedback and lists it back to its sender. Each entry is built field by field from the
 * body, so id, sender, time and status are set here and can't be sent along. The table is in the
 * order of arrival, and the list route turns it round to show the newest first.
 */
import type { Context, Hono } from 'hono'
import type { FeedbackList, FeedbackReply } from '@/api/feedback'
import { mine, nextId, now, paged, refuse, reply, table } from '../core'
import { firstFeedback, type Feedback } from '../seed/feedback'

/** The oldest first. */
const feedback = table<Feedback>('feedback', firstFeedback)

const LONGEST = 2000
/**
 * Turns whatever was sent into a string of at most 2000 characters; a missing or wrongly typed
 * value becomes the empty string.
 */
const text = (value: unknown) => (typeof value === 'string' ? value.slice(0, LONGEST) : '')

async function submit(c: Context) {
  const userId = c.req.query('user_id') ?? ''
  mine(c, userId)
  const body = await c.req.json<Partial<Feedback>>()
  // The cut comes before the trim, so spaces at the start count towards the limit. Content of
  // nothing but spaces ends up empty and is refused below.
  const content = text(body.content).trim()
  const aboutQuestion = body.target_type === 'question'
  // what is wrong with a question is said by the type already
  if (!content && !aboutQuestion) return refuse(400, '反馈内容不能为空')
  feedback.add({
    id: nextId('fb'),
    user_id: userId,
    created_at: now(),
    status: 'pending',
    content,
    contact: text(body.contact),
    images: Array.isArray(body.images) ? body.images.filter((image) => typeof image === 'string') : [],
    reply: null,
    ...(aboutQuestion && {
      target_type: 'question',
      type: text(body.type),
      question_snapshot: body.question_snapshot ?? null,
    }),
  })
  return reply<FeedbackReply>(c, { success: true })
}

export default function area(api: Hono) {
  api.post('/feedback/submit', submit)
  api.get('/feedback/list/:userId', (c) => {
    const userId = c.req.param('userId')
    mine(c, userId)
    // Filtering and reversing come before paging; otherwise a page would be cut from everybody's
    // entries, and the newest would not be on the first one.
    const { items, total } = paged(
      c,
      feedback
        .all()
        .filter((one) => one.user_id === userId)
        .toReversed(),
      10,
    )
    return reply<FeedbackList>(c, { success: true, data: items, total })
  })
}

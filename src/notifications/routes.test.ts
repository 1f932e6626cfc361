/*
 * Pins down how a notification's kind and extras become a path, which pushes count as naming a
 * page, and which label a card's button gets. The route table goes through one small helper that
 * builds the notification, so the cases hold just kind, extras and expected path. The other tests
 * call the exported functions directly. Nothing is mocked, so isAppPath takes part with its real
 * behaviour.
 */
import { describe, expect, it } from 'vitest'
import {
  DEFAULT_ROUTES,
  getNotificationActionLabel,
  getNotificationRoute,
  isPushDeepLinkPayload,
  type NotificationExtras,
} from './routes'

/**
 * A null path means that the notification opens nothing, which differs from leading to the centre.
 */
type Case = [kind: string, extras: NotificationExtras, path: string | null]

const route = (kind: string, extras: NotificationExtras) =>
  getNotificationRoute({ notification_type: kind, extras })

// Beside the plain kinds, the rows fix the edge cases: an id of 0 counts as missing, a kind is
// trimmed, ids are encoded, and 'constructor' is an unknown kind. They also fix precedence: an
// action_url beats the kind's own page unless it ends in a slash, and a comment reply ignores it.
it.each<Case>([
  ['assessment_scheduled', { assessment_id: 'a1' }, '/assessment/a1/take'],
  ['assessment_reminder', {}, '/my-assessments'],
  ['assessment_graded', { record_id: 7 }, '/assessment/result/7'],
  ['assessment_graded', { record_id: 0 }, '/my-assessments'],
  ['assessment_cancelled', { assessment_id: 'a1' }, null],
  ['consultation_ai_evaluation_completed', { consultation_id: 'c1' }, '/consultation-detail/c1?showEval=ai'],
  ['consultation_expert_evaluation_completed', {}, '/consultation?tab=history'],
  [
    'medical_record_manual_evaluation_completed',
    { record_id: 'm1' },
    '/medical-case-detail/m1?showEval=manual',
  ],
  ['exam_ai_evaluation_completed', { submission_id: 's1' }, '/exam-submission-detail/s1?showEval=ai'],
  ['ai_evaluation_completed', { record_id: 'm1', submission_id: 's1' }, '/medical-case-detail/m1'],
  ['daily_wrong_exam_published', { exam_id: 'e1' }, '/exam?openExam=e1'],
  ['market_order_shipped', { order_id: 'o 1/2?' }, '/market/order/o%201%2F2%3F'],
  ['  credit_earned ', {}, '/credits'],
  ['assessment_updated', {}, '/notifications'],
  ['constructor', {}, '/notifications'],
  ['system_announcement', { url: '' }, '/notifications'],
  ['system_announcement', { url: '/rank' }, '/rank'],
  ['system_announcement', { url: 'https://elsewhere.test/' }, '/notifications'],
  ['system_announcement', { url: '//elsewhere.test' }, '/notifications'],
  ['credit_earned', { action_url: '/market/orders' }, '/market/orders'],
  ['credit_earned', { action_url: '/admin/' }, '/credits'],
  ['credit_earned', { action_url: 'https://elsewhere.test/page' }, '/credits'],
  ['', { url: '/rank' }, '/rank'],
  ['', {}, null],
  [
    'community_comment_reply',
    { parent_type: 'question', question_id: 'q1', comment_id: 'c 1', action_url: '/rank' },
    '/exam?tab=my-comments&questionId=q1&commentId=c%201',
  ],
  [
    'community_comment_reply',
    { parent_type: 'question', question_id: 'q1', root_comment_id: 'r1', comment_id: 'c1' },
    '/exam?tab=my-comments&questionId=q1&commentId=r1',
  ],
  ['community_comment_reply', { parent_type: 'study', study_id: 's1' }, '/community/study/s1'],
  [
    'community_comment_reply',
    { parent_type: 'study', tool_path: '/community/news/n1' },
    '/community/news/n1',
  ],
  ['community_comment_reply', { tool_path: 'javascript:alert(1)' }, '/community'],
])('%s with %o leads to %s', (kind, extras, path) => {
  expect(route(kind, extras)).toBe(path)
})

it('knows 45 kinds, each with a way out when its ids are missing', () => {
  // The default entry is the way out for unknown kinds, not a kind itself, so it is taken out
  // before counting.
  const { default: centre, ...kinds } = DEFAULT_ROUTES
  expect(centre).toBe('/notifications')
  // A new entry in the table makes this fail until the number, and the title above, are raised
  // with it.
  expect(Object.keys(kinds)).toHaveLength(45)
  // With empty extras a template that skipped its id check would give a path containing
  // "undefined", which the pattern rejects. The '/' stands in for null, the result for a cancelled
  // assessment.
  for (const kind of Object.keys(kinds))
    expect(route(kind, {}) ?? '/', kind).toMatch(/^\/(?!.*(undefined|null))/)
})

describe('a tapped push', () => {
  // An unknown kind such as 'weather' counts when it comes as notification_type but not as a bare
  // type. A lone '/' fails because an action_url may not end in a slash, while spaces around a
  // path are trimmed away.
  it.each<[unknown, boolean]>([
    [null, false],
    [{}, false],
    [{ title: '标题', body: '正文' }, false],
    [{ type: 'default' }, false],
    [{ type: 'weather' }, false],
    [{ action_url: '/' }, false],
    [{ extras: { url: '//elsewhere.test' } }, false],
    [{ type: 'credit_earned' }, true],
    [{ extras: { notification_type: 'weather' } }, true],
    [{ extras: { action_url: ' /rank ' } }, true],
    [{ url: '/rank' }, true],
  ])('%o names a page: %s', (payload, expected) => {
    expect(isPushDeepLinkPayload(payload)).toBe(expected)
  })
})

it('has a label for every kind', () => {
  // The second has a route but no label of its own, and the third is a name that plain objects
  // inherit; both get the general label.
  expect(['assessment_started', 'invite_reward', 'toString'].map(getNotificationActionLabel)).toEqual([
    '进入考核',
    '查看详情',
    '查看详情',
  ])
})

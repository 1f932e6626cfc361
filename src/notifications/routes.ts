/*
 * Turns a notification into the path of the page to open, and tells whether a tapped push names a
 * page at all. DEFAULT_ROUTES holds a fixed path, null, or a function that builds the path from
 * the extras. getNotificationRoute picks the kind, lets an action_url override most entries, and
 * otherwise resolves the table's entry. Extras are untyped input, so ids are encoded before they
 * enter a path and ready-made paths must pass isAppPath. The functions keep no state and navigate
 * nowhere; they just return strings, null or booleans.
 */
import { isAppPath } from '@/lib/links'

/** What a notification's kind-specific fields may hold, as far as routes read them. */
export interface NotificationExtras {
  /**
   * Unknown on purpose: values come from outside, so a reader has to test or convert them before
   * use.
   */
  [field: string]: unknown
}

/** A stored notification, or a tapped push in the same shape. */
export interface RoutedNotification {
  /**
   * Read first; type counts when this is missing, blank or not a string.
   */
  notification_type?: string | null
  type?: string | null
  extras?: NotificationExtras | null
}

/**
 * A function here returns a string, so a kind with ids has to supply its own fallback page; null
 * is possible just as a fixed entry.
 */
type Target = string | null | ((extras: NotificationExtras) => string)

export const CENTRE = '/notifications'

/**
 * Makes a missing, non-string or blank value an empty string, so that callers can chain candidates
 * with ||.
 */
const text = (value: unknown) => (typeof value === 'string' ? value.trim() : '')
/**
 * Keeps an id inside its own path segment or query value: 'o 1/2?' becomes 'o%201%2F2%3F', where
 * the raw slash and question mark would change the route. Numbers are accepted too, so 7 gives
 * '7'.
 */
const encoded = (id: unknown) => encodeURIComponent(String(id))

/** A path around an id from the extras, or the page to fall back to when there is none. */
const withId =
  (before: string, id: string, after: string, otherwise: string): Target =>
  (extras) =>
    extras[id] ? `${before}${encoded(extras[id])}${after}` : otherwise

/**
 * With assessment_id 'a1' this gives '/assessment/a1/take'; without one, or with 0 or an empty id,
 * the list of the user's assessments.
 */
const take = withId('/assessment/', 'assessment_id', '/take', '/my-assessments')
/**
 * Runs once per entry while the table is built, fixing which evaluation to show; the function it
 * returns then runs for each notification with that entry.
 */
const consultation = (show: string) =>
  withId('/consultation-detail/', 'consultation_id', `?showEval=${show}`, '/consultation?tab=history')
const medicalRecord = (show: string) =>
  withId('/medical-case-detail/', 'record_id', `?showEval=${show}`, '/medical-case?tab=history')
const submission = (show: string) =>
  withId('/exam-submission-detail/', 'submission_id', `?showEval=${show}`, '/exam')

/**
 * These kinds don't say what was evaluated, so the first id present decides, in this order. With
 * record_id 'm1' and submission_id 's1' the medical record wins: '/medical-case-detail/m1'.
 */
const anyEvaluation: Target = ({ consultation_id, record_id, submission_id }) => {
  if (consultation_id) return `/consultation-detail/${encoded(consultation_id)}`
  if (record_id) return `/medical-case-detail/${encoded(record_id)}`
  if (submission_id) return `/exam-submission-detail/${encoded(submission_id)}`
  return '/consultation?tab=history'
}

const commentedPost: Target = ({ post_id, comment_id }) => {
  if (!post_id) return '/community'
  // The comment is optional: post 'p1' with comment 'c1' gives '/community/posts/p1?commentId=c1',
  // and without a comment the query is left out altogether.
  const comment = comment_id ? `?commentId=${encoded(comment_id)}` : ''
  return `/community/posts/${encoded(post_id)}${comment}`
}

/**
 * The url is used as it stands, without encoding, because it is a whole path; one that fails the
 * check leads to the centre.
 */
const announced: Target = ({ url }) => (isAppPath(url) ? url : CENTRE)

/** The page that answers a comment on one of the user's own. */
export function resolveCommentReplyRoute(extras: NotificationExtras) {
  const { parent_type, question_id, root_comment_id, comment_id, study_id, tool_path } = extras
  // Needs both the type and its id. A question without question_id falls through to tool_path
  // instead of building a broken link.
  if (parent_type === 'question' && question_id) {
    // The root of the thread goes before the reply itself: with root 'r1' and comment 'c1' the
    // link carries commentId=r1.
    const comment = root_comment_id || comment_id
    return `/exam?tab=my-comments&questionId=${encoded(question_id)}${comment ? `&commentId=${encoded(comment)}` : ''}`
  }
  if (parent_type === 'study' && study_id) return `/community/study/${encoded(study_id)}`
  // Reached for other parent types as well as for missing ids, so a valid tool_path can serve
  // parents that have no rule above.
  return isAppPath(tool_path) ? tool_path : '/community'
}

/** The page for each kind; null where there is nothing to open. */
export const DEFAULT_ROUTES = {
  assessment_scheduled: take,
  assessment_reminder: take,
  assessment_started: take,
  assessment_ended: '/my-assessments',
  assessment_graded: withId('/assessment/result/', 'record_id', '', '/my-assessments'),
  assessment_cancelled: null,
  consultation_ai_evaluation_completed: consultation('ai'),
  consultation_manual_evaluation_completed: consultation('manual'),
  consultation_expert_evaluation_completed: consultation('manual'),
  medical_record_ai_evaluation_completed: medicalRecord('ai'),
  medical_record_manual_evaluation_completed: medicalRecord('manual'),
  medical_record_expert_evaluation_completed: medicalRecord('manual'),
  exam_ai_evaluation_completed: submission('ai'),
  exam_manual_evaluation_completed: submission('manual'),
  exam_expert_evaluation_completed: submission('manual'),
  ai_evaluation_completed: anyEvaluation,
  expert_evaluation_completed: anyEvaluation,
  credit_earned: '/credits',
  points_exchange_hint: '/my-wallet?tab=points',
  streak_milestone: '/',
  streak_at_risk: '/',
  rank_promoted: '/rank',
  honor_awarded: '/honors',
  daily_wrong_exam_published: withId('/exam?openExam=', 'exam_id', '', '/exam'),
  member_daily_exam_published: '/exams/member',
  activity_daily_ready: '/activity',
  activity_contest_open: '/activity',
  activity_contest_result: withId('/activity/contest/', 'contest_id', '', '/activity'),
  activity_reward_granted: '/membership',
  invite_reward: '/invite',
  membership_expire_remind: '/membership',
  membership_expired_recall: '/membership',
  community_announcement_published: withId('/community/announcements/', 'content_id', '', '/community'),
  community_news_published: withId('/community/news/', 'content_id', '', '/community'),
  community_post_published: withId('/community/posts/', 'content_id', '', '/community'),
  news_review_approved: '/community',
  news_review_rejected: '/community',
  community_post_moderated: '/community',
  community_post_new_comment: commentedPost,
  community_comment_reply: resolveCommentReplyRoute,
  market_order_shipped: withId('/market/order/', 'order_id', '', '/market/orders'),
  system_announcement: announced,
  manual_notification: announced,
  training_reminder: '/consultation',
  library_review_due: '/library/review',
  default: CENTRE,
} satisfies Record<string, Target>

/**
 * Ties other tables to this one: a key that has no route is a type error there.
 */
export type NotificationKind = Exclude<keyof typeof DEFAULT_ROUTES, 'default'>

/**
 * Looks at own keys alone, so 'constructor' or 'toString' is no kind. 'default' does pass, which
 * callers must rule out where it matters.
 */
const isKind = (kind: string): kind is keyof typeof DEFAULT_ROUTES => Object.hasOwn(DEFAULT_ROUTES, kind)

/** The path of the page that shows what a notification is about, or null when it has none. */
export function getNotificationRoute(notification: RoutedNotification | null | undefined): string | null {
  if (!notification) return null
  // A blank notification_type doesn't hide a usable type, and '  credit_earned ' still matches its
  // entry.
  const kind = text(notification.notification_type) || text(notification.type)
  const extras = notification.extras ?? {}
  // Has to come before the action_url check: the ids lead to the exact comment, and an action_url
  // sent along would otherwise win.
  if (kind === 'community_comment_reply') return resolveCommentReplyRoute(extras)
  const { action_url, url } = extras
  // A usable action_url replaces the kind's own page. One that ends in a slash is passed over, so
  // '/admin/' on credit_earned still leads to '/credits'.
  if (isAppPath(action_url) && !action_url.endsWith('/')) return action_url
  // Without a kind, url is the last thing to go by. With one, url matters just to the entries that
  // read it themselves, such as the announcements.
  if (!kind) return isAppPath(url) ? url : null
  // An unlisted kind such as 'assessment_updated' takes the default entry, so it leads to the
  // centre rather than nowhere.
  const target: Target = DEFAULT_ROUTES[isKind(kind) ? kind : 'default']
  return typeof target === 'function' ? target(extras) : target
}

/** Whether a tapped push names a page at all; one that doesn't opens nothing, not even the centre. */
export function isPushDeepLinkPayload(payload: unknown) {
  // The first test also catches null, for which typeof gives 'object' and the field reads below
  // would throw.
  if (!payload || typeof payload !== 'object') return false
  const given = payload as Record<string, unknown>
  // Extras of another type, such as a string, count as empty, so the checks go on with the
  // top-level fields.
  const extras = (given.extras && typeof given.extras === 'object' ? given.extras : {}) as NotificationExtras
  // Push fields may lie at the top level or inside extras. For paths the extras win, while for
  // type the top level does.
  const action = text(extras.action_url) || text(given.action_url)
  // A bare type must be a known kind to count, and 'default' is excluded although isKind accepts
  // it. A notification_type needs no such check: any non-blank one is enough.
  const type = text(given.type) || text(extras.type)
  return (
    Boolean(text(given.notification_type) || text(extras.notification_type)) ||
    (isAppPath(action) && !action.endsWith('/')) ||
    isAppPath(text(extras.url) || text(given.url)) ||
    (type !== 'default' && isKind(type))
  )
}

/**
 * A Map, so inherited names such as 'toString' aren't found. The satisfies clause rejects a key
 * that is no kind but allows gaps, which the general label fills.
 */
const ACTION_LABELS = new Map(
  Object.entries({
    assessment_scheduled: '去考试',
    assessment_reminder: '去考试',
    assessment_started: '进入考核',
    assessment_ended: '查看考核',
    assessment_graded: '查看成绩',
    consultation_ai_evaluation_completed: '查看AI评价',
    medical_record_ai_evaluation_completed: '查看AI评价',
    exam_ai_evaluation_completed: '查看AI评价',
    consultation_manual_evaluation_completed: '查看人工评价',
    medical_record_manual_evaluation_completed: '查看人工评价',
    exam_manual_evaluation_completed: '查看人工评价',
    consultation_expert_evaluation_completed: '查看人工评价',
    medical_record_expert_evaluation_completed: '查看人工评价',
    exam_expert_evaluation_completed: '查看人工评价',
    ai_evaluation_completed: '查看评价',
    expert_evaluation_completed: '查看评价',
    credit_earned: '查看学分',
    rank_promoted: '查看段位',
    honor_awarded: '查看荣誉',
    daily_wrong_exam_published: '去练习',
    member_daily_exam_published: '去做题',
    membership_expire_remind: '去续费',
    membership_expired_recall: '去续费',
    community_announcement_published: '查看公告',
    community_news_published: '查看资讯',
    community_post_published: '去围观',
    community_post_new_comment: '查看回复',
    community_comment_reply: '查看回复',
    training_reminder: '去训练',
  } satisfies Partial<Record<NotificationKind, string>>),
)

/** The call to action on a card that opens a page. */
export const getNotificationActionLabel = (kind: string) => ACTION_LABELS.get(kind) ?? '查看详情'

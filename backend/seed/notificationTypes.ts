/** What people can switch on and off. */
interface NotificationType {
  /**
   * The value that typeOfKind returns, so several kinds of notification share one switch.
   */
  type_id: string
  name: string
  description: string
  category_id: string
  category_name: string
  category_icon: string
  /**
   * True unless a row says otherwise; among the rows below only 'benefit' passes false.
   */
  admin_enabled: boolean
}

/**
 * One type in short form. The kinds do not end up in the NotificationType; category files them in
 * typeOfKind.
 */
type Row = [id: string, name: string, description: string, kinds: string[], adminEnabled?: boolean]

/** The type that a kind of notification belongs to. */
export const typeOfKind = new Map<string, string>()

/**
 * Repeats the category's id, name and icon on each of its rows, so the result is a flat list.
 * Building it also fills typeOfKind, which therefore has to be declared above.
 */
const category = (category_id: string, category_name: string, category_icon: string, rows: Row[]) =>
  rows.map(([type_id, name, description, kinds, admin_enabled = true]): NotificationType => {
    // After this, 'assessment_graded' leads to 'assessment_score', for example. A kind listed
    // under two types would keep the later one, since set overwrites.
    for (const kind of kinds) typeOfKind.set(kind, type_id)
    return { type_id, name, description, category_id, category_name, category_icon, admin_enabled }
  })

/**
 * Gives four kinds for each evaluator: 'ai' yields ai_evaluation_completed and then the same with
 * consultation_, medical_record_ and exam_ in front.
 */
const evaluations = (by: string) => [
  `${by}_evaluation_completed`,
  ...['consultation', 'medical_record', 'exam'].map((what) => `${what}_${by}_evaluation_completed`),
]

/**
 * Evaluated once when the module loads, and typeOfKind is complete only after that. A kind that is
 * in no row has no entry there, so a new kind of notification needs a place in one of these lists.
 */
export const notificationTypes = [
  ...category('assessment', '考核', '🏆', [
    [
      'assessment_plan',
      '考核安排',
      '新的考核、时间变动与取消',
      ['assessment_scheduled', 'assessment_updated', 'assessment_cancelled'],
    ],
    [
      'assessment_time',
      '考核提醒',
      '开始前、开始时与即将结束',
      ['assessment_reminder', 'assessment_started', 'assessment_ending_soon', 'assessment_ended'],
    ],
    ['assessment_score', '成绩发布', '考核成绩可以查看时', ['assessment_graded']],
  ]),
  ...category('evaluation', '评价', '🩺', [
    ['ai_evaluation', 'AI 评价', '接诊、病历与答卷的 AI 评价完成时', evaluations('ai')],
    [
      'expert_evaluation',
      '人工评价',
      '老师或专家写下评价时',
      [...evaluations('manual'), ...evaluations('expert')],
    ],
  ]),
  ...category('training', '训练与成长', '🌱', [
    [
      'daily_exam',
      '每日练习',
      '错题组卷与每日一练更新时',
      [
        'daily_wrong_exam_published',
        'member_daily_exam_published',
        'activity_daily_ready',
        'activity_contest_open',
        'activity_contest_result',
      ],
    ],
    [
      'training_reminder',
      '训练提醒',
      '久未训练、连续记录将要中断时',
      ['training_reminder', 'streak_at_risk', 'library_review_due'],
    ],
    [
      'growth',
      '学分与荣誉',
      '学分入账、段位晋升与新的荣誉',
      ['credit_earned', 'rank_promoted', 'honor_awarded', 'streak_milestone'],
    ],
  ]),
  ...category('community', '社区', '💬', [
    [
      'community_content',
      '公告与资讯',
      '社区公告、资讯与官方话题',
      ['community_announcement_published', 'community_news_published', 'community_post_published'],
    ],
    [
      'community_reply',
      '评论与回复',
      '有人评论或回复您时',
      ['community_post_new_comment', 'community_comment_reply'],
    ],
    [
      'community_review',
      '审核结果',
      '您发布的内容通过或未通过审核时',
      ['news_review_approved', 'news_review_rejected', 'community_post_moderated'],
    ],
  ]),
  ...category('service', '服务', '🔔', [
    ['order', '订单物流', '购买的商品发货时', ['market_order_shipped']],
    [
      'benefit',
      '会员与权益',
      '会员到期、积分兑换与奖励到账',
      [
        'membership_expire_remind',
        'membership_expired_recall',
        'points_exchange_hint',
        'invite_reward',
        'activity_reward_granted',
      ],
      false,
    ],
    ['system', '系统消息', '维护通知与平台消息', ['system_announcement', 'manual_notification']],
  ]),
]

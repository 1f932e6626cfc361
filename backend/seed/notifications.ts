/*
 * Writes the notification history that one doctor starts with. Six functions each return short
 * rows for one topic; firstNotifications joins them, sorts them by time with the newest first, and
 * only then turns them into notifications. Ids and read marks are given after the sort, so both
 * follow the common order and not the topic. What a notice points at travels in its extras, mostly
 * as ids from ids.ts that the seeded records share.
 */
import { LIN, nextId, now, type Notification, type Seed } from '../core'
import { seedAssessments } from './assessments'
import {
  announcementIds,
  assessmentRecordIds,
  consultationIds,
  examIds,
  examSubmissionIds,
  marketOrderIds,
  medicalRecordIds,
  newsIds,
  postIds,
  questionCommentId,
  questionIds,
} from './ids'

/**
 * Counted over all topics after sorting: places 0 to 11 are unread, and from place 12 on
 * everything is read. A new row with a recent date therefore pushes the twelfth unread notice over
 * to the read ones.
 */
const UNREAD = 12
/** Was called off before it began and is gone. */
const CANCELLED = 'a103'

/**
 * The first field is also the sort key and is compared as text, so it should come from the seed
 * like the others. The kind is a plain string that the compiler cannot check; those used here all
 * have an entry in typeOfKind. Rows without extras get an empty object.
 */
type Row = [created: string, kind: string, title: string, content: string, extras?: Record<string, unknown>]

/**
 * Relies on the order of seedAssessments: the one still to come first, the finished one second.
 * The planned notice takes its time from the assessment itself, but those of the finished one are
 * dated by hand: announced on day -23, reminder on -22, start on -21, grade on -17, end on -14.
 * Moving that assessment means moving these rows too.
 */
function assessmentRows(seed: Seed): Row[] {
  // Splits each assessment in two: the id, name and times go into extras under the names that
  // notifications use, while facts keeps the rest, of which created_at and total_questions are
  // needed below.
  const [planned, finished] = seedAssessments(seed).map(({ id, name, start_time, end_time, ...facts }) => ({
    ...facts,
    name,
    extras: { assessment_id: id, assessment_name: name, start_time, end_time },
  }))
  // With fewer than two assessments the whole topic is left out, the cancelled one included. The
  // check also lets the compiler treat both as present from here on.
  if (!planned || !finished) return []
  // Shared by the notice of day -44 and the cancellation of day -41. Its facts are written by hand
  // and hold no start or end time; the name is repeated in the texts of both rows, so change it in
  // all three places.
  const cancelled = { assessment_id: CANCELLED, assessment_name: '急诊技能抽考' }
  return [
    [
      planned.created_at,
      'assessment_scheduled',
      `新考核通知: ${planned.name}`,
      '明天开放，一周内完成即可。共三个环节，请预留 90 分钟，并提前检查麦克风与网络。',
      planned.extras,
    ],
    [
      seed.at(-17, '10:00'),
      'assessment_graded',
      '考核成绩已发布',
      `「${finished.name}」的成绩出来了，点开查看得分与每道题的解析。`,
      { ...finished.extras, record_id: assessmentRecordIds[0] },
    ],
    [
      seed.at(-14, '18:00'),
      'assessment_ended',
      '考核已结束',
      `「${finished.name}」已经结束，感谢参加。`,
      finished.extras,
    ],
    [
      seed.at(-21, '09:00'),
      'assessment_started',
      '考核开始了',
      `「${finished.name}」现在可以进入，限时 45 分钟。`,
      finished.extras,
    ],
    [
      seed.at(-22, '18:00'),
      'assessment_reminder',
      '考核明天开始',
      `「${finished.name}」将于明天开始，请做好准备。`,
      finished.extras,
    ],
    [
      seed.at(-23, '16:00'),
      'assessment_scheduled',
      `新考核通知: ${finished.name}`,
      `内容为肺炎、慢阻肺与肺栓塞的诊断和处理，共 ${finished.total_questions} 题。`,
      finished.extras,
    ],
    [
      seed.at(-41, '11:20'),
      'assessment_cancelled',
      '考核已取消',
      '因科室排班调整，「急诊技能抽考」取消，补考时间另行通知。已完成的预约无需处理，成绩不受影响。',
      cancelled,
    ],
    [
      seed.at(-44, '15:00'),
      'assessment_scheduled',
      '新考核通知: 急诊技能抽考',
      '随机抽取一个急诊场景，限时 15 分钟。',
      cancelled,
    ],
  ]
}

/**
 * Times have to fit the records they speak of. The notice for medicalRecordIds[0] is 95 minutes
 * old and its record 96; the one for medicalRecordIds[2] comes at 20:05 on day -66, four minutes
 * after the record. The key in extras depends on the subject: consultation_id, record_id or
 * submission_id. The row of day -36 names no subject and carries no id.
 */
const evaluationRows = (seed: Seed): Row[] => [
  [
    seed.ago({ minutes: 6 }),
    'ai_evaluation_completed',
    '接诊的 AI 评价已完成',
    '问诊思路、沟通与处置都有了得分，还有三条可以马上用起来的建议。',
    { consultation_id: consultationIds[0] },
  ],
  [
    seed.ago({ minutes: 95 }),
    'medical_record_ai_evaluation_completed',
    '病历的 AI 评价已完成',
    '现病史的时间线写得很清楚，鉴别诊断还可以再充实一些。',
    { record_id: medicalRecordIds[0] },
  ],
  [
    seed.at(-1, '20:15'),
    'consultation_manual_evaluation_completed',
    '带教老师点评了您的接诊',
    '老师写了评语，并圈出两处可以追问的线索。',
    { consultation_id: consultationIds[1] },
  ],
  [
    seed.at(-4, '21:02'),
    'exam_ai_evaluation_completed',
    '答卷的 AI 评价已完成',
    '按知识点整理了掌握情况，薄弱处附有复习建议。',
    { submission_id: examSubmissionIds[0] },
  ],
  [
    seed.at(-7, '17:40'),
    'medical_record_manual_evaluation_completed',
    '病历收到人工评价',
    '老师逐段看过，请留意既往史一栏的批注。',
    { record_id: medicalRecordIds[1] },
  ],
  [
    seed.at(-11, '19:26'),
    'exam_manual_evaluation_completed',
    '答卷收到人工评价',
    '简答题已由老师评分，点开查看评语。',
    { submission_id: examSubmissionIds[1] },
  ],
  [
    seed.at(-19, '20:48'),
    'consultation_ai_evaluation_completed',
    'AI 评价已完成',
    '最近一次接诊的评价可以查看了。',
    { consultation_id: consultationIds[2] },
  ],
  [
    seed.at(-27, '12:10'),
    'expert_evaluation_completed',
    '专家评价已完成',
    '心内科专家给出了评分与建议。',
    { consultation_id: consultationIds[3] },
  ],
  [
    seed.at(-36, '16:33'),
    'manual_evaluation_completed',
    '人工评价已完成',
    '您提交的训练已由老师评价，评语可在对应的记录里查看。',
  ],
  [
    seed.at(-52, '21:17'),
    'consultation_ai_evaluation_completed',
    '接诊的 AI 评价已完成',
    '本次接诊的沟通得分是近期最好的一次。',
    { consultation_id: consultationIds[4] },
  ],
  [
    seed.at(-66, '20:05'),
    'medical_record_ai_evaluation_completed',
    '病历的 AI 评价已完成',
    '格式规范，主诉可以再精炼。',
    { record_id: medicalRecordIds[2] },
  ],
]

/**
 * None of these rows has extras, so they point at nothing. They are not in order of date, which
 * does no harm because sorting comes later. The grouping here is only for reading:
 * points_exchange_hint and invite_reward belong to the type 'benefit' in typeOfKind, not to
 * 'growth'.
 */
const growthRows = (seed: Seed): Row[] => [
  [seed.at(-1, '18:50'), 'credit_earned', '学分 +10', '门诊接诊 · 十二指肠溃疡'],
  [seed.at(-2, '19:00'), 'training_reminder', '今天还没有训练', '花十分钟接诊一位患者，保持手感。'],
  [seed.at(-13, '20:49'), 'rank_promoted', '段位晋升', '恭喜，您已晋升为「医师」，新的目标已经更新。'],
  [seed.at(-6, '08:00'), 'streak_milestone', '连续训练 7 天', '一周都没有间断，继续保持。'],
  [seed.at(-8, '20:00'), 'honor_awarded', '获得新荣誉「问诊有方」', '10 次接诊得到 85 分以上。'],
  [seed.at(-17, '21:20'), 'credit_earned', '学分 +45', '急危抢救 · 急性心肌梗死'],
  [seed.at(-24, '19:00'), 'training_reminder', '来一次急诊练习吧', '您有一段时间没有练习急诊场景了。'],
  [seed.at(-33, '10:00'), 'points_exchange_hint', '积分可以兑换了', '您的积分已够兑换一张优惠券。'],
  [seed.at(-69, '19:45'), 'honor_awarded', '获得新荣誉「初露锋芒」', '晋升到「医工」段位。'],
  [seed.at(-75, '20:00'), 'credit_earned', '学分 +10', '当日刷题满 20 题'],
  [seed.at(-85, '14:20'), 'invite_reward', '邀请奖励已到账', '您邀请的同事已经完成注册，奖励已发放到账户。'],
]

/**
 * The two papers made of wrong answers carry the exam_id of a seeded exam; the daily practice for
 * members carries none.
 */
const examRows = (seed: Seed): Row[] => [
  [
    seed.at(-1, '07:00'),
    'daily_wrong_exam_published',
    '昨日错题已组卷',
    '把最近答错的题再做一遍，巩固效果最好。',
    { exam_id: examIds[0] },
  ],
  [
    seed.at(-5, '07:00'),
    'member_daily_exam_published',
    '会员每日一练已更新',
    '今天的主题已经准备好，约 10 分钟。',
  ],
  [
    seed.at(-29, '07:00'),
    'daily_wrong_exam_published',
    '昨日错题已组卷',
    '错题不过夜，今天就把它们解决掉。',
    { exam_id: examIds[1] },
  ],
]

/**
 * The published kinds all use content_id, whether it holds the id of an article, a post or an
 * announcement, so only the kind tells which it is. A new comment uses post_id instead, and a
 * reply needs both the question and the comment it answers.
 */
const communityRows = (seed: Seed): Row[] => [
  [
    seed.ago({ minutes: 38 }),
    'community_comment_reply',
    '有人回复了您的评论',
    '周小禾：谢谢老师，这下明白为什么要先做心电图了。',
    { parent_type: 'question', question_id: questionIds[0], comment_id: questionCommentId },
  ],
  [
    seed.at(-2, '11:00'),
    'community_news_published',
    '社区有新资讯',
    '编辑部整理了一篇临床进展解读，点开阅读全文。',
    { content_id: newsIds[0] },
  ],
  [
    seed.at(-8, '15:30'),
    'community_announcement_published',
    '社区公告',
    '新的公告已经发布，请留意与您有关的安排。',
    { content_id: announcementIds[0] },
  ],
  [
    seed.at(-12, '18:00'),
    'community_post_published',
    '官方话题上线',
    '本周话题开放讨论，来说说您的经验。',
    { content_id: postIds[0] },
  ],
  [
    seed.at(-20, '13:45'),
    'community_post_new_comment',
    '您的讨论有新评论',
    '有同行补充了自己的处理经验。',
    { post_id: postIds[1] },
  ],
  [
    seed.at(-38, '11:00'),
    'community_news_published',
    '社区有新资讯',
    '一篇新的文献导读已经发布。',
    { content_id: newsIds[1] },
  ],
  [
    seed.at(-57, '18:00'),
    'community_post_published',
    '官方话题上线',
    '新的病例讨论已经开始，欢迎参与。',
    { content_id: postIds[2] },
  ],
  [
    seed.at(-70, '15:30'),
    'community_announcement_published',
    '社区公告',
    '社区发布了新的公告，点开查看详情。',
    { content_id: announcementIds[1] },
  ],
]

/**
 * Two rows lead somewhere: the shipped order by its order_id, and the new feature by a url inside
 * the app. Day -89 is the earliest date written out in these tables, which puts the welcome
 * message behind the others after sorting.
 */
const serviceRows = (seed: Seed): Row[] => [
  [
    seed.at(-1, '17:05'),
    'market_order_shipped',
    '订单已发货',
    '您购买的商品已经发出，预计三天内送达。',
    { order_id: marketOrderIds[0] },
  ],
  [
    seed.at(-2, '09:00'),
    'system_announcement',
    '系统维护通知',
    '为了让语音接诊更稳定，我们将于本周六 00:30 至 02:00 升级服务器。期间语音对话与 AI 评价暂停使用，文字对话、题库与病历书写不受影响。升级前已经开始的接诊会自动保存，升级后可以从「场景记录」继续。给您带来不便，敬请谅解。',
  ],
  [
    seed.at(-13, '10:00'),
    'manual_notification',
    '病历书写小技巧',
    '写现病史时先列时间线，再补充阳性与阴性症状，最后写诊治经过。这样写出来的病历条理清楚，上级医师查房时也能一眼找到关键信息。不妨从今天的第一份病历开始试试。',
  ],
  [
    seed.at(-31, '09:00'),
    'system_announcement',
    '新功能：病历质控练习',
    '现在可以在题库里练习找出病历中的缺陷。',
    { url: '/exams/medical-qc' },
  ],
  [
    seed.at(-62, '10:00'),
    'membership_expire_remind',
    '会员即将到期',
    '您的会员还有 7 天到期，续费后权益不中断。',
  ],
  [
    seed.at(-89, '09:30'),
    'manual_notification',
    '欢迎来到云岐舟',
    '从「临床场景」开始第一次接诊，完成后会收到详细的评价。训练中遇到问题，可以随时在「帮助与反馈」里告诉我们。',
  ],
]

/** An unread notification of 林知远's, unless told otherwise. Tables hold the oldest first. */
export const notification = (fields: Partial<Notification> & Pick<Notification, 'id'>): Notification => ({
  user_id: LIN,
  title: '系统通知',
  content: '',
  notification_type: 'system_announcement',
  is_read: false,
  created_at: now(),
  extras: {},
  ...fields,
})

/** Three months of 林知远's notifications, newest first. */
export const firstNotifications = (seed: Seed): Notification[] =>
  [assessmentRows, evaluationRows, growthRows, examRows, communityRows, serviceRows]
    .flatMap((rows) => rows(seed))
    .toSorted(([one], [other]) => other.localeCompare(one))
    .map(([created_at, notification_type, title, content, extras = {}], index) =>
      notification({
        id: nextId('n'),
        title,
        content,
        notification_type,
        is_read: index >= UNREAD,
        created_at,
        extras,
      }),
    )

/*
 * Defines the honours a user can earn. Those for ranks are derived from the rank list, while the
 * others pair a test on ledger lines with the number of matching lines needed. They therefore
 * depend on the what and credit_type values that the credit records use.
 */
import type { CreditRecord } from '../model/credits'
import { ranks } from './ranks'

export interface Honour {
  honor_code: string
  honor_name: string
  honor_type: 'rank_promotion' | 'skill' | 'contribution'
  description: string
  honor_value: string
  /** How many lines of the ledger it takes, and which. */
  needed: number
  /**
   * Judges one record by itself; it keeps no tally, so comparing the number of matches with needed
   * is up to the caller.
   */
  counts: (record: CreditRecord) => boolean
}

/**
 * Name and motto pairs matched to ranks by position, starting with the second rank. A rank added
 * without a pair here would throw while the module loads.
 */
const RANK_HONOURS = [
  ['初露锋芒', '走出入门阶段，有了自己的节奏。'],
  ['独当一面', '能独立完成常见病的接诊与文书。'],
  ['仁术传承', '广度与深度兼备，可以带着后来人走。'],
  ['济世之舟', '最高段位，云岐舟的掌舵人。'],
]

/** One for each rank above the first. */
export const rankHonours = ranks.slice(1).map(({ rank_code, rank_name }, index) => ({
  honor_code: `rank_${rank_code}`,
  honor_name: RANK_HONOURS[index]![0]!,
  honor_type: 'rank_promotion' as const,
  description: `晋升到「${rank_name}」段位。`,
  honor_value: RANK_HONOURS[index]![1]!,
}))

const honour = (
  honor_type: Honour['honor_type'],
  honor_code: string,
  honor_name: string,
  description: string,
  honor_value: string,
  needed: number,
  { what, type }: { what?: CreditRecord['what']; type: string },
): Honour => ({
  honor_code,
  honor_name,
  honor_type,
  description,
  honor_value,
  needed,
  // The credit type must match, while what is checked only if given. The honour for daily goals
  // omits it and so accepts any source, whereas good_visits needs 10 'extra' lines from
  // consultations.
  counts: (record) => record.credit_type === type && (!what || record.what === what),
})

export const honours: Honour[] = [
  honour('skill', 'first_visit', '初次接诊', '第一次接诊得到 60 分以上。', '从医路上的第一步。', 1, {
    what: 'consultation',
    type: 'basic',
  }),
  honour('skill', 'good_visits', '问诊有方', '10 次接诊得到 85 分以上。', '问得全，也问得准。', 10, {
    what: 'consultation',
    type: 'extra',
  }),
  honour(
    'skill',
    'all_scenarios',
    '十面历练',
    '练过全部 10 种临床场景。',
    '门诊、病房、抢救室都有您的身影。',
    10,
    {
      what: 'consultation',
      type: 'first_time',
    },
  ),
  honour('skill', 'good_records', '下笔有据', '5 份病历得到 85 分以上。', '写下的每一句都有出处。', 5, {
    what: 'medical_record',
    type: 'extra',
  }),
  honour('skill', 'documents', '文书全才', '写过 12 种病历文书。', '拿起哪一种文书都不发怵。', 12, {
    what: 'medical_record',
    type: 'first_time',
  }),
  honour('skill', 'questions', '题海不倦', '30 天刷题满 20 题。', '日积月累，基础扎实。', 30, {
    type: 'daily_goal',
  }),
  honour('skill', 'quality', '明察秋毫', '完成 10 次病历质控练习。', '别人漏看的，您看得见。', 10, {
    what: 'medical_qc',
    type: 'basic',
  }),
  honour('contribution', 'invite', '同道相邀', '邀请 1 位同事加入。', '一个人走得快，一群人走得远。', 1, {
    type: 'invite',
  }),
  honour('contribution', 'share', '乐于分享', '分享 5 次学习内容。', '把经验留给更多人。', 5, {
    type: 'share',
  }),
]

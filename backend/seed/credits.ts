/*
 * Builds the credit ledgers of two users from compact lists of what they did, plus the one
 * exchange paid for with credits. Training rows hold a score, which rewards turns into ledger
 * lines; rows marked 'other' hold the credit amount itself and are copied straight in. Since
 * rewards receives the lines earned so far, the lists must run from oldest to newest. Each user's
 * ledger is built separately, so one user's history does not affect what the other earns.
 */
import { LIN, STUDENT, now, type Seed } from '../core'
import type { CreditRecord, NewCredit } from '../model/credits'
import { rewards, type Finished } from '../model/earning'
import { consultationIds, medicalRecordIds } from './ids'

// Today's have minutes before now in place of a clock.
type Done = [
  day: number,
  clock: string,
  what: Finished['what'],
  title: string,
  score: number,
  kind?: string,
  id?: string,
]
/** Credits for something else than training, or spent. */
type Other = [day: number, clock: string, module: 'other', title: string, amount: number, type: string]

/**
 * The names depend on the order of consultationIds, which the consultation seed also unpacks by
 * position. A change of order there has to be matched here, or credits will point at the wrong
 * talks.
 */
const [latest, marked, spring, byExpert, warm, consent, round, discussion] = consultationIds
/**
 * Also taken by position. If one of these were missing, its row would fall back to an id made from
 * title and day.
 */
const [firstVisit, admission, early, infarction] = medicalRecordIds

/** 林知远's three months: the talks and records that the other areas show, papers, and a colleague invited. */
const LINS: (Done | Other)[] = [
  [-86, '20:10', 'consultation', '门诊接诊 · 高血压病', 78, '门诊接诊', 'c109'],
  [-85, '14:20', 'other', '邀请的同事完成注册', 50, 'invite'],
  [-84, '20:40', 'questions', '当日刷题满 20 题', 20],
  [-83, '20:30', 'paper', '诊断学基础卷', 70],
  [-81, '20:30', 'consultation', '门诊接诊 · 社区获得性肺炎', 67, '门诊接诊', 'c110'],
  [-80, '20:41', 'medical_record', '主诉 + 现病史 · 社区获得性肺炎', 68, '主诉 + 现病史', 'mr105'],
  [-77, '12:50', 'paper', '内科基础摸底卷', 66],
  [-75, '20:00', 'questions', '当日刷题满 20 题', 22],
  [-72, '20:20', 'paper', '症状学专项练习', 74],
  [-70, '21:15', 'questions', '当日刷题满 20 题', 23],
  [-69, '19:45', 'consultation', '入院接诊 · 急性阑尾炎', 66, '入院接诊', 'c112'],
  [-67, '12:45', 'paper', '呼吸系统疾病单元卷', 78],
  [-66, '20:02', 'medical_record', '主诉 + 现病史 · 急性阑尾炎', 95, '主诉 + 现病史', early],
  [-64, '20:05', 'questions', '当日刷题满 20 题', 21],
  [-63, '20:50', 'consultation', '会诊 · 十二指肠溃疡', 99, '会诊', 'c113'],
  [-60, '21:00', 'questions', '当日刷题满 20 题', 25],
  [-58, '13:02', 'consultation', '门诊接诊 · 输尿管结石', 73, '门诊接诊', 'c114'],
  [-56, '20:15', 'paper', '内分泌系统疾病单元卷', 84],
  [-55, '20:40', 'paper', '消化系统疾病单元卷', 82],
  [-52, '21:10', 'consultation', '门诊接诊 · 抑郁障碍', 90, '门诊接诊', warm],
  [-50, '21:00', 'questions', '当日刷题满 20 题', 28],
  [-48, '20:15', 'consultation', '出院指导 · 急性心肌梗死', 92, '出院指导', 'c115'],
  [-46, '20:30', 'questions', '当日刷题满 20 题', 20],
  [-45, '12:35', 'paper', '急诊处置专项练习', 91],
  [-44, '21:35', 'consultation', '门诊接诊 · 甲状腺功能亢进症', 73, '门诊接诊', 'c116'],
  [-42, '12:40', 'wrong_questions', '错题重练', 100],
  [-39, '12:30', 'consultation', '病例讨论 · 肠梗阻', 99, '病例讨论', discussion],
  [-36, '20:30', 'paper', '心血管系统疾病单元卷', 92],
  [-33, '21:05', 'questions', '当日刷题满 20 题', 31],
  [-31, '19:55', 'consultation', '交接班 · 急性胆囊炎', 96, '交接班', 'c118'],
  [-29, '21:25', 'questions', '当日刷题满 20 题', 26],
  [-28, '20:50', 'paper', '心电图判读专项练习', 80],
  [-27, '10:25', 'consultation', '门诊接诊 · 急性心肌梗死', 86, '门诊接诊', byExpert],
  [-26, '19:56', 'medical_record', '主诉 + 现病史 · 急性前壁心肌梗死', 96, '主诉 + 现病史', infarction],
  [-25, '12:20', 'other', '分享病例讨论', 3, 'share'],
  [-22, '20:10', 'questions', '当日刷题满 20 题', 33],
  [-19, '20:45', 'consultation', '门诊接诊 · 急性胆囊炎', 93, '门诊接诊', spring],
  [-18, '21:20', 'other', '兑换 1 个市级继教学分', -50, 'exchange'],
  [-17, '21:20', 'consultation', '急危抢救 · 急性心肌梗死', 97, '急危抢救', 'c120'],
  [-16, '12:30', 'paper', '神经系统疾病单元卷', 88],
  [-14, '20:50', 'consultation', '入院接诊 · 异位妊娠', 94, '入院接诊', 'c121'],
  [-13, '20:49', 'medical_record', '入院记录 · 异位妊娠', 95, '入院记录', admission],
  [-12, '20:31', 'medical_qc', '病历质控练习', 62],
  [-11, '12:42', 'consultation', '门诊接诊 · 2型糖尿病', 84, '门诊接诊', 'c122'],
  [-10, '21:10', 'questions', '当日刷题满 20 题', 24],
  [-8, '12:49', 'medical_qc', '病历质控练习', 70],
  [-8, '20:00', 'consultation', '教学查房 · 社区获得性肺炎', 99, '教学查房', round],
  [-8, '20:31', 'medical_record', '上级医师查房记录 · 社区获得性肺炎', 92, '上级医师查房记录', 'mr108'],
  [-7, '20:55', 'questions', '当日刷题满 20 题', 21],
  [-6, '20:35', 'paper', '水电解质与酸碱平衡', 95],
  [-5, '20:28', 'consultation', '门诊接诊 · 脑梗死', 94, '门诊接诊', 'c123'],
  [-5, '21:20', 'medical_qc', '病历质控练习', 78],
  [-3, '21:20', 'consultation', '知情同意 · 急性阑尾炎', 96, '知情同意', consent],
  [-3, '21:41', 'medical_record', '手术知情同意书 · 急性阑尾炎', 87, '手术知情同意书', 'mr109'],
  [-1, '18:50', 'consultation', '门诊接诊 · 十二指肠溃疡', 81, '门诊接诊', marked],
  [0, '95', 'medical_record', '门诊初诊病历 · 十二指肠溃疡', 94, '门诊初诊病历', firstVisit],
  [0, '19', 'consultation', '门诊接诊 · 急性心肌梗死', 93, '门诊接诊', latest],
]

/**
 * These rows give no ids, so ledger makes one from title and day. Two rows with the same title
 * therefore need different days to remain separate pieces of work.
 */
const STUDENTS: (Done | Other)[] = [
  [-60, '19:30', 'consultation', '门诊接诊 · 急性阑尾炎', 64, '门诊接诊'],
  [-55, '20:10', 'medical_record', '主诉 + 现病史 · 急性阑尾炎', 70, '主诉 + 现病史'],
  [-51, '20:30', 'paper', '外科基础摸底卷', 62],
  [-47, '21:00', 'questions', '当日刷题满 20 题', 20],
  [-42, '20:20', 'consultation', '门诊接诊 · 急性胆囊炎', 72, '门诊接诊'],
  [-38, '20:40', 'paper', '外科学总论', 74],
  [-33, '21:10', 'wrong_questions', '错题重练', 100],
  [-30, '20:00', 'consultation', '入院接诊 · 急性阑尾炎', 78, '入院接诊'],
  [-29, '20:30', 'medical_record', '入院记录 · 急性阑尾炎', 75, '入院记录'],
  [-26, '12:40', 'other', '分享学习笔记', 3, 'share'],
  [-24, '21:05', 'questions', '当日刷题满 20 题', 22],
  [-20, '20:15', 'consultation', '知情同意 · 急性阑尾炎', 81, '知情同意'],
  [-16, '20:45', 'paper', '普外科疾病单元卷', 78],
  [-13, '21:10', 'wrong_questions', '错题重练', 100],
  [-11, '12:30', 'other', '分享病例讨论', 3, 'share'],
  [-9, '20:50', 'questions', '当日刷题满 20 题', 24],
  [-6, '20:20', 'consultation', '急危抢救 · 急性心肌梗死', 62, '急危抢救'],
  [-4, '20:35', 'paper', '围手术期处理', 81],
  [-3, '21:00', 'wrong_questions', '错题重练', 100],
  [-2, '20:25', 'consultation', '门诊接诊 · 肠梗阻', 86, '门诊接诊'],
  [-1, '21:00', 'questions', '当日刷题满 20 题', 21],
]

/** A line of 林知远's ledger, unless told otherwise. */
export const creditRecord = (fields: Partial<CreditRecord> & Pick<CreditRecord, 'id'>): CreditRecord => ({
  user_id: LIN,
  module: 'consultation',
  credit_type: 'basic',
  amount: 10,
  description: '门诊接诊',
  created_at: now(),
  ...fields,
})

/**
 * Replays one user's rows in order into a growing ledger. The fifth slot means a score for
 * training and an amount for 'other', and the sixth is the kind of work or the credit type in the
 * same way.
 */
function ledger(seed: Seed, user_id: string, rows: (Done | Other)[]) {
  const own: CreditRecord[] = []
  // The number is the ledger's length before the push, so ids start at 0 and have no gaps. One
  // training row may add several lines, so the number is not the row's index.
  const add = (line: NewCredit) => own.push({ id: `cr-${user_id}-${own.length}`, user_id, ...line })
  for (const [day, clock, what, title, amount, kind = '', id] of rows) {
    // A day of 0 switches the meaning of clock to minutes before now: '95' is 95 minutes ago. This
    // keeps today's rows from landing in the future, as a fixed hour could.
    const created_at = day ? seed.at(day, clock) : seed.ago({ minutes: Number(clock) })
    // Amounts pass through with their sign, so the exchange row's -50 lowers the balance without
    // going through the reward rules.
    if (what === 'other') add({ module: what, credit_type: kind, amount, description: title, created_at })
    else
      rewards(own, { what, id: id ?? `${title}${day}`, title, score: amount, kind }, created_at).forEach(add)
  }
  return own
}

/**
 * Lists one user's whole ledger before the other's, so the combined result is in date order within
 * a user but not overall.
 */
export const seedCredits = (seed: Seed): CreditRecord[] => [
  ...ledger(seed, LIN, LINS),
  ...ledger(seed, STUDENT, STUDENTS),
]

/** Credits that were turned into continuing education credits. */
export interface Exchange {
  id: string
  user_id: string
  exchange_type: string
  /**
   * Credits received on the outside, against system_credits spent from the ledger: the seeded
   * exchange gives 1 for 50.
   */
  target_credits: number
  system_credits: number
  created_at: string
  status: 'completed'
  certificate_number: string
}

/**
 * This exchange mirrors the ledger row of -50 on day -18 at 21:20. Day, time and amount appear in
 * both places and have to be changed together.
 */
export function seedExchanges(seed: Seed): Exchange[] {
  // Also feeds the certificate number: its first ten characters without hyphens, placed between
  // YQZ and 101.
  const created_at = seed.at(-18, '21:20')
  return [
    {
      id: 'ce101',
      user_id: LIN,
      exchange_type: 'city',
      target_credits: 1,
      system_credits: 50,
      created_at,
      status: 'completed',
      certificate_number: `YQZ${created_at.slice(0, 10).replaceAll('-', '')}101`,
    },
  ]
}

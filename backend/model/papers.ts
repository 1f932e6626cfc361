/*
 * Builds the exam papers from the question bank. Fixed and chapter papers are made once, when the
 * module loads; daily and member papers are made anew on each call from a date, and for members
 * also from their weak points. Nothing is stored: the draw depends on the paper's id, so the list
 * from papersFor and a later paperById agree as long as the pool stays the same. A changed id
 * therefore also means other questions.
 */
import type { MemberExam } from '@/api/exam'
import { DAY } from '../core'
import { examIds } from '../seed/ids'
import { hash } from '../simulator/dice'
import { weakPoints } from './answers'
import { categories, isWritten, questionsOf, type BankQuestion } from './questions'

export interface Paper {
  id: string
  title: string
  description: string
  questions: BankQuestion[]
  /** Runs the clock. */
  time_limit_seconds?: number
  time_limit_minutes?: number
  /** Sold singly at this price; free for members. */
  price_cny?: number
  requires_member?: boolean
  source?: 'ai_practice' | 'member_daily_exam'
  job_date?: string
  tags?: string[]
  /** Shown to this person only. */
  owner?: string
}

/** So many questions of a pool, always the same for one name. */
export const drawQuestions = (name: string, pool: readonly BankQuestion[], count: number) =>
  pool
    .toSorted((one, other) => hash(name + one.id) - hash(name + other.id))
    .slice(0, count)
    .toSorted((one, other) => (one.seq_no ?? 0) - (other.seq_no ?? 0))

/**
 * What a caller may add to a paper or override in it; the id, title and questions come from the
 * builder itself.
 */
type Rest = Partial<Omit<Paper, 'id' | 'title' | 'questions'>>

/** A paper from one or more categories: "A01 F03". */
function paper(id: string, title: string, from: string, count: number, rest: Rest = {}): Paper {
  // The pools are joined without removing duplicates, so categories named together should not
  // overlap, or a question could be drawn twice.
  const pool = from.split(' ').flatMap(questionsOf)
  return {
    id,
    title,
    description: '覆盖常见考点，交卷后逐题讲解。',
    questions: drawQuestions(id, pool, count),
    ...rest,
  }
}

/**
 * Sets both fields, as only the seconds run the clock: minutes(10) gives 10 minutes and 600
 * seconds.
 */
const minutes = (count: number) => ({ time_limit_minutes: count, time_limit_seconds: count * 60 })
/**
 * Taken by position, so the order of examIds decides which fixed paper gets which id.
 */
const [firstDaily = '', secondDaily = '', mixedPaper = '', writtenPaper = ''] = examIds
const recap = {
  source: 'ai_practice' as const,
  tags: ['AI帮练'],
  description: '由 AI 从近期最常答错的考点中选题。',
}

/**
 * Leaves out the whole categories A, B and C and those with fewer than three questions. The name
 * starts with the id and one separator, which the slice cuts off: for "A01" the first four
 * characters go. A chapter with fewer than 12 questions gives all it has.
 */
const chapters = categories.flatMap(({ id, name, count }) =>
  /^[A-C]$/.test(id) || count < 3
    ? []
    : [
        paper(`ch-${id}`, `${name.slice(id.length + 1)} · 章节练习`, id, 12, {
          description: '按章节巩固基础。',
        }),
      ],
)

const FIXED: Paper[] = [
  paper(firstDaily, 'AI帮练 · 昨日错题再练', 'A01 A04', 8, recap),
  paper(secondDaily, 'AI帮练 · 错题不过夜', 'A B', 8, recap),
  paper(mixedPaper, '临床综合练习卷（一）', 'A B C D', 20),
  paper(writtenPaper, '病例分析与简答练习', 'A03 C02 F03 __uncategorized__', 12, {
    description: '含问答题和图文题，由 AI 评分并点评。',
  }),
  paper('mix-2', '临床综合练习卷（二）', 'A B C D E', 20),
  paper('mix-3', '临床综合练习卷（三）', 'all', 25),
  paper('mix-4', '实习生入科摸底', 'E F __uncategorized__', 15),
  paper('basic-1', '“三基”训练：内科', 'A', 15),
  paper('basic-2', '“三基”训练：外科', 'B', 12),
  paper('basic-3', '“三基”训练：妇儿', 'C D', 14),

  paper('timed-sprint', '20 秒快问快答', 'E F', 3, {
    time_limit_seconds: 20,
    description: '三道题，考验第一反应。',
  }),
  paper('timed-10', '心血管 10 分钟测验', 'A01 F03', 10, minutes(10)),
  paper('timed-ecg', '心电图限时判读', 'F03 A01', 8, minutes(8)),
  paper('timed-acid', '酸碱与电解质限时练习', 'A04', 6, minutes(12)),
  paper('timed-rescue', '急诊处置限时测验', 'E', 10, minutes(15)),
  paper('timed-surgery', '外科出科模拟考', 'B', 16, minutes(30)),
  paper('timed-whole', '执业医师全真模拟', 'all', 40, minutes(60)),
  // only an advice: no clock runs
  paper('timed-advice', '妇产科自测（建议 20 分钟）', 'C', 10, { time_limit_minutes: 20 }),

  paper('paid-1', '执业医师冲刺卷 A', 'A B', 25, { price_cny: 9.9 }),
  paper('paid-2', '执业医师冲刺卷 B', 'C D E', 25, { price_cny: 9.9 }),
  paper('paid-3', '住培结业精选：内科', 'A', 20, { price_cny: 19.9 }),
  paper('paid-4', '住培结业精选：外科', 'B E', 20, { price_cny: 19.9 }),
  paper('paid-5', '心电图读图专项', 'A01 F03', 10, { price_cny: 6 }),
  paper('paid-6', '急危重症专家卷', 'E A04', 14, { price_cny: 12, ...minutes(25) }),
  paper('paid-7', '儿科高频考点精讲', 'D', 8, { price_cny: 6 }),
  paper('paid-8', '妇产科高频考点精讲', 'C', 10, { price_cny: 6 }),

  paper('member-1', '会员专享：疑难病例卷', 'A B C', 15, { requires_member: true }),
  paper('member-2', '会员专享：影像与心电图', 'A02 B F03', 12, { requires_member: true }),
  paper('member-3', '会员专享：急诊夜班', 'E D', 15, { requires_member: true }),
  paper('member-4', '会员专享：易错题合集', 'all', 30, { requires_member: true }),
]

/**
 * Days are counted in UTC, as toISOString writes them, so "today" changes at midnight UTC and not
 * at local midnight. Date.parse reads such a bare date as UTC too, which keeps the two in step.
 */
const dayBefore = (days: number) => new Date(Date.now() - days * DAY).toISOString().slice(0, 10)

/**
 * Number drops the leading zeros: "2025-03-07" becomes 3月7日.
 */
const dayName = (date: string) => `${Number(date.slice(5, 7))}月${Number(date.slice(8))}日`
const memberTitle = (date: string) => (date === dayBefore(0) ? '今日专属试卷' : `专属试卷 · ${dayName(date)}`)

function practiceOfDay(date: string): Paper {
  // The date is part of the id and so of the draw: the ten questions change from day to day but
  // are the same for everybody.
  const id = `daily-${date}`
  const title = `每日精练 · ${dayName(date)}`
  return paper(id, title, 'all', 10, { ...recap, job_date: date, description: '每天十道题，保持手感。' })
}

/** The paper of a member's day is made from what was weak when the day began. */
function memberPaper(userId: string, date: string): Paper {
  // Passing the start of the day keeps the paper from changing with what its owner practises later
  // that day.
  const weak = new Set(weakPoints(userId, Date.parse(date)).map(({ label }) => label))
  const id = `md-${userId}-${date}`
  const fitting = questionsOf('all').filter(({ tags }) => tags.some((tag) => weak.has(tag)))
  // Up to eight questions on weak points; fewer when the bank has fewer that fit, and none when
  // nothing is weak.
  const chosen = drawQuestions(id, fitting, 8)
  // Fills the paper up to ten: three fitting questions leave seven to draw here. Written questions
  // are kept out of the filling, though a weak point may still bring one in. The chosen ones are
  // excluded by identity, which needs questionsOf to hand out the same objects both times.
  const others = questionsOf('all').filter((one) => !chosen.includes(one) && !isWritten(one))
  return {
    id,
    title: memberTitle(date),
    description: '按你的薄弱考点定制。',
    questions: [...chosen, ...drawQuestions(id, others, 10 - chosen.length)],
    requires_member: true,
    source: 'member_daily_exam',
    job_date: date,
    tags: ['会员每日试卷'],
    owner: userId,
  }
}

/**
 * However high the limit asked for, the list goes back no further than this.
 */
const MEMBER_DAYS = 14

/** Names a paper for each day, for whoever has practised enough to have weak points. */
export function memberDailyExams(
  userId: string,
  limit: number,
): (MemberExam & { knowledge_points: string[] })[] {
  // Worked out once for the whole list, so each day shows the same three points, while memberPaper
  // looks at the weak points of its own day.
  const weak = weakPoints(userId).map(({ label }) => label)
  if (!weak.length) return []
  return Array.from({ length: Math.min(limit, MEMBER_DAYS) }, (_, days) => {
    const exam_date = dayBefore(days)
    return {
      id: `md-${userId}-${exam_date}`,
      title: memberTitle(exam_date),
      exam_date,
      knowledge_points: weak.slice(0, 3),
    }
  })
}

/**
 * Counts today, so the list reaches nine days back; older ones open through paperById.
 */
const DAILY_DAYS = 10

/** The public papers that somebody finds, the newest first. */
export const papersFor = (userId: string): Paper[] => [
  ...Array.from({ length: DAILY_DAYS }, (_, days) => practiceOfDay(dayBefore(days))),
  ...memberDailyExams(userId, 7).map(({ exam_date }) => memberPaper(userId, exam_date!)),
  ...FIXED,
  ...chapters,
]

/**
 * Checks the shape only; "2025-13-01" passes here and is turned away by the Date.parse test in
 * paperById.
 */
const DATE = /^\d{4}-\d\d-\d\d$/

/** A public paper by its id; those of earlier days can still be opened. */
export function paperById(id: string, userId: string): Paper | undefined {
  const date = id.slice(-10)
  // Tomorrow's paper cannot be opened early: its date parses to a moment still to come.
  if (DATE.test(date) && !Number.isNaN(Date.parse(date)) && Date.parse(date) <= Date.now()) {
    if (id === `daily-${date}`) return practiceOfDay(date)
    // The id must hold the asking person's own userId. Somebody else's member paper falls through
    // to the fixed papers, where no id matches, and gives undefined.
    if (id === `md-${userId}-${date}`) return memberPaper(userId, date)
  }
  return [...FIXED, ...chapters].find((one) => one.id === id)
}

/*
 * Describes each list of public papers and decides what belongs in it. The records of
 * EXAM_LIST_HEROES pair the words a list shows with a `holds` test, and listingChips runs those
 * same tests over the loaded papers to count each choice. A chip's number and its list therefore
 * agree as long as both go through `holds`.
 */
import type { ExamPaper } from '@/api/exam'
import { isDailyExam, isFreeExam, isMemberDailyExam, isTimedExam } from '../hub/paperKinds'
import type { ExamFilter } from '../hub/tabs'

interface Listing {
  icon: string
  title: string
  subtitle: string
  description: string
  tips: string[]
  /**
   * Serves as a filter callback, so only truthiness matters: a paper whose flag is undefined is
   * left out, just like one with false.
   */
  holds: (paper: ExamPaper) => unknown
  /** Said when it holds nothing. */
  empty: string
  hint?: string
}

/** The lists of public papers, by what they hold. */
export const EXAM_LIST_HEROES: Record<ExamFilter, Listing> = {
  all: {
    icon: '📋',
    title: '试卷',
    subtitle: '覆盖各科目的公共练习卷',
    description: '汇集各科目公共练习卷，挑一套即可开始训练。',
    tips: ['多科目覆盖', '边练边看解析', '记录每次成绩'],
    holds: () => true,
    empty: '暂无试卷',
  },
  free: {
    icon: '📋',
    title: '免费试卷',
    subtitle: '免费公共卷，随时开练',
    description: '全部免费开放，登录即可无限畅练，适合打基础。',
    tips: ['完全免费', '即点即练', '入门首选'],
    holds: isFreeExam,
    empty: '暂无免费试卷',
  },
  paid: {
    icon: '💳',
    title: '付费试卷',
    subtitle: '精选付费卷，会员免费畅做',
    description: '专家精选的高质量付费卷，开通会员即可免费畅做。',
    tips: ['专家精选', '会员免费', '也可单卷购买'],
    // Reads the plain flag, so a paper that lacks it is not counted as paid.
    holds: (paper) => paper.is_paid_exam,
    empty: '暂无付费试卷',
  },
  favorite: {
    icon: '⭐',
    title: '试卷收藏',
    subtitle: '你收藏的试卷，一处直达',
    description: '你收藏的试卷都在这里，随时回来复习巩固。',
    tips: ['一处直达', '随时复习', '点 ☆ 收藏'],
    holds: (paper) => paper.is_favorited,
    empty: '还没有收藏的试卷',
    hint: '点击试卷右上角的 ☆ 即可收藏',
  },
  daily: {
    icon: '📅',
    title: '每日精练',
    subtitle: '每天一份 AI 帮练卷',
    description: '每天由 AI 生成一份练习卷，坚持打卡稳步提升。',
    tips: ['每日更新', 'AI 出题', '坚持打卡'],
    holds: isDailyExam,
    empty: '今日暂无每日练习试卷',
    hint: '每日由 AI 定时生成一份练习卷，稍后再来看看',
  },
  member: {
    icon: '👑',
    title: '会员每日一练',
    subtitle: '按你的画像每日定制',
    description: '会员专属：每天 AI 依据你的能力画像短板定制一份练习，精准查漏补缺。',
    tips: ['画像定制', '每日更新', '会员专属'],
    holds: isMemberDailyExam,
    empty: '今日专属试卷生成中',
    hint: '会员专属：每天由 AI 依据你的能力画像短板定制一份练习，生成后会在此展示并推送通知',
  },
  timed: {
    icon: '⏱',
    title: '限时试卷',
    subtitle: '限时模拟真实考场节奏',
    description: '开启倒计时，模拟真实考场节奏，锻炼答题速度与心态。',
    tips: ['真实计时', '考场节奏', '训练手感'],
    holds: isTimedExam,
    empty: '暂无限时试卷',
    hint: '运营上架限时卷后即可在此开练，先去练练其他试卷吧',
  },
}

/**
 * The order here is the order of the chips. "all" and "timed" have a record above but no chip. The
 * member chip is dropped only when the user is no member and its count is 0; the other four stay
 * even at 0.
 */
const CHIPS: [ExamFilter, string][] = [
  ['paid', '付费'],
  ['daily', '每日'],
  ['member', '会员专属'],
  ['free', '免费'],
  ['favorite', '收藏'],
]

/** What the list can be narrowed to, with how many papers each choice holds. */
export const listingChips = (papers: ExamPaper[], isMember: boolean) =>
  CHIPS.map(([key, label]) => ({
    key,
    label,
    count: papers.filter(EXAM_LIST_HEROES[key].holds).length,
  })).filter(({ key, count }) => key !== 'member' || isMember || count)

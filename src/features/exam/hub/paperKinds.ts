import type { ExamPaper } from '@/api/exam'

/** A paper that the AI makes for a day. */
export const isDailyExam = ({ source, job_date, title = '', tags }: ExamPaper) =>
  source === 'ai_practice' ||
  Boolean(job_date) ||
  /^AI帮练|每日精[炼练]/.test(title) ||
  Boolean(tags?.includes('AI帮练'))

/** The paper of a member's day. */
export const isMemberDailyExam = ({ source, tags }: ExamPaper) =>
  source === 'member_daily_exam' || Boolean(tags?.includes('会员每日试卷'))

export const isTimedExam = ({ time_limit_minutes = 0, time_limit_seconds = 0 }: ExamPaper) =>
  time_limit_minutes > 0 || time_limit_seconds > 0

export const isFreeExam = (paper: ExamPaper) =>
  !paper.is_paid_exam && !isDailyExam(paper) && !isMemberDailyExam(paper)

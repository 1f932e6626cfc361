import type { ConsultationRecord } from './record'

const withStatus = (records: ConsultationRecord[], ...status: string[]) =>
  records.filter((record) => status.includes(record.status)).length

/** The mean of the AI's scores in whole points, null without any. */
export function averageScore(records: readonly Pick<ConsultationRecord, 'ai_score'>[]) {
  const scores = records.flatMap(({ ai_score }) => (ai_score == null ? [] : Number(ai_score)))
  return scores.length ? Math.round(scores.reduce((sum, score) => sum + score, 0) / scores.length) : null
}

function tipOf(total: number, inProgress: number, average: number | null) {
  if (!total) return '还没有场景记录'
  if (inProgress) return `还有 ${inProgress} 次对话进行中`
  if (average === null) return '继续训练，精进临床对话能力'
  return average >= 90 ? '表现优秀，再接再厉 👏' : `当前 AI 平均分 ${average}，再接再厉`
}

/** How somebody is doing, over the records of the hub. */
export function recordsSummary(records: ConsultationRecord[]) {
  const total = records.length
  const inProgress = withStatus(records, 'in_progress')
  const avgScore = averageScore(records)
  return {
    total,
    ended: withStatus(records, 'ended', 'auto_ended'),
    inProgress,
    avgScore,
    tip: tipOf(total, inProgress, avgScore),
  }
}

/** The history counts "completed" as ended, and the total is the server's where it tells one. */
export const historySummary = (records: ConsultationRecord[], total: number) => ({
  total: total || records.length,
  ended: withStatus(records, 'ended', 'completed', 'auto_ended'),
  inProgress: withStatus(records, 'in_progress'),
  average: averageScore(records),
})

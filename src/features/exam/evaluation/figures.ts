import type { AnswerDetail, PaperResult } from '@/api/exam'
import { SUBJECTIVE_TYPES } from '@/lib/questionAnswers'
import { wholePoints } from '@/lib/scores'
import { typeOf } from '../question/model'

/** What was right and wrong in a paper. The accuracy looks at the questions that have a key. */
export function countAnswers(details: AnswerDetail[]) {
  const keyed = details.filter((one) => !SUBJECTIVE_TYPES.has(typeOf(one)))
  const right = (list: AnswerDetail[]) => list.filter(({ is_correct }) => is_correct === true).length
  return {
    right: right(details),
    wrong: details.filter(({ is_correct }) => is_correct === false).length,
    written: details.length - keyed.length,
    keyed: keyed.length,
    accuracy: Math.round((100 * right(keyed)) / (keyed.length || 1)),
  }
}

/** Average and best score of several papers, or "--". */
export function summarise(papers: PaperResult[]) {
  const scores = papers.map(({ score }) => Number(score ?? 0)).filter((score) => !Number.isNaN(score))
  if (!scores.length) return { average: '--', best: '--' }
  const sum = scores.reduce((total, score) => total + score, 0)
  return { average: Math.round(sum / scores.length), best: wholePoints(Math.max(...scores)) }
}

/*
 * Draws up a diagnosis of somebody's clinical thinking from their scored works and their answers
 * to questions. The latest works are reduced to sides and sorted by score. The low sides become
 * weaknesses with evidence, and together with a weak knowledge point and an untried scenario they
 * lead to the recommendations.
 */
import type { ClinicalThinking } from '@/api/competence'
import { OTHER_SIDE, SIDES } from '../seed/thinkingAdvice'
import { SCENARIOS } from '../simulator/scenarios'
import { weakPoints } from './answers'
import { sidesOf, worksOf } from './competence'

/** Fewer works than this say little. */
const ENOUGH = 5
const SOUND = 80

/** What somebody's evaluations show of how they think; every weakness comes with the work that shows it. */
export function diagnose(userId: string): ClinicalThinking {
  const works = worksOf(userId)
  // worksOf gives the latest first, so these are the 20 newest; untried scenarios are judged by
  // all works instead.
  const sides = sidesOf(works.slice(0, 20)).toSorted((one, other) => one.score - other.score)
  const weak = sides.filter(({ score }) => score < SOUND).slice(0, 3)
  const [worst, best] = [sides[0], sides.at(-1)]
  const untried = SCENARIOS.filter(({ key }) => !works.some(({ type }) => type === key))
  const [point] = weakPoints(userId)

  // At most four: two sides, one knowledge point and one scenario. The weakest side alone gets
  // high priority.
  const recommendations = [
    ...weak.slice(0, 2).map(({ key, name }, index) => ({
      priority: index ? 'medium' : 'high',
      title: `补强${name}`,
      detail: (SIDES[key] ?? OTHER_SIDE).advice,
    })),
    ...(point
      ? [
          {
            priority: 'medium',
            title: `巩固「${point.label}」`,
            detail: `${point.attempts} 题中答对 ${point.correct} 题，在标签刷题里集中练一轮。`,
          },
        ]
      : []),
    ...untried
      .slice(0, 1)
      .map(({ name, why }) => ({ priority: 'low', title: `试一次「${name}」`, detail: `${why}。` })),
  ]
  return {
    summary:
      worst && best && worst !== best
        ? `看了您最近的 ${Math.min(works.length, 20)} 次训练：${best.name}最稳，平均 ${best.score} 分；${worst.name}最需要补，平均 ${worst.score} 分。${
            weak.length ? '下面几处最值得先补。' : '各方面都比较均衡，可以挑战更难的病例。'
          }`
        : '训练还不多，多完成几次带评价的训练后，诊断会更准确。',
    weak_points: weak.map(({ key, name, score, from }) => {
      // The lowest score on this side serves as evidence. sidesOf never makes a side without an
      // entry, so there is a first one.
      const { work, side } = from.toSorted((one, other) => one.side.score - other.side.score)[0]!
      return {
        title: `${name}不足`,
        evidence: `${from.length} 次评价平均 ${score} 分；「${work.title}」只有 ${side.score} 分${side.comment ? `：${side.comment}` : '。'}`,
        impact: (SIDES[key] ?? OTHER_SIDE).impact,
      }
    }),
    recommendations,
    next_focus: [...weak.map(({ name }) => name), ...(point ? [point.label] : [])].slice(0, 4),
    source: works.length < ENOUGH ? 'fallback' : 'ai',
  }
}

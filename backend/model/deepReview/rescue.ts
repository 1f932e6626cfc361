/*
 * Replays the orders of an emergency through `attend` and reviews them against the case's list of
 * orders. Guided lines take part in the replay but are left out of the review, so positions such
 * as `first` and `after` count only the trainee's own turns. The turning order gets special
 * treatment throughout: its own praise, the first place among the gaps, and a remark when it comes
 * late.
 */
import { attend } from '../../simulator/rescue'
import { AMOUNT, DRUGS } from '../../simulator/scoreRescue'
import { caseOf, linesOf, patientOf, type Consultation } from '../consultations'
import { credit, type Reading, type Turn } from './reading'
import { reasonToOrder } from './reasons'

/** Orders in an emergency: what came, when, and what it did to the patient. */
export function readRescue(one: Consultation): Reading {
  const file = caseOf(one)
  const { orders, turning } = file.rescue
  const lines = linesOf(one)
  const said = lines.map(({ content }) => content)
  // Filtering must wait until after the replay, because `index` has to match both `lines` and
  // `said`.
  const own = attend(file, patientOf(one), said).flatMap((turn, index) =>
    lines[index]?.guided ? [] : [{ ...turn, line: said[index] ?? '' }],
  )
  const labels = orders.map(([label]) => label)
  const told = own.flatMap((turn) => turn.told)
  // Stays -1 when the turning order was never given, which the habits treat like a late one.
  const first = own.findIndex((turn) => turn.told.includes(turning))
  /** What turns it belongs at the very beginning, everything else after the orders that come before it. */
  function momentOf(order: string) {
    if (order === turning) return 0
    // With orders A, B, C, where A came in turn 0 and B in turn 3, a missing C is placed after
    // turn 3. A missing first order has nothing before it and falls back to 0.
    const before = labels.slice(0, labels.indexOf(order))
    return Math.max(
      0,
      own.findLastIndex((turn) => turn.told.some((label) => before.includes(label))),
    )
  }
  const vague = (turn: (typeof own)[number]) =>
    turn.told.some((label) => DRUGS.test(label)) && !AMOUNT.test(turn.line)

  const turns = own.map((turn, index): Turn => ({
    line: turn.line,
    good: [
      ...credit(
        '下达了',
        turn.told.map((label) => ({ label })),
      ),
      ...(index === first ? ['这是让病情转过来的一步'] : []),
    ],
    improve: [
      ...turn.refused.map((label) => `「${label}」会伤害病人，护士没有执行`),
      ...(vague(turn) ? ['没有说剂量或流量，护士得再问一遍'] : []),
      ...(turn.told.length || turn.refused.length ? [] : ['这句没有新的医嘱，病人还在等']),
    ],
  }))
  return {
    turns,
    verb: '下达',
    points: '关键医嘱',
    total: labels.length,
    gaps: labels
      .filter((label) => !told.includes(label))
      .sort((one, other) => Number(other === turning) - Number(one === turning))
      .map((label) => ({
        label,
        why: reasonToOrder(label),
        after: momentOf(label),
      })),
    suggestions: [
      '每下一条医嘱，请护士复述一遍再执行',
      '每做完一步看一眼监护仪，再决定下一步',
      '抢救结束后六小时内补记口头医嘱',
    ],
    comparison: [
      `标准的处置是：${labels.join(' → ')}，其中最要紧的是${turning}。`,
      told.length ? `你下达的是：${told.join(' → ')}。` : '这次没有下达关键医嘱。',
      first > 1 ? `说到第 ${first + 1} 句才${turning}，等待时病情在恶化。` : '',
    ].join(''),
    habits: [
      ...(first < 0 || first > 1 ? ['先做最要紧的一步'] : []),
      ...(own.some(vague) ? ['医嘱说清剂量'] : []),
    ],
  }
}

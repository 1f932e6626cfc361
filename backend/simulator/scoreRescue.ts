/*
 * Scores spoken orders in an emergency. The lines are replayed through attend, guided ones are
 * dropped, and the rest is judged by which orders came, how early the decisive one was, and
 * whether drugs had an amount. Each harmful order that was refused is handed to reported as a
 * failing, which caps the total at 59.
 */
import { listed, share, type Encounter, type EvaluationData } from './marks'
import { attend } from './rescue'
import { reported, type Judged } from './scoreParts'

/**
 * Picks the order labels that need an amount; a label that doesn't match is left out of the dose
 * check.
 */
export const DRUGS = /补液|糖|肾上腺素|抗心律|升压|抑酸|激素|除颤|吸氧/
/**
 * A digit anywhere in the line will do, or a Chinese numeral right before a unit, as in 两支.
 */
export const AMOUNT = /\d|[一二两三五十半]+(支|毫升|毫克|单位|升|片|焦)/

/** Orders in an emergency: which came, how soon, how clearly, and whether any would have done harm. */
export function scoreRescue({ file, patient, lines }: Encounter): EvaluationData {
  const { orders, turning } = file.rescue
  const turns = attend(
    file,
    patient,
    lines.map(({ content }) => content),
  )
  // Each turn takes its line along, because positions no longer match once guided turns are gone.
  const own = turns.flatMap((turn, index) => (lines[index]?.guided ? [] : [{ ...turn, line: lines[index] }]))
  const told = own.flatMap(({ told }) => told)
  const missed = orders.map(([label]) => label).filter((label) => !told.includes(label))
  const refused = [...new Set(own.flatMap(({ refused }) => refused))]
  const covered = share(told.length, orders.length)
  const first = own.findIndex(({ told }) => told.includes(turning))
  const late = first < 0 ? own.length : first
  // One entry for each drug order. The whole line is tested, so a single amount covers every drug
  // ordered in that line.
  const drugs = own.flatMap(({ told, line }) =>
    told.filter((label) => DRUGS.test(label)).map(() => AMOUNT.test(line?.content ?? '')),
  )
  const exact = share(drugs.filter(Boolean).length, drugs.length)
  // Reaches 1 at three orders, so one perfectly worded order can't earn full marks for wording.
  const begun = Math.min(1, told.length / 3)

  // For the timing, the first two lines cost nothing: the decisive order in the fifth line gives
  // 100 - 3 × 15 = 55. If it never comes, at most 20 remain.
  const sides: Record<string, Judged> = {
    information_completeness: {
      name: '医嘱完整性',
      weight: 0.45,
      score: 100 * covered,
      good: told.length ? [missed.length ? `下达了${listed(told)}` : '该下的医嘱都下达了'] : [],
      missing: missed.length ? [[`没有下达${listed(missed)}`, `补上${listed(missed)}`]] : [],
    },
    logical_flow: {
      name: '处置时机',
      weight: 0.25,
      score: first < 0 ? 20 * begun : 100 - Math.max(0, late - 1) * 15,
      ...(first < 0
        ? { missing: [[`最要紧的${turning}一直没有做`, `先做最要紧的：${turning}`]] }
        : late < 3
          ? { good: [`第一时间做了${turning}`] }
          : { missing: [[`说到第 ${late + 1} 句才${turning}`, `再早一点${turning}，等待时病情在恶化`]] }),
    },
    communication: {
      name: '口头医嘱',
      weight: 0.3,
      score: begun * (55 + 45 * exact) * (own.some(({ rude }) => rude) ? 0.5 : 1),
      ...(!drugs.length
        ? {}
        : exact >= 0.5
          ? { good: ['医嘱有剂量，护士能直接执行'] }
          : { missing: [['用药没有说剂量', '口头医嘱要说清药名、剂量和用法']] }),
    },
  }
  return reported(
    sides,
    refused.map((label) => ({
      why: `严重错误：下了会伤害病人的医嘱（${label}），护士没有执行`,
      advice: '',
    })),
  )
}

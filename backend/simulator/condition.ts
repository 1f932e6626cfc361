import type { CaseFile, Findings, Moment, Patient, Sight } from './case'
import { bodyOf } from './catalogue'
import { isAnalyte, rangeOf } from './labs'

/** The findings as they are at one moment, in place of those of the first day. */
export const overlaid = (file: CaseFile, { physical, lab, imaging }: Partial<Findings>): CaseFile => ({
  ...file,
  findings: {
    ...file.findings,
    physical: { ...file.findings.physical, ...physical },
    lab: { ...file.findings.lab, ...lab },
    imaging: { ...file.findings.imaging, ...imaging },
  },
})

const rateOf = (text: string) => Number(/(\d+) 次\/分/.exec(text)?.[1] ?? 0)

/** The same heart, beating faster or slower. */
function tracingAt(file: CaseFile, pulse: number): Record<string, Sight> {
  const own = file.findings.imaging.心电图
  if (!own) return {}
  const faster = pulse - rateOf(bodyOf(file, '脉搏'))
  const value = own.value
    .replace(/(\d+)(?= 次\/分)/, (rate) => String(Number(rate) + faster))
    .replace(/窦性(心律|心动过速|心动过缓)/, pulse > 100 ? '窦性心动过速' : '窦性心律')
  return { 心电图: { ...own, value } }
}

/** A small child's heart and breath are faster, its pressure lower. */
const small = (moment: Moment): Moment => ({
  ...moment,
  pulse: Math.round(moment.pulse * 1.25),
  breaths: Math.round(moment.breaths * 1.35),
  pressure: [Math.round(moment.pressure[0] * 0.8), Math.round(moment.pressure[1] * 0.8)],
})

/** Somebody left without help gets worse from turn to turn; a heart that stands still can't. */
export function sinking(moment: Moment, turns: number): Moment {
  const { pulse, breaths, oxygen, lab, pressure } = moment
  if (!pulse || !turns) return moment
  const [systolic, diastolic] = pressure
  const low = systolic < 110
  return {
    ...moment,
    pulse: pulse + 3 * turns,
    breaths: breaths + turns,
    oxygen: oxygen - turns,
    ...(low ? { pressure: [systolic - 3 * turns, diastolic - 2 * turns] } : {}),
    ...(lab?.GLU ? { lab: { ...lab, GLU: Number((Number(lab.GLU) - 0.1 * turns).toFixed(1)) } } : {}),
  }
}

/** Somebody who is being helped recovers from turn to turn towards the next moment. */
export function rising(moment: Moment, next: Moment, share: number): Moment {
  const on = (from: number, to: number) => Math.round(from + (to - from) * share)
  const [from, to] = [Number(moment.lab?.GLU), Number(next.lab?.GLU)]
  return {
    ...moment,
    pulse: on(moment.pulse, next.pulse),
    breaths: on(moment.breaths, next.breaths),
    oxygen: on(moment.oxygen, next.oxygen),
    pressure: [on(moment.pressure[0], next.pressure[0]), on(moment.pressure[1], next.pressure[1])],
    ...(to ? { lab: { ...moment.lab, GLU: Number((from + (to - from) * share).toFixed(1)) } } : {}),
  }
}

/** The case as monitor, examination and laboratory show it at this moment of an emergency. */
export function during(file: CaseFile, moment: Moment, onOxygen: boolean): CaseFile {
  const now = file.child ? small(moment) : moment
  const { pulse, breaths, pressure, lab, tracing } = now
  const { finds = {} } = file.rescue
  const usual = bodyOf(file, '脉搏')
  const [, rhythm = '律齐'] = /，(.*)/.exec(usual) ?? []
  const heart = file.findings.physical.心脏听诊?.replace(
    /心率 (\d+)/,
    (_, rate) => `心率 ${Number(rate) + pulse - rateOf(usual)}`,
  )
  return overlaid(file, {
    physical: {
      ...finds.physical,
      ...(heart ? { 心脏听诊: heart } : {}),
      体温: `${now.temperature.toFixed(1)}℃`,
      脉搏: pulse
        ? `${pulse} 次/分，${pulse > 115 && rhythm === '律齐' ? '细弱' : rhythm}`
        : '未触及大动脉搏动',
      呼吸: breaths ? `${breaths} 次/分` : '无自主呼吸',
      血压: pulse ? `${pressure.join('/')} mmHg` : '测不出',
      指脉氧饱和度: pulse ? `${now.oxygen}%（${onOxygen ? '吸氧中' : '未吸氧'}）` : '测不出',
      意识与定向: now.mind,
      一般情况: now.look,
      ...(now.pupils ? { 瞳孔: now.pupils } : {}),
      ...(pulse ? {} : { 心脏听诊: '心音消失', 肺部听诊: '仅闻及球囊通气音' }),
    },
    lab: { ...finds.lab, ...lab },
    imaging: { ...finds.imaging, ...(tracing ? { 心电图: tracing } : tracingAt(file, pulse)) },
  })
}

/** The case as it is when the doctor comes running. */
export const atFirst = (file: CaseFile) => during(file, file.rescue.moments[0], false)

const READINGS: Record<string, (file: CaseFile) => string> = {
  体温: (file) => bodyOf(file, '体温'),
  血压: (file) => bodyOf(file, '血压').replace(/ mmHg.*/, ''),
  心率: (file) => bodyOf(file, '脉搏').replace(/ 次\/分.*/, ''),
  呼吸: (file) => bodyOf(file, '呼吸').replace(/ 次\/分.*/, ''),
  血氧: (file) => bodyOf(file, '指脉氧饱和度').replace(/（.*/, ''),
  血糖: (file) => Number(file.findings.lab.GLU).toFixed(1),
}

/** Fills "{血压}" and the like with what the monitor shows. */
export const read = (text: string, now: CaseFile) =>
  text.replace(/\{(.+?)\}/g, (whole, name: string) => READINGS[name]?.(now) ?? whole)

/** What takes weeks to come back, and what never does. */
const SLOW: ReadonlySet<string> = new Set(
  'HGB MCV FER ALB HBA1C CHOL LDL TG UA TSH FT3 FT4 ESR PLT GGT BNP CREA EOS DD'.split(' '),
)
const FOR_GOOD: ReadonlySet<string> = new Set(
  'RF CCP CPEP 乙肝表面抗原 碳13呼气试验 γ-干扰素释放试验 吸入及食物过敏原 血型 身高体重'.split(' '),
)

/** The case on the day of going home: values follow the treatment. */
export function recovered(file: CaseFile, patient: Patient): CaseFile {
  const { findings, treated } = file
  const stays = (item: string) => FOR_GOOD.has(item) || Boolean(treated.lasting?.split(' ').includes(item))
  const lab = Object.entries(findings.lab).flatMap(([id, value]): Array<[string, number | string]> => {
    if (stays(id)) return [[id, value]]
    if (!isAnalyte(id) || typeof value !== 'number') return []
    const [low, high] = rangeOf(id, patient)
    const limit = value > high ? high : value < low ? low : value
    const within = (high - low) * (value > high ? -0.08 : value < low ? 0.08 : 0)
    return [[id, SLOW.has(id) ? limit + (value - limit) * 0.45 : limit + within]]
  })
  const kept = <T>(found: Record<string, T>) => Object.entries(found).filter(([item]) => stays(item))
  const seen = Object.entries(treated.imaging ?? {}).map(([item, value]): [string, Sight] => [
    item,
    { value },
  ])
  return {
    ...file,
    findings: {
      normal: findings.normal ?? [],
      physical: { ...Object.fromEntries(kept(findings.physical)), ...treated.physical },
      lab: { ...Object.fromEntries(lab), ...treated.lab },
      imaging: Object.fromEntries([...kept(findings.imaging), ...seen]),
    },
  }
}

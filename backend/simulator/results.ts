import type { Abnormal, CaseFile, ExamType, Patient, Sight } from './case'
import { bodyOf, HEALTHY_SIGHTS, isHealthy } from './catalogue'
import { hash } from './dice'
import { ANALYTES, isAnalyte, PANELS, rangeOf, SIGNS, type AnalyteId, type SignId } from './labs'
import { named, type Named } from './naming'
import { pictureAddress } from './pictures'

/** One line of a result card. */
export interface Finding {
  name: string
  value: string
  unit?: string
  ref_range?: string
  abnormal?: Abnormal
  impression?: string
  images?: string[]
}

export interface ExamMessage {
  sender: 'system'
  kind: 'physical_exam' | 'lab' | 'imaging'
  content: string
  timestamp: string
  /** `ordered` are the items asked for, by the catalogue's names where it has them; a panel brings further lines. */
  payload: { type: ExamType; items: Finding[]; ordered: string[]; summary?: string }
}

const ONLY: Record<string, '男' | '女'> = {
  妇科检查: '女',
  妇科超声: '女',
  '血β-HCG': '女',
  尿妊娠试验: '女',
  外生殖器: '男',
  前列腺特异性抗原: '男',
}

/** An order that this case knows nothing about is neither normal nor abnormal. */
const unknown = (name: string): Finding => ({
  name,
  value: '本病例没有这项结果，请从清单中选择相近的项目',
})

const physical = (file: CaseFile, name: string): Finding => ({
  name,
  value: bodyOf(file, name),
  abnormal: isHealthy(file, name) ? 'normal' : 'abnormal',
})

/** A healthy value, somewhere in the middle of the range and always the same for one patient. */
function usual(id: AnalyteId, patient: Patient) {
  const [low, high] = rangeOf(id, patient)
  return low + (high - low) * (0.25 + (hash(`${patient.id}:${id}`) % 400) / 1000)
}

function measured(file: CaseFile, patient: Patient, id: AnalyteId): number {
  const own = file.findings.lab[id]
  if (typeof own === 'number') return own
  // The white cells add up to a hundred.
  if (id === 'LYMPH') return Math.max(4, 94 - measured(file, patient, 'NEUT'))
  if (id === 'PO2') {
    const saturation = Number.parseInt(file.findings.physical.指脉氧饱和度 ?? '') / 100
    // The binding curve of haemoglobin, so that the finger clip and the blood agree.
    if (saturation) return 27 * (saturation / (1 - saturation)) ** (1 / 2.7)
  }
  return usual(id, patient)
}

function analysed(file: CaseFile, patient: Patient, id: AnalyteId | SignId, name?: string): Finding {
  if (!isAnalyte(id)) {
    const normal = SIGNS[id]
    const value = String(file.findings.lab[id] ?? normal)
    return { name: name ?? id, value, ref_range: normal, abnormal: value === normal ? 'normal' : 'abnormal' }
  }
  const { digits, unit, name: own } = ANALYTES[id]
  const [low, high] = rangeOf(id, patient)
  const value = Number(measured(file, patient, id).toFixed(digits))
  return {
    name: name ?? own,
    value: value.toFixed(digits),
    ...(unit ? { unit } : {}),
    ref_range: low === 0 ? `<${high}` : `${low}～${high}`,
    abnormal: value > high ? 'high' : value < low ? 'low' : 'normal',
  }
}

function lab(file: CaseFile, patient: Patient, { item, value }: Named): Finding[] {
  if (value) return [analysed(file, patient, value)]
  const panel = PANELS[item] ?? []
  const [only, ...others] = panel
  if (only && !others.length) return [analysed(file, patient, only, item)]
  const rows = panel.map((id) => analysed(file, patient, id))
  const off = rows.filter((row) => row.abnormal !== 'normal').length
  const sum = off ? `${off} 项异常` : '未见异常'
  // The first line carries the order's own name, so that the order sheet finds it again.
  return [{ name: item, value: sum, abnormal: off ? 'abnormal' : 'normal' }, ...rows]
}

/** A tracing without any disease of the heart still shows how fast it beats. */
function rhythm(file: CaseFile, sight: Sight): Sight {
  const rate = Number.parseInt(bodyOf(file, '脉搏'))
  const rhythm = rate > 100 && !file.child ? '窦性心动过速' : rate < 60 ? '窦性心动过缓' : '窦性心律'
  const value = `${rhythm}，心率 ${rate} 次/分，各导联 ST-T 未见异常改变。`
  return rhythm === '窦性心律'
    ? { ...sight, value }
    : { ...sight, value, impression: `${rhythm}。`, normal: false }
}

function imaging(file: CaseFile, item: string): Finding {
  const heart = item === '心电图' || item === '动态心电图'
  const healthy = HEALTHY_SIGHTS[item]
  const own = file.findings.imaging[item] ?? (heart ? file.findings.imaging.心电图 : undefined)
  const sight = own ?? (healthy && item === '心电图' ? rhythm(file, healthy) : healthy)
  if (!sight) return unknown(item)
  return {
    name: item,
    value: sight.value,
    ...(sight.impression ? { impression: sight.impression } : {}),
    ...(sight.picture ? { images: [pictureAddress(sight.picture)] } : {}),
    abnormal: sight.normal ? 'normal' : 'abnormal',
  }
}

const MARKS: Partial<Record<Abnormal, string>> = { high: ' ↑', low: ' ↓' }
const told = ({ name, value, unit, abnormal, impression }: Finding) =>
  `${name}：${value}${unit ? ` ${unit}` : ''}${(abnormal && MARKS[abnormal]) ?? ''}${impression ? ` 印象：${impression}` : ''}`

const TITLES = { physical: '体格检查', lab: '检验结果', imaging: '检查结果' } as const

/** Every item once; a value that a panel of the same order brings anyway isn't measured twice. */
function once(orders: readonly Named[]) {
  const whole = new Set(orders.flatMap(({ item, value }) => (value ? [] : [item])))
  return orders.filter(
    ({ item, value }, index) =>
      !(value && whole.has(item)) &&
      orders.findIndex((one) => one.item === item && one.value === value) === index,
  )
}

/** Carries out an order and reports as the ward would. */
export function examine(
  file: CaseFile,
  patient: Patient,
  type: ExamType,
  names: readonly string[],
  timestamp: string,
): ExamMessage {
  const known = names.flatMap((name) => named(type, name))
  const strange = names.filter((name) => !named(type, name).length)
  const results = once(known).map((one): Finding[] => {
    const only = ONLY[one.item]
    if (only && only !== patient.gender) return [{ name: one.item, value: '不适用于该患者' }]
    if (one.type === 'lab') return lab(file, patient, one)
    return [one.type === 'physical' ? physical(file, one.item) : imaging(file, one.item)]
  })
  const items = [...results.flat(), ...strange.map(unknown)]
  const values = items.filter(({ ref_range }) => ref_range)
  const off = values.filter(({ abnormal }) => abnormal !== 'normal').length
  const summary = off ? `${off} 项超出参考范围，请结合病史判断。` : '各项均在参考范围内。'
  return {
    sender: 'system',
    kind: type === 'physical' ? 'physical_exam' : type,
    content: `${TITLES[type]}\n${items.map(told).join('\n')}`,
    timestamp,
    payload: {
      type,
      items,
      ordered: [...results.flatMap(([first]) => first?.name ?? []), ...strange],
      ...(type === 'lab' && values.length ? { summary } : {}),
    },
  }
}

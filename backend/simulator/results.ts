import type { Abnormal, CaseFile, ExamType, Patient, Sight } from './case'
import { bodyOf, EXAM_CATALOGUE, healthyBody, HEALTHY_SIGHTS } from './catalogue'
import { hash } from './dice'
import { ANALYTES, isAnalyte, PANELS, rangeOf, SIGNS, type AnalyteId, type SignId } from './labs'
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
  /** `ordered` are the names as the doctor wrote them; a panel brings further lines. */
  payload: { type: ExamType; items: Finding[]; ordered: string[]; summary?: string }
}

const ALIASES: Record<string, string> = {
  胸片: '胸部X线',
  胸部平片: '胸部X线',
  心电: '心电图',
  ECG: '心电图',
  头部CT: '头颅CT',
  脑CT: '头颅CT',
  肺CT: '胸部CT',
  腹部B超: '腹部超声',
  腹部彩超: '腹部超声',
  妇科B超: '妇科超声',
  阴道超声: '妇科超声',
  心脏彩超: '心脏超声',
  超声心动图: '心脏超声',
  腹平片: '腹部立位平片',
  CRP: 'C反应蛋白',
  PCT: '降钙素原',
  血糖: '空腹血糖',
  随机血糖: '空腹血糖',
  HCG: '血β-HCG',
  大便常规: '粪便常规+隐血',
  粪便常规: '粪便常规+隐血',
  便常规: '粪便常规+隐血',
  隐血: '粪便常规+隐血',
  肝功: '肝功能',
  肾功: '肾功能',
  甲功: '甲状腺功能',
  BNP: 'B型钠尿肽',
  血淀粉酶: '胰酶',
  巴宾斯基征: '病理征',
  心肌酶: '心肌酶谱',
  心率: '脉搏',
  体温测量: '体温',
  血氧: '指脉氧饱和度',
  肺听诊: '肺部听诊',
  听诊肺部: '肺部听诊',
  压痛: '腹部压痛',
  反跳痛: '反跳痛与肌紧张',
}

const ONLY: Record<string, '男' | '女'> = {
  妇科检查: '女',
  妇科超声: '女',
  '血β-HCG': '女',
  尿妊娠试验: '女',
  外生殖器: '男',
  前列腺特异性抗原: '男',
}

/** The catalogue's name for what was ordered, also when it was typed by hand. */
export function catalogued(type: ExamType, name: string) {
  const known = EXAM_CATALOGUE[type].flatMap(({ items }) => items)
  const wanted = name.replace(/\s/g, '')
  if (known.includes(wanted)) return wanted
  const alias = Object.keys(ALIASES).find((one) => one.toUpperCase() === wanted.toUpperCase())
  const named = alias ? ALIASES[alias] : undefined
  if (named && known.includes(named)) return named
  return known.find((one) => wanted.length > 2 && (one.includes(wanted) || wanted.includes(one))) ?? null
}

const PLAUSIBLE: Record<ExamType, RegExp> = {
  physical: /[征诊试查触听叩视]|反射|活动|压痛|测量|血压|体温|检/,
  lab: /[酶素酸碱因抗原体蛋白]|计数|测定|培养|检|功能|DNA|RNA|基因|血|尿|试验/,
  imaging: /CT|MR|X线|超|镜|造影|核磁|图|片|PET|扫描|检/i,
}
const unknown = (type: ExamType, name: string): Finding =>
  PLAUSIBLE[type].test(name)
    ? { name, value: type === 'lab' ? '在参考范围内' : '未见明显异常', abnormal: 'normal' }
    : { name, value: '未找到该项目，请核对名称后重新开单', abnormal: 'normal' }

function physical(file: CaseFile, name: string): Finding {
  const item = catalogued('physical', name)
  if (!item) return unknown('physical', name)
  const found = file.findings.physical[item]
  return { name, value: found ?? healthyBody(file, item), abnormal: found ? 'abnormal' : 'normal' }
}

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

function lab(file: CaseFile, patient: Patient, name: string): Finding[] {
  const item = catalogued('lab', name)
  const single = (Object.keys(ANALYTES) as AnalyteId[]).find((id) => ANALYTES[id].name === name)
  if (single) return [analysed(file, patient, single, name)]
  const panel = item && PANELS[item]
  if (!panel) return [unknown('lab', name)]
  const [only, ...others] = panel
  if (only && !others.length) return [analysed(file, patient, only, name)]
  const rows = panel.map((id) => analysed(file, patient, id))
  const off = rows.filter((row) => row.abnormal !== 'normal').length
  const value = off ? `${off} 项异常` : '未见异常'
  // The first line carries the order's own name, so that the order sheet finds it again.
  return [{ name, value, abnormal: off ? 'abnormal' : 'normal' }, ...rows]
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

function imaging(file: CaseFile, name: string): Finding {
  const item = catalogued('imaging', name)
  if (!item) return unknown('imaging', name)
  const heart = item === '心电图' || item === '动态心电图'
  const healthy = HEALTHY_SIGHTS[item]
  const own = file.findings.imaging[item] ?? (heart ? file.findings.imaging.心电图 : undefined)
  const sight = own ?? (healthy && item === '心电图' ? rhythm(file, healthy) : healthy)
  if (!sight) return unknown('imaging', name)
  return {
    name,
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

/** Carries out an order and reports as the ward would. */
export function examine(
  file: CaseFile,
  patient: Patient,
  type: ExamType,
  names: readonly string[],
  timestamp: string,
): ExamMessage {
  const items = names.flatMap((name): Finding[] => {
    const only = ONLY[catalogued(type, name) ?? '']
    if (only && only !== patient.gender) return [{ name, value: '不适用于该患者', abnormal: 'normal' }]
    if (type === 'lab') return lab(file, patient, name)
    return [type === 'physical' ? physical(file, name) : imaging(file, name)]
  })
  const off = items.filter(({ abnormal, ref_range }) => ref_range && abnormal !== 'normal').length
  const summary = off ? `${off} 项超出参考范围，请结合病史判断。` : '各项均在参考范围内。'
  return {
    sender: 'system',
    kind: type === 'physical' ? 'physical_exam' : type,
    content: `${TITLES[type]}\n${items.map(told).join('\n')}`,
    timestamp,
    payload: { type, items, ordered: [...names], ...(type === 'lab' ? { summary } : {}) },
  }
}

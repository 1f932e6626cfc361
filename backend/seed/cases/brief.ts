import type { CaseFile, Findings, KeyExam, Matters, Persona, Sight } from '../../simulator/case'
import type { SymptomId } from '../../simulator/symptoms'
import { points } from './points'
import { procedures } from './procedures'

interface Brief {
  /** Id, department, disease and the other names that count as right. */
  of: readonly [id: string, department: string, disease: string, ...also: string[]]
  who: readonly [gender: Persona['gender'], from: number, to: number, job: string]
  complaint: string
  arrives?: string
  chief: CaseFile['chief']
  main: SymptomId
  child?: boolean
  /** Course, accompanying signs and past history by topic. */
  tells: Matters
  mustAsk: Parameters<typeof points>[0]
  physical?: Findings['physical']
  lab?: Findings['lab']
  imaging?: Record<string, readonly [value: string, impression: string, picture?: string]>
  /** The examinations that settle it. */
  key: string
}

const ROUTINE = [
  '血常规',
  '尿常规',
  '肝功能',
  '肾功能',
  '电解质',
  '空腹血糖',
  'C反应蛋白',
  '凝血功能',
  '心电图',
  '胸部X线',
]

/** A disease told in a few lines; everything else is as in any healthy person. */
export function brief({
  of,
  who,
  arrives,
  tells,
  mustAsk,
  physical = {},
  lab = {},
  imaging = {},
  key,
  ...rest
}: Brief): CaseFile {
  const [id, department, disease, ...also] = of
  const [gender, from, to, job] = who
  const sights = Object.entries(imaging).map(([name, [value, impression, picture]]): [string, Sight] => [
    name,
    { value, impression, ...(picture ? { picture } : {}) },
  ])
  const keyExams = key.split(' ').map((name): KeyExam => ({
    type: name in physical ? 'physical' : name in imaging ? 'imaging' : 'lab',
    name,
  }))
  const [name, anaesthesia, seen] = procedures[id] ?? ['床旁检查', '无需麻醉', '过程顺利']
  return {
    ...rest,
    id,
    procedure: { name, anaesthesia, seen: [[seen, '见|探查|发现|引出|取出|成功|顺利']] },
    department,
    disease,
    also,
    arrives: arrives ?? '大夫，您好。',
    people: [{ gender, age: [from, to], job }],
    matters: tells,
    ...points(mustAsk),
    findings: { physical, lab, imaging: Object.fromEntries(sights) },
    keyExams,
    sensible: ROUTINE,
  }
}

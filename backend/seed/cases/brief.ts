import type { CaseFile, Findings, KeyExam, Matters, Persona, Sight } from '../../simulator/case'
import type { SymptomId } from '../../simulator/symptoms'
import { points } from './points'
import { procedures } from './procedures'
import { rescues } from './rescues'
import { treated } from './treated'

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
  normal?: Findings['normal']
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

/** What else a careful doctor may order for a complaint, to tell illnesses apart. */
const WORKUP: Partial<Record<SymptomId, string>> = {
  chestPain: '肌钙蛋白 心肌酶谱 D-二聚体 血气分析 胸部CT 心脏超声',
  breathless: '血气分析 B型钠尿肽 D-二聚体 肌钙蛋白 胸部CT 心脏超声 肺功能',
  cough: '胸部CT 痰培养 血沉 降钙素原 肺功能 血气分析 B型钠尿肽',
  palpitation: '甲状腺功能 动态心电图 心脏超声 肌钙蛋白 B型钠尿肽 D-二聚体',
  stomachache: '腹部超声 腹部CT 腹部立位平片 胰酶 肌钙蛋白 尿妊娠试验 血β-HCG 妇科超声 血型',
  vomit: '血气分析 胰酶 腹部超声 糖化血红蛋白 粪便常规+隐血 尿妊娠试验',
  diarrhea: '粪便常规+隐血 血气分析 降钙素原',
  bloating: '腹部超声 腹部CT 乙肝表面抗原 肿瘤标志物 胃镜 心脏超声',
  acid: '胃镜 碳13呼气试验 腹部超声 肌钙蛋白',
  fever: '血培养 降钙素原 血沉 流感病毒抗原 腹部超声 泌尿系超声 胸部CT',
  headache: '头颅CT 头颅MRI 血气分析 血沉',
  dizzy: '头颅CT 头颅MRI 血脂 动态心电图 糖化血红蛋白 甲状腺功能 泌尿系超声',
  limbWeak: '头颅CT 头颅MRI 血脂 糖化血红蛋白 肌钙蛋白 心脏超声 血型',
  tired: '甲状腺功能 铁蛋白 粪便常规+隐血 乙肝表面抗原 腹部超声 血沉 糖化血红蛋白',
  swelling: 'B型钠尿肽 心脏超声 腹部超声 泌尿系超声 下肢血管超声 甲状腺功能 血脂 抗核抗体',
  bleeding: '抗核抗体 血型 腹部超声 D-二聚体',
  jointPain: '血沉 风湿三项 抗核抗体 四肢X线',
  legPain: '四肢X线 血沉 风湿三项 下肢血管超声 关节MRI',
  backPain: '泌尿系超声 腹部CT 腹部超声 脊柱X线 腰椎MRI 血沉',
  dysuria: '泌尿系超声 前列腺特异性抗原',
  lump: '腹部超声 血型',
  vaginalBleeding: '妇科超声 血β-HCG 尿妊娠试验 铁蛋白 甲状腺功能 血型',
  rash: '过敏原检测 血沉 抗核抗体 糖化血红蛋白',
  eyePain: '头颅CT',
}

/** A disease told in a few lines; everything else is as in any healthy person. */
export function brief({
  of,
  who,
  arrives,
  tells,
  mustAsk,
  physical = {},
  normal = [],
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
    procedure: { name, anaesthesia, seen: [[seen, '见|看到|探查|发现|引出|取出|成功|顺利']] },
    department,
    disease,
    also,
    arrives: arrives ?? '大夫，您好。',
    people: [{ gender, age: [from, to], job }],
    matters: tells,
    ...points(mustAsk),
    findings: { physical, normal, lab, imaging: Object.fromEntries(sights) },
    keyExams,
    rescue: rescues.infusion,
    treated: treated[id] ?? {},
    sensible: [...ROUTINE, ...(WORKUP[rest.main]?.split(' ') ?? [])],
  }
}

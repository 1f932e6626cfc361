/*
 * Expands a short description of a disease into a full CaseFile. brief unpacks the tuples, builds
 * the findings, sorts the key examinations by kind and collects the tests that are sensible for
 * the complaint. careOf puts together what is said about treatment from the findings, the plan and
 * the procedure; reported and wordsOf give it the findings as pairs of a sentence and a pattern of
 * words. Plans, procedures and treatments are looked up under the case id, so the id ties all
 * these tables together.
 */
import type { Care, CaseFile, Findings, KeyExam, Matters, Persona, Sight, Told } from '../../simulator/case'
import { ANALYTES, isAnalyte } from '../../simulator/labs'
import type { SymptomId } from '../../simulator/symptoms'
import { plans, toldOf, type Plan } from './plans'
import { points } from './points'
import { procedures } from './procedures'
import { rescues } from './rescues'
import { treated } from './treated'

interface Brief {
  /** Id, department, disease and the other names that count as right. */
  of: readonly [id: string, department: string, disease: string, ...also: string[]]
  /**
   * The two ages are the youngest and the oldest; all four values make the single entry in people.
   */
  who: readonly [gender: Persona['gender'], from: number, to: number, job: string]
  complaint: string
  arrives?: string
  chief: CaseFile['chief']
  /**
   * Also the key into WORKUP, so it decides which further tests count as sensible.
   */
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
  /** Else the one that stands under the id. */
  plan?: Plan
}

/**
 * Sensible in every case, whatever the complaint. A case of fever gets these 10 and the 7 from
 * WORKUP, 17 in all.
 */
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

/**
 * The g flag makes match return every hit, not just the first.
 */
const NOUNS =
  /[压触叩]痛|反跳痛|肌紧张|啰音|哮鸣音|呼吸音|肠鸣音|杂音|浊音|鼓音|水肿|黄染|苍白|肿大|肿胀|包块|疹|水?疱|风团|瘀斑?|出血点|畸形|充血|突眼|肌力|巴宾斯基|瞳孔|眼压|张口|啰音|阳性|结节|积液|积气|积水|强回声|扩张|增厚|增宽|增大|狭窄|移位|空洞|气胸|梗死|密度影|血流|脓|穿孔|低落|焦虑|紧张|昏睡|嗜睡|迟钝/g
/**
 * Joins the shortened name, the signs and the numbers as alternatives of one pattern: '腹部触诊' with
 * '右下腹压痛，体温38.5' gives '腹部|压痛|38.5'. A name made up of removed words alone becomes empty and has
 * to be filtered out, since an empty alternative matches any text.
 */
const wordsOf = (name: string, text: string) =>
  [
    name.replace(/与.*|检查|听诊|触诊|视诊|叩诊/g, ''),
    ...(text.match(NOUNS) ?? []),
    ...(text.match(/\d+(\.\d+)?/g) ?? []),
  ]
    .filter(Boolean)
    .join('|')

/** Signs and results in the words in which they are reported on a ward round. */
const reported = ({ physical, lab, imaging }: Findings): Pick<Care, 'signs' | 'tests'> => ({
  signs: Object.entries(physical).map(([name, value]): Told => [value, wordsOf(name, value)]),
  tests: [
    ...Object.entries(imaging).map(([name, { value, impression = value }]): Told => [
      impression.replace(/。$/, ''),
      `${name}|${wordsOf(name, value)}`,
    ]),
    ...Object.entries(lab).map(([id, value]): Told => {
      // A key that is no known analyte serves as its own name.
      const name = isAnalyte(id) ? ANALYTES[id].name : id
      // The pattern takes just the first three characters of the name, 'C反应' for 'C反应蛋白', beside
      // the key and the value.
      return [`${name} ${value}`, `${name.slice(0, 3)}|${id}|${value}`]
    }),
  ],
})

const STEPS: Told = [
  '操作过程',
  '消毒|麻(醉|药)|穿刺|进针|打.{0,3}[针孔]|置入|切开|切除|切|缝|插|抽|引流|冲洗|进镜|复位|固定|步骤|然后',
]

/**
 * Reads the plan at once, so a case with neither its own plan nor one under its id throws while it
 * is being built.
 */
function careOf(id: string, findings: Findings, plan: Plan): Care {
  // The cast relies on the list holding at least one entry.
  const one = (list: string) => toldOf(list)[0] as Told
  const [name, anaesthesia, seen] = procedures[id] ?? ['床旁检查', '无需麻醉', '过程顺利']
  const { signs, tests } = reported(findings)
  // Without findings a stock sentence steps in, so signs and tests each hold at least one entry.
  return {
    signs: signs.length ? signs : [['查体没有阳性发现', '查体|体征|正常|阴性|未见']],
    tests: tests.length ? tests : [['检查没有异常', '化验|检查|正常|阴性|未见|血常规|CT']],
    plain: plan.plain,
    against: toldOf(plan.against),
    treatment: toldOf(plan.treatment),
    watch: toldOf(plan.watch),
    operation: {
      name,
      anaesthesia,
      plain: '',
      seen: [[seen, '见|看到|探查|发现|引出|取出|成功|顺利']],
      steps: [STEPS],
      risks: toldOf(plan.risks),
      instead: one(plan.instead),
    },
    home: {
      drugs: one(plan.drugs),
      living: one(plan.living),
      alarm: one(plan.alarm),
      visit: one(plan.visit),
    },
    colleague: { purpose: one(plan.purpose), asks: [], advice: plan.advice },
  }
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
  plan,
  ...rest
}: Brief): CaseFile {
  const [id, department, disease, ...also] = of
  const [gender, from, to, job] = who
  const sights = Object.entries(imaging).map(([name, [value, impression, picture]]): [string, Sight] => [
    name,
    { value, impression, ...(picture ? { picture } : {}) },
  ])
  // Names are split at spaces, so none may contain one. Whatever is in neither physical nor
  // imaging becomes 'lab' without being looked up there.
  const keyExams = key.split(' ').map((name): KeyExam => ({
    type: name in physical ? 'physical' : name in imaging ? 'imaging' : 'lab',
    name,
  }))
  const findings: Findings = { physical, normal, lab, imaging: Object.fromEntries(sights) }
  // rest carries complaint, chief, main and child over unchanged.
  return {
    ...rest,
    id,
    care: careOf(id, findings, plan ?? (plans[id] as Plan)),
    department,
    disease,
    also,
    arrives: arrives ?? '大夫，您好。',
    people: [{ gender, age: [from, to], job }],
    matters: tells,
    ...points(mustAsk),
    findings,
    keyExams,
    rescue: rescues.infusion,
    treated: treated[id] ?? {},
    sensible: [...ROUTINE, ...(WORKUP[rest.main]?.split(' ') ?? [])],
  }
}

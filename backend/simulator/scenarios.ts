/*
 * Lists the ten practice scenarios and writes the papers that a trainee reads before a talk. A key
 * is turned into its entry by scenarioOf, and briefing then looks up each name in that entry's
 * briefingSections in a table of texts built from the case and the patient. The section names are
 * therefore the link between the two halves: a name changed in the list must be changed in the
 * table as well, or the section comes out empty.
 */
import type { CaseFile, Patient } from './case'
import { bodyOf } from './catalogue'
import { atFirst, read, recovered } from './condition'
import { hash } from './dice'

export interface Scenario {
  key: string
  name: string
  studentRole: string
  counterpartRole: string
  why: string
  briefingSections: string[]
}

/**
 * The first entry doubles as the fallback of scenarioOf, so the order matters at the top. The
 * literal types are kept because ScenarioKey is read off this list.
 */
export const SCENARIOS = [
  {
    key: 'outpatient_visit',
    name: '门诊接诊',
    studentRole: '门诊医师',
    counterpartRole: '患者',
    why: '在有限的时间里问清病史，想明白该查什么',
    briefingSections: [],
  },
  {
    key: 'admission_intake',
    name: '入院接诊',
    studentRole: '住院医师',
    counterpartRole: '患者',
    why: '系统采集病史，为入院记录打好底子',
    briefingSections: ['门诊病历摘要', '入院生命体征'],
  },
  {
    key: 'ward_round',
    name: '教学查房',
    studentRole: '住院医师',
    counterpartRole: '上级医师',
    why: '把病例汇报清楚，讲得出诊断依据和下一步',
    briefingSections: ['病情摘要', '检查结果', '目前治疗'],
  },
  {
    key: 'informed_consent',
    name: '知情同意',
    studentRole: '主管医师',
    counterpartRole: '家属',
    why: '用家属听得懂的话讲明病情、方案和风险',
    briefingSections: ['病情摘要', '拟行诊疗', '谈话要点'],
  },
  {
    key: 'referral',
    name: '会诊',
    studentRole: '申请会诊的医师',
    counterpartRole: '会诊医师',
    why: '说清会诊目的，让对方几分钟内抓住重点',
    briefingSections: ['病情摘要', '检查结果', '会诊目的'],
  },
  {
    key: 'handover',
    name: '交接班',
    studentRole: '交班医师',
    counterpartRole: '接班医师',
    why: '该盯的、该等的、该防的，一样都不漏',
    briefingSections: ['病情摘要', '今日处理', '检查结果'],
  },
  {
    key: 'discharge',
    name: '出院指导',
    studentRole: '主管医师',
    counterpartRole: '患者/家属',
    why: '让病人回家以后知道怎么吃药、什么时候回来',
    briefingSections: ['住院经过', '出院带药和医嘱'],
  },
  {
    key: 'emergency',
    name: '急危抢救',
    studentRole: '首诊医师',
    counterpartRole: '值班护士',
    why: '在压力下给出清楚、完整、有剂量的口头医嘱',
    briefingSections: ['现场情况', '生命体征'],
  },
  {
    key: 'procedure',
    name: '手术记录',
    studentRole: '手术助手',
    counterpartRole: '带教术者',
    why: '趁记忆新鲜，把手术经过口述完整，再落到纸上',
    briefingSections: ['手术信息', '术中所见'],
  },
  {
    key: 'case_discussion',
    name: '病例讨论',
    studentRole: '汇报医师',
    counterpartRole: '讨论组',
    why: '接得住追问，讲得出支持和反对的证据',
    briefingSections: ['病情摘要', '检查结果', '讨论要点'],
  },
] as const satisfies Scenario[]
/**
 * Derived from the list, so a new entry widens the union without a second edit.
 */
export type ScenarioKey = (typeof SCENARIOS)[number]['key']

/**
 * Takes any value, and a key that isn't in the list gives the outpatient visit instead of an
 * error.
 */
export const scenarioOf = (key: unknown): Scenario => SCENARIOS.find((one) => one.key === key) ?? SCENARIOS[0]
/** The other side is the patient, and the illness may be hidden. */
export const isIntake = (key: string) => key === 'outpatient_visit' || key === 'admission_intake'

export interface Briefing {
  title: string
  student_note: string
  sections: Array<{ key: string; name: string; content: string }>
}

/**
 * Serves twice: vitals prints these findings in this order, and signs leaves them out. A name
 * added here moves from the one text to the other.
 */
const VITALS = ['体温', '脉搏', '呼吸', '血压', '指脉氧饱和度']
const vitals = (file: CaseFile) => VITALS.map((name) => `${name} ${bodyOf(file, name)}`).join('；')

const signs = (file: CaseFile) =>
  Object.entries(file.findings.physical)
    .filter(([name]) => !VITALS.includes(name))
    .map(([name, value]) => `${name}：${value}`)
    .join('；')

/**
 * With no imaging this is an empty string, which is what lets 检查结果 fall through to the labels of
 * the tests.
 */
const sights = (file: CaseFile) =>
  Object.entries(file.findings.imaging)
    .map(([name, { value }]) => `${name}：${value}`)
    .join('\n')

/** What the nurse calls across the ward. */
export const sceneOf = (file: CaseFile, { id }: Patient) =>
  read(file.rescue.scene.replace('{床}', `${1 + (hash(id) % 30)} 床`), atFirst(file))

/** The papers that lie ready before the talk begins. */
export function briefing(file: CaseFile, patient: Patient, scenario: Scenario): Briefing | null {
  // No sections means no papers at all, so the caller gets null and not a briefing with an empty
  // list.
  if (!scenario.briefingSections.length) return null
  const { care } = file
  const person = `${patient.gender}，${patient.age} 岁`
  const summary = `${person}，因“${file.complaint}”入院。${signs(file)}。`
  // Names the diagnosis outright, so sections built on it suit only scenarios in which the trainee
  // may know the illness. The admission interview gets 门诊病历摘要 instead, which stops at the
  // complaint.
  const known = `${summary}诊断：${file.disease}。`
  // Keeps the label of each entry and drops the words after it. The fallback text stands in for an
  // undefined list only; an empty list gives an empty string.
  const told = (list: ReadonlyArray<readonly [string, ...string[]]> | undefined, none: string) =>
    list?.map(([label]) => label).join('；') ?? none
  const operation = care.operation
  // All these texts are built on every call, whichever sections the scenario wants, so each
  // expression has to work for every case and patient.
  const content: Record<string, string> = {
    门诊病历摘要: `${person}，主诉：${file.complaint}。门诊未做进一步检查，收入院。`,
    入院生命体征: vitals(file),
    生命体征: `入院时 ${vitals(file)}。刚才的数字见现场情况，接手后请立即复测。`,
    病情摘要: known,
    住院经过: `${known}经治疗后症状明显好转，复查指标回落，准予出院。今晨 ${vitals(recovered(file, patient))}。`,
    检查结果: sights(file) || told(care.tests, '化验及影像见病历夹。'),
    目前治疗: told(care.treatment, '对症支持治疗。'),
    今日处理: told(care.treatment, '对症支持治疗。'),
    拟行诊疗: operation ? `${operation.name}（${operation.anaesthesia}）` : '按该病常规方案治疗。',
    谈话要点: '病情是什么、为什么要做、怎么做、有哪些风险、有没有别的办法、不做会怎样。',
    会诊目的: care.colleague.purpose[0] ?? '协助明确诊断和治疗方案。',
    出院带药和医嘱: care
      ? [care.home.drugs, care.home.living, care.home.visit].map(([label]) => label).join('；')
      : '按时服药，两周后门诊复查。',
    现场情况: sceneOf(file, patient),
    手术信息: operation ? `${operation.name}；${operation.anaesthesia}` : '床旁操作，局部麻醉。',
    术中所见: told(operation?.seen, '过程顺利。'),
    讨论要点: '诊断依据是否充分，还需与哪些疾病鉴别，下一步怎么处理。',
  }
  // Section keys are numbered by position, not by name: in a ward round 病情摘要 is s1, 检查结果 s2 and
  // 目前治疗 s3.
  return {
    title: `${scenario.name}资料`,
    student_note: `你是${scenario.studentRole}，对方是${scenario.counterpartRole}。${scenario.why}。`,
    sections: scenario.briefingSections.map((name, index) => ({
      key: `s${index + 1}`,
      name,
      content: content[name] ?? '',
    })),
  }
}

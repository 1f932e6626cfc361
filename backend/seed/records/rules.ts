/*
 * Keeps the catalogue of rules that defects in medical records are named by. Five tables, one for
 * each dimension, are joined into the flat list rules, and ruleOf finds a rule in it by code. The
 * union RuleCode is derived from the same tables, so a new row extends the type and the list
 * together. The dimension isn't written in the rows but comes from the order of the tables.
 */
import type { DocumentType } from './record'

/**
 * The order matters: rules pairs these by position with the tables in groups. Inserting or moving
 * a dimension without doing the same there would file rules under the wrong one.
 */
export const DIMENSIONS = [
  { code: 'writing_standard', name: '书写规范性' },
  { code: 'diagnostic_thinking', name: '诊断思维' },
  { code: 'course_quality', name: '病程内涵质量' },
  { code: 'safety_core_system', name: '医疗安全与核心制度' },
  { code: 'consent_communication', name: '知情同意与沟通' },
] as const

/**
 * The tuple and its list of types are readonly because the tables are constant; a mutable tuple
 * here would not accept them.
 */
type Row = readonly [code: string, name: string, types: readonly DocumentType[], basis: string]

/**
 * Empty stands for no restriction, not for nowhere. Code that checks whether a rule fits a
 * document has to test the length first, as the test of the records does.
 */
const EVERYWHERE: DocumentType[] = []
const INTAKE: DocumentType[] = ['admission_record', 'emergency_record']
const FIRST: DocumentType[] = ['first_course_record']
const COURSE: DocumentType[] = ['daily_course_record']
const CONSENT: DocumentType[] = ['operation_consent']
/**
 * Used for rules about the diagnosis itself (D04 and D05): the two intake documents, the first
 * course record and three more, six types in all.
 */
const DIAGNOSED: DocumentType[] = [
  ...INTAKE,
  ...FIRST,
  'emergency_observation',
  'discharge_record',
  'death_record',
]

/**
 * Several articles go into one string: '十三、二十二' gives "第十三、二十二条". The text follows after a colon,
 * so it is passed without one.
 */
const norms = (article: string, text: string) => `《病历书写基本规范》第${article}条：${text}`
const system = (name: string, text: string) => `《医疗质量安全核心制度要点》${name}：${text}`

/**
 * The constant assertion keeps every code as a literal such as "W01", and satisfies checks the
 * rows without widening them. With a plain Row[] annotation the codes would become string, and
 * RuleCode would accept any text.
 */
const WRITING = [
  [
    'W01',
    '主诉不规范（过长、缺主要症状或时间）',
    INTAKE,
    norms('十八', '主诉是促使患者就诊的主要症状（或体征）及持续时间，一般不超过20字。'),
  ],
  ['W02', '主诉与现病史不符', INTAKE, norms('十八', '现病史围绕主诉展开，症状和时间应当与主诉一致。')],
  [
    'W03',
    '现病史缺项（诱因、演变、诊治经过、一般情况）',
    INTAKE,
    norms('十八', '现病史包括发病情况、主要症状及演变、伴随症状、诊治经过和发病以来一般情况。'),
  ],
  [
    'W04',
    '既往史、个人史缺项或与现病史矛盾',
    INTAKE,
    norms('三', '病历书写应当客观、真实、准确、及时、完整、规范。'),
  ],
  [
    'W05',
    '女性患者月经史缺项',
    INTAKE,
    norms('十八', '女性患者应记录初潮年龄、经期、周期、末次月经时间（或闭经年龄）。'),
  ],
  [
    'W06',
    '体格检查缺项或与病情不符',
    [...INTAKE, ...FIRST, 'emergency_observation'],
    norms('十八', '体格检查应当按系统循序书写，并如实反映患者当时的体征。'),
  ],
  [
    'W07',
    '外院检查未注明机构、日期或检查号',
    [...INTAKE, ...FIRST],
    norms('十八', '在其他医疗机构所作检查，应当写明该机构名称及检查号，并按检查时间顺序记录。'),
  ],
  ['W08', '数值、单位或医学术语书写错误', EVERYWHERE, norms('六', '病历书写应规范使用医学术语，表述准确。')],
  ['W09', '缺少医师签名', EVERYWHERE, norms('八', '病历应当按照规定的内容书写，并由相应医务人员签名。')],
  [
    'W10',
    '就诊、抢救或死亡时间未具体到分钟',
    ['emergency_record', 'emergency_observation', 'rescue_record', 'death_record'],
    norms('十三、二十二', '急诊就诊时间、抢救时间和死亡时间均应当具体到分钟。'),
  ],
  [
    'W11',
    '日期、时间或天数前后矛盾',
    EVERYWHERE,
    norms('三', '病历书写应当客观、真实、准确，时间记录应当前后一致。'),
  ],
  [
    'W12',
    '患者姓名、性别、年龄等信息不一致',
    EVERYWHERE,
    system('查对制度', '医疗行为全过程应当核对患者身份。'),
  ],
  [
    'W13',
    '文书未在规定时限内完成',
    EVERYWHERE,
    norms('十七、二十二', '入院记录24小时内、首次病程记录8小时内、出院记录24小时内完成。'),
  ],
  ['W14', '缺少必备文书', EVERYWHERE, norms('十六', '住院病历应当包括规定的全部文书。')],
] as const satisfies readonly Row[]

/**
 * The types decide where a rule may be used: D01 fits the first course record alone, D04 also a
 * discharge or death record, and D07 any document.
 */
const THINKING = [
  [
    'D01',
    '缺少鉴别诊断',
    FIRST,
    norms('二十二', '首次病程记录应当包括病例特点、拟诊讨论（诊断依据及鉴别诊断）、诊疗计划。'),
  ],
  [
    'D02',
    '鉴别诊断缺乏针对性',
    FIRST,
    norms('二十二', '拟诊讨论应当根据病例特点列出需要鉴别的疾病并进行分析。'),
  ],
  ['D03', '诊断依据与病史、检查不符', FIRST, norms('二十二', '诊断依据应当来自患者的病史、体征和检查结果。')],
  [
    'D04',
    '诊断遗漏',
    DIAGNOSED,
    norms('十八', '初步诊断应当根据入院时情况综合分析作出，包括需要处理的合并疾病。'),
  ],
  ['D05', '诊断主次顺序不当', DIAGNOSED, norms('十八', '初步诊断为多项时，应当主次分明。')],
  ['D06', '诊疗计划笼统、缺乏针对性', FIRST, norms('二十二', '诊疗计划应当提出具体的检查及治疗措施安排。')],
  [
    'D07',
    '应做的检查未安排',
    EVERYWHERE,
    norms('二十二', '诊疗计划应当提出具体的检查安排，以明确诊断和排除危险疾病。'),
  ],
  [
    'D08',
    '死亡原因判断或填写不当',
    ['death_record', 'death_discussion'],
    norms('二十二', '死亡记录应当写明死亡原因，即导致死亡的疾病或损伤，不以临终表现代替。'),
  ],
] as const satisfies readonly Row[]

/**
 * Every rule in this table names its document types. A defect planted in a document of another
 * type fails the test of the records.
 */
const QUALITY = [
  [
    'C01',
    '病程记录复制粘贴',
    COURSE,
    norms('三', '病历书写应当客观、真实、及时；病程记录应当反映当日的实际病情，不得照搬复制。'),
  ],
  [
    'C02',
    '病情变化未分析、未处理',
    ['daily_course_record', 'emergency_observation', 'rescue_record'],
    norms('二十二', '病程记录应当记录病情变化、重要辅助检查结果及临床意义、采取的诊疗措施及效果。'),
  ],
  [
    'C03',
    '异常检查结果未分析、未处理',
    ['daily_course_record', 'emergency_observation', 'discharge_record'],
    norms('二十二', '病程记录应当分析重要检查结果的临床意义，并记录处理措施。'),
  ],
  [
    'C04',
    '疗效描述与客观资料矛盾',
    ['daily_course_record', 'emergency_observation', 'discharge_record'],
    norms('三', '病历书写应当客观、真实、准确。'),
  ],
  [
    'C05',
    '上级医师查房意见空泛',
    COURSE,
    norms('二十二', '上级医师查房记录应当包括对病情、诊断、鉴别诊断的分析及具体诊疗意见。'),
  ],
  [
    'C06',
    '病程记录间隔超过规定',
    COURSE,
    norms('二十二', '病危患者每天至少1次，病重患者至少2天1次，病情稳定者至少3天1次。术后前3天应当每天记录。'),
  ],
  [
    'C07',
    '会诊意见未执行或未说明',
    ['consultation_record', 'daily_course_record'],
    norms('二十二', '申请会诊医师应当在病程记录中记录会诊意见执行情况。'),
  ],
  [
    'C08',
    '出院（离院）医嘱不具体',
    ['discharge_record', 'emergency_observation'],
    norms('二十二', '出院医嘱应当写明药名、剂量、用法、疗程，以及复诊时间和注意事项。'),
  ],
  [
    'C09',
    '抢救措施记录不具体',
    ['rescue_record'],
    norms('二十二', '抢救记录应当包括病情变化、抢救时间及措施、参加抢救人员的姓名及专业技术职称。'),
  ],
  [
    'C10',
    '病例讨论流于形式',
    ['death_discussion'],
    norms('二十二', '死亡病例讨论应当记录具体讨论意见及主持人小结，分析死亡原因和经验教训。'),
  ],
] as const satisfies readonly Row[]

/**
 * S03, S04 and S11 rest on other regulations than the two that norms and system quote, so their
 * basis is written out in full.
 */
const SAFETY = [
  ['S01', '上级医师查房不及时', COURSE, norms('二十二', '主治医师首次查房记录应当于患者入院48小时内完成。')],
  [
    'S02',
    '药物剂量或用法错误',
    EVERYWHERE,
    system('查对制度', '用药前应当核对药名、剂量、浓度、用法和时间。'),
  ],
  [
    'S03',
    '使用过敏或禁忌药物',
    EVERYWHERE,
    '《处方管理办法》：处方用药应当与诊断和患者情况相符，避免过敏药物和禁忌用药。',
  ],
  [
    'S04',
    '抗菌药物使用不规范',
    EVERYWHERE,
    '《抗菌药物临床应用指导原则》：用药应有指征；手术预防用药在切皮前0.5～1小时内给予。',
  ],
  [
    'S05',
    '危急值处置不及时',
    EVERYWHERE,
    system('危急值报告制度', '临床科室接到危急值后应当立即评估、处理并记录。'),
  ],
  [
    'S06',
    '部位、侧别前后矛盾',
    EVERYWHERE,
    system('查对制度', '检查、治疗和手术部位应当在各项文书中保持一致。'),
  ],
  [
    'S07',
    '缺少术前讨论',
    EVERYWHERE,
    system('术前讨论制度', '除以紧急抢救生命为目的的急诊手术外，所有住院患者手术必须实施术前讨论并记录。'),
  ],
  [
    'S08',
    '手术安全核查或物品清点未记录',
    ['operation_record'],
    system('手术安全核查制度', '麻醉实施前、手术开始前和患者离开手术室前应当三方核查。'),
  ],
  [
    'S09',
    '抢救记录未在6小时内补记',
    ['rescue_record'],
    norms('二十二', '因抢救未能及时书写病历的，应当在抢救结束后6小时内据实补记，并加以注明。'),
  ],
  [
    'S10',
    '急会诊未按时到场',
    ['consultation_record'],
    system('会诊制度', '机构内急会诊应当在会诊请求发出后10分钟内到位。'),
  ],
  [
    'S11',
    '输血指征、过程或疗效未记录',
    COURSE,
    '《医疗机构临床用血管理办法》：病历应当记录输血指征、输血过程、不良反应和输血后效果评价。',
  ],
  [
    'S12',
    '护理级别与病情不符',
    [...FIRST, ...COURSE],
    system('分级护理制度', '护理级别应当根据病情和自理能力确定，并动态调整。'),
  ],
  [
    'S13',
    '手术记录缺少术者签名',
    ['operation_record'],
    norms('二十二', '手术记录应当由手术者书写；由第一助手书写时，应有手术者签名。'),
  ],
  [
    'S14',
    '死亡病例讨论超过规定时限',
    ['death_discussion'],
    system('死亡病例讨论制度', '死亡病例讨论原则上应当在患者死亡1周内完成。'),
  ],
] as const satisfies readonly Row[]

/**
 * K01 is open to every document because a missing consent form leaves no form to mark. K02 to K06
 * are about a form that exists and are bound to it.
 */
const TALKING = [
  [
    'K01',
    '缺少知情同意书',
    EVERYWHERE,
    norms('十、二十五', '手术、输血、特殊检查和特殊治疗应当取得患者书面同意。'),
  ],
  ['K02', '患方未签名或未注明签署时间', CONSENT, norms('二十三', '手术同意书应当有患者签署意见并签名。')],
  [
    'K03',
    '签署人不是患者本人且无授权',
    CONSENT,
    norms(
      '十',
      '应当由患者本人签署；不具备完全民事行为能力时由法定代理人签字，因病无法签字时由其授权的人员签字。',
    ),
  ],
  [
    'K04',
    '未告知替代方案',
    CONSENT,
    '《民法典》第一千二百一十九条：应当向患者具体说明医疗风险、替代医疗方案等情况，并取得其明确同意。',
  ],
  [
    'K05',
    '风险告知不具体',
    CONSENT,
    norms('二十三', '手术同意书应当包括术中或术后可能出现的并发症、手术风险。'),
  ],
  [
    'K06',
    '先实施、后签署同意书',
    CONSENT,
    norms('二十三', '手术同意书是指手术前向患者告知并由患者签署是否同意手术的医学文书。'),
  ],
  [
    'K07',
    '病情变化或方案变更未告知患方',
    EVERYWHERE,
    '《民法典》第一千二百一十九条：医务人员在诊疗活动中应当向患者说明病情和医疗措施。',
  ],
  [
    'K08',
    '患方拒绝治疗未签字确认',
    EVERYWHERE,
    '病案质量评分标准：患方拒绝或放弃重要检查、治疗时，应当记录所告知的后果，并由患方签字。',
  ],
] as const satisfies readonly Row[]

/**
 * The order of the keys has to be that of DIMENSIONS, since only the position is used. The letters
 * match the beginnings of the codes, but no code relies on that.
 */
const groups = { W: WRITING, D: THINKING, C: QUALITY, S: SAFETY, K: TALKING }
/**
 * Takes the first element of each row in all five tables, which gives the union "W01" to "K08".
 */
export type RuleCode = (typeof groups)[keyof typeof groups][number][0]

export interface Rule {
  code: RuleCode
  name: string
  dimension: (typeof DIMENSIONS)[number]['code']
  /**
   * Empty when the rule applies to any document.
   */
  applicable_doc_types: DocumentType[]
  /** The regulation it rests on. */
  basis: string
}

/**
 * The index counts tables, not rows: W is 0 and gets "writing_standard", K is 4 and gets
 * "consent_communication". The types are copied, so each rule owns a mutable list and changing one
 * can't reach INTAKE or another shared constant.
 */
export const rules: Rule[] = Object.values(groups).flatMap((rows, index) =>
  rows.map(([code, name, types, basis]) => ({
    code,
    name,
    dimension: DIMENSIONS[index]!.code,
    applicable_doc_types: [...types],
    basis,
  })),
)
/**
 * The assertion holds for a real RuleCode, because the type and the list come from the same rows.
 * A string merely cast to it would give undefined. With a repeated code the first rule would win.
 */
export const ruleOf = (code: RuleCode) => rules.find((rule) => rule.code === code)!

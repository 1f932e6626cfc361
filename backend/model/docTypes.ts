/*
 * Holds the catalogue of medical documents a trainee can write, and answers which of them suit a
 * scenario. Small builders fill in the defaults of each field, and the table `DOCUMENT_TYPES`
 * combines them with the class, the scenarios and the parts of the encounter that each field draws
 * on. Lookups by code or scenario return the full entries, while `offeredTypes` hands out copies
 * without the internal properties. The table is shared by all callers, so its entries must not be
 * changed in place.
 */
import type { DocType, DocTypeField } from '@/api/medical'
import type { ScenarioKey } from '../simulator/scenarios'

/** What the talk and the examinations can tell for a document. */
export type Part =
  | '主诉'
  | '现病史'
  | '既往史'
  | '个人史'
  | '月经婚育史'
  | '家族史'
  | '体格检查'
  | '辅助检查'
  | '诊断'
  | '鉴别诊断'
  | '治疗'
  | '观察'
  | '会诊目的'
  | '生命体征'
  | '待办'
  | '家属沟通'
  | '病情解释'
  | '必要性'
  | '操作过程'
  | '风险'
  | '替代方案'
  | '签字'
  | '住院经过'
  | '出院情况'
  | '出院带药'
  | '出院指导'
  | '警示症状'
  | '复诊'
  | '现场情况'
  | '抢救医嘱'
  | '手术名称'
  | '麻醉'
  | '术中所见'
  | '手术步骤'
  | '出血和标本'

/**
 * A field as the form shows it, plus its sources. One field may draw on several parts, and an
 * empty list is valid: 专科检查 and 会诊意见 have no part that supplies them.
 */
export interface DocumentField extends DocTypeField {
  /** What belongs in here. */
  of: readonly Part[]
}
export interface DocumentType extends DocType {
  /**
   * Narrows the inherited fields, so that every field in the catalogue has to state its sources,
   * even if the list is empty.
   */
  fields: DocumentField[]
  /**
   * The encounters after which this document can be written. There may be several: the
   * communication record follows both `informed_consent` and `discharge`. `shown` takes this out
   * before a type is offered.
   */
  scenarios: readonly ScenarioKey[]
}

/**
 * Leaves out the key, the label and the sources, which the builders take as arguments of their
 * own; a field therefore can't be declared without them.
 */
type Rest = Partial<Pick<DocTypeField, 'hint' | 'placeholder' | 'required' | 'rows'>>
/**
 * The order of the spread matters: `rest` comes after the defaults, so it can replace `required`
 * and `rows`, and `of` comes last. A field declared without `rest` is optional and three rows
 * high.
 */
const field = (key: string, label: string, of: readonly Part[], rest: Rest = {}): DocumentField => ({
  key,
  label,
  required: false,
  rows: 3,
  ...rest,
  of,
})
/**
 * `required: true` stands before `rest`, so an explicit `required` in `rest` would win over it.
 * Everything else, including the three rows, comes from `field`.
 */
const needed = (key: string, label: string, of: readonly Part[], rest: Rest = {}) =>
  field(key, label, of, { required: true, ...rest })

/**
 * Display names of the classes, keyed by the `record_class` of a document type. `offeredTypes`
 * looks names up here through a cast, so the compiler won't notice a class that has no entry; its
 * group would simply have an undefined name. The order of the groups doesn't come from here but
 * from `DOCUMENT_TYPES`.
 */
export const RECORD_CLASSES = {
  single_doc: '单项文书训练',
  outpatient: '门诊病历',
  emergency: '急诊病历',
  inpatient_full: '住院病历',
  ward_round: '查房与病程',
  rescue: '抢救记录',
  consent: '知情同意',
  referral: '会诊',
  perioperative: '围手术期',
  discussion: '病例讨论',
  handover: '交接班与转科',
  discharge: '出院',
} as const

/**
 * Lets the single 既往史 field of the first outpatient record gather all four kinds of background.
 * The admission record has a separate field for each of them and therefore doesn't use this list.
 */
const HISTORY: readonly Part[] = ['既往史', '个人史', '月经婚育史', '家族史']
/**
 * The findings that a summary or an argument for a diagnosis rests on. 现病史 and 诊断 are not among
 * them, so a field that should draw on those has to name them itself. A change here reaches every
 * document that uses the list, from the first course record to the preoperative discussion.
 */
const FACTS: readonly Part[] = ['主诉', '体格检查', '辅助检查']

/**
 * One object shared by the training exercise and both outpatient records, so an edit shows in all
 * three. The admission record spreads it into a copy with a hint of its own, which no longer
 * mentions the 20 characters.
 */
const chief = needed('chief_complaint', '主诉', ['主诉'], {
  rows: 2,
  hint: '患者就诊的主要症状及持续时间，一般不超过20字',
  placeholder: '例：腹痛伴发热3天',
})
/**
 * `of` is taken out of the options because `needed` expects it as a separate argument. Left out,
 * it is 诊断 alone; the first outpatient record passes 鉴别诊断 as well, since its one field covers
 * both. This field is always built as required unless the options say otherwise, so documents
 * where the diagnosis is optional call `field` directly.
 */
const diagnosis = ({ of = ['诊断'], ...rest }: Rest & { of?: readonly Part[] } = {}) =>
  needed('preliminary_diagnosis', '初步诊断', of, {
    rows: 2,
    placeholder: '例：急性阑尾炎',
    ...rest,
  })
/**
 * Optional, unlike the `treatment_plan` fields that other documents build with `needed`. Defaults
 * are replaced in layers: `field` sets 3 rows, this sets 4, and the first course record passes 6,
 * which wins. The admission record takes it as it is.
 */
const plan = (rest: Rest = {}) =>
  field('treatment_plan', '诊疗计划', ['治疗', '观察'], {
    rows: 4,
    hint: '进一步检查、治疗方案、护理要点等',
    placeholder: '进一步检查、治疗方案...',
    ...rest,
  })

/**
 * The order of the entries is the order in which types and their classes are offered. Each
 * `doc_type` must be unique, because `documentType` stops at the first match. Field keys are
 * unique only within one document and are reused with other labels: `preliminary_diagnosis` is
 * 出院诊断 in the discharge record and 术前诊断 in the consent form, so a key means little without its
 * type. A new entry needs a `record_class` from `RECORD_CLASSES` and at least one scenario, or it
 * shows up only in the unfiltered list.
 */
export const DOCUMENT_TYPES: readonly DocumentType[] = [
  {
    doc_type: 'training_chief_complaint',
    name: '主诉 + 现病史',
    short_name: '主诉现病史',
    icon: '📋',
    summary: '把问来的病史写成一段层次清楚的现病史，最常练的基本功',
    record_class: 'single_doc',
    scenarios: ['outpatient_visit', 'admission_intake'],
    fields: [
      chief,
      needed('present_illness', '现病史', ['现病史'], {
        rows: 8,
        hint: '详细描述症状的发生、发展、变化过程，包括起病时间、诱因、性质、部位、程度、伴随症状、诊治经过等',
        placeholder: '详细描述病人的现病症状发展经过...',
      }),
      field('preliminary_diagnosis', '初步诊断', ['诊断'], {
        rows: 2,
        hint: '根据对话内容做出的初步诊断',
        placeholder: '例：急性阑尾炎',
      }),
    ],
  },
  {
    doc_type: 'outpatient_record',
    name: '门诊初诊病历',
    short_name: '门诊初诊',
    icon: '🩺',
    summary: '一次门诊的完整记录：病史、查体、诊断和处理意见',
    record_class: 'outpatient',
    time_limit: '接诊时当场完成',
    scenarios: ['outpatient_visit'],
    fields: [
      chief,
      needed('present_illness', '现病史', ['现病史'], {
        rows: 6,
        hint: '起病经过、主要症状的特点、伴随症状和已经做过的处理',
      }),
      needed('past_medical_history', '既往史', HISTORY, {
        hint: '重要的既往疾病、手术、用药和过敏史',
        placeholder: '例：高血压病史5年，规律服药。否认药物过敏史。',
      }),
      needed('physical_examination', '体格检查', ['体格检查'], {
        rows: 4,
        hint: '阳性体征和必要的阴性体征',
      }),
      field('auxiliary_examination', '辅助检查', ['辅助检查'], { hint: '本次和近期的检查结果，注明日期' }),
      diagnosis({ of: ['诊断', '鉴别诊断'], hint: '不能确定的写明需要鉴别的疾病' }),
      needed('disposition_recommendations', '处置建议', ['治疗', '观察'], {
        rows: 4,
        hint: '检查、用药、生活指导和复诊时间',
        placeholder: '例：1. 完善血常规……  2. 口服……  3. 3日后复诊，加重随诊',
      }),
    ],
  },
  {
    doc_type: 'outpatient_revisit_record',
    name: '门诊复诊病历',
    short_name: '门诊复诊',
    icon: '🔁',
    summary: '上次就诊以后怎么样了：病情变化、检查回报和方案调整',
    record_class: 'outpatient',
    time_limit: '接诊时当场完成',
    scenarios: ['outpatient_visit'],
    fields: [
      chief,
      needed('case_characteristics', '病情变化', ['现病史'], {
        rows: 5,
        hint: '上次就诊后症状的变化、治疗反应和不良反应',
      }),
      field('auxiliary_examination', '检查回报', ['体格检查', '辅助检查'], { rows: 4 }),
      diagnosis({ hint: '诊断有补充或修正时写明依据' }),
      needed('disposition_recommendations', '处置建议', ['治疗', '观察'], { rows: 3 }),
    ],
  },
  {
    doc_type: 'admission_record',
    name: '入院记录',
    icon: '🏥',
    summary: '住院病历的开篇，系统记录病史、体检和初步诊断',
    record_class: 'inpatient_full',
    time_limit: '患者入院后24小时内完成',
    scenarios: ['admission_intake'],
    fields: [
      { ...chief, hint: '患者就诊的主要症状及持续时间' },
      needed('present_illness', '现病史', ['现病史'], {
        rows: 6,
        hint: '症状的发生、发展、变化过程',
        placeholder: '详细描述病人的现病症状发展经过...',
      }),
      field('past_medical_history', '既往史', ['既往史'], {
        rows: 4,
        hint: '既往疾病史、手术史、外伤史、输血史、过敏史、预防接种史等',
        placeholder: '既往疾病史、手术史、过敏史等',
      }),
      field('personal_history', '个人史', ['个人史'], {
        hint: '出生地、居住地、职业、生活习惯（烟酒嗜好）、冶游史等',
        placeholder: '职业、生活习惯、烟酒史等',
      }),
      field('menstrual_history', '婚育史/月经史', ['月经婚育史'], {
        rows: 2,
        hint: '婚姻状况、生育情况；女性患者记录月经史',
        placeholder: '婚姻状况、生育情况、月经史等',
      }),
      field('family_history', '家族史', ['家族史'], {
        hint: '父母、兄弟姐妹及子女的健康状况，有无遗传性疾病、传染病等',
        placeholder: '父母、兄弟姐妹等相关疾病史',
      }),
      field('physical_examination', '体格检查', ['体格检查'], {
        rows: 6,
        hint: '一般情况（T、P、R、BP）、皮肤、淋巴结、头颈部、胸部、腹部、脊柱四肢、神经系统等',
        placeholder: '生命体征、各系统检查所见...',
      }),
      field('specialist_examination', '专科检查', [], {
        rows: 4,
        hint: '与本专科相关的详细检查',
        placeholder: '专科相关的详细检查...',
      }),
      field('auxiliary_examination', '辅助检查', ['辅助检查'], {
        rows: 4,
        hint: '实验室检查、影像学检查、心电图、病理检查等结果',
        placeholder: '化验、影像、心电图等检查结果',
      }),
      field('preliminary_diagnosis', '初步诊断', ['诊断'], {
        hint: '主要诊断在前，次要诊断在后',
        placeholder: '例：1. 急性阑尾炎  2. 高血压病2级',
      }),
      plan(),
    ],
  },
  {
    doc_type: 'first_course_record',
    name: '首次病程记录',
    short_name: '首次病程',
    icon: '📊',
    summary: '病例特点、诊断依据和鉴别诊断，最见临床思维的一份文书',
    record_class: 'inpatient_full',
    time_limit: '患者入院后8小时内完成',
    scenarios: ['admission_intake'],
    fields: [
      needed('case_characteristics', '病例特点', FACTS, {
        rows: 8,
        hint: '总结归纳患者的主要临床特征，包括主诉、病史要点、阳性体征、辅助检查结果等',
        placeholder:
          '1. 患者基本情况（性别、年龄等）\n2. 主要症状及特点\n3. 重要阳性体征\n4. 辅助检查异常结果',
      }),
      diagnosis({ hint: '根据病例特点做出的初步诊断' }),
      field('diagnosis_basis', '诊断依据', FACTS, {
        rows: 6,
        hint: '支持该诊断的临床证据',
        placeholder: '1. 病史方面：...\n2. 症状方面：...\n3. 体征方面：...\n4. 辅助检查：...',
      }),
      field('differential_diagnosis', '鉴别诊断', ['鉴别诊断'], {
        rows: 6,
        hint: '列出需要鉴别的疾病及鉴别要点',
        placeholder: '1. XX疾病：与本病相似点...，但本患者...，故可排除\n2. XX疾病：...',
      }),
      plan({
        rows: 6,
        hint: '包括进一步检查、治疗方案、护理措施等',
        placeholder: '1. 进一步完善检查：...\n2. 治疗方案：...\n3. 护理措施：...\n4. 病情观察要点：...',
      }),
    ],
  },
  {
    doc_type: 'ward_round_record',
    name: '上级医师查房记录',
    short_name: '上级查房',
    icon: '👥',
    summary: '记下上级医师对病情的分析和诊疗意见，而不只是“同意目前治疗”',
    record_class: 'ward_round',
    time_limit: '主治医师首次查房于入院后48小时内完成',
    scenarios: ['ward_round'],
    fields: [
      needed('case_characteristics', '病史汇报', FACTS, {
        rows: 5,
        hint: '汇报的病史、阳性体征和检查结果；补充的病史和体征单独写明',
      }),
      needed('diagnosis_basis', '诊断分析', ['诊断', '鉴别诊断'], {
        rows: 5,
        hint: '查房医师对诊断依据和鉴别诊断的分析',
      }),
      needed('treatment_plan', '诊疗意见', ['治疗', '观察'], {
        rows: 4,
        hint: '具体到检查项目、药物和需要观察的指标',
      }),
    ],
  },
  {
    doc_type: 'daily_course_record',
    name: '日常病程记录',
    short_name: '日常病程',
    icon: '🗒️',
    summary: '今天的病情变化、检查回报和处理理由',
    record_class: 'ward_round',
    time_limit: '病危患者随时记录，每日至少1次',
    scenarios: ['ward_round'],
    fields: [
      needed('case_characteristics', '病情变化', ['主诉', '体格检查'], {
        rows: 5,
        hint: '症状、体征较前的变化',
      }),
      needed('auxiliary_examination', '检查回报及分析', ['辅助检查'], {
        rows: 4,
        hint: '写出数值，并说明它意味着什么',
      }),
      needed('treatment_plan', '处理及理由', ['治疗', '观察'], { rows: 4 }),
    ],
  },
  {
    doc_type: 'operation_consent',
    name: '手术知情同意书',
    short_name: '手术同意书',
    icon: '🖋️',
    summary: '把为什么做、怎么做、有什么风险和别的选择写清楚',
    record_class: 'consent',
    time_limit: '手术前完成并签字',
    scenarios: ['informed_consent'],
    fields: [
      needed('preliminary_diagnosis', '术前诊断', ['诊断'], { rows: 2 }),
      needed('operation_plan', '拟行手术及目的', ['操作过程', '必要性'], {
        rows: 4,
        hint: '手术名称、方式、麻醉，以及不做的后果',
      }),
      needed('risks', '手术风险及并发症', ['风险'], {
        rows: 6,
        hint: '逐条写出这台手术特有的风险，不用笼统的套话',
      }),
      needed('alternatives', '替代医疗方案', ['替代方案'], { hint: '可选的其他方案和各自的利弊' }),
      field('notes', '患方意见及签字', ['签字'], {
        rows: 2,
        placeholder: '例：已理解上述内容，同意手术。签字人与患者关系：……',
      }),
    ],
  },
  {
    doc_type: 'communication_record',
    name: '医患沟通记录',
    short_name: '医患沟通',
    icon: '💬',
    summary: '谈了什么、对方问了什么、最后怎么决定的',
    record_class: 'consent',
    time_limit: '沟通后当日完成',
    scenarios: ['informed_consent', 'discharge'],
    fields: [
      needed('condition', '病情告知', ['诊断', '病情解释'], {
        rows: 4,
        hint: '用对方听得懂的话告知的病情',
      }),
      needed('treatment_plan', '诊疗方案及风险告知', ['必要性', '操作过程', '风险', '替代方案', '出院带药'], {
        rows: 6,
      }),
      field('notes', '患方意见', ['签字'], { hint: '对方的疑问、选择和签字情况' }),
    ],
  },
  {
    doc_type: 'consultation_record',
    name: '会诊记录',
    icon: '🔄',
    summary: '先写清请谁来、解决什么问题，再写病情和已做的处理',
    record_class: 'referral',
    time_limit: '常规会诊48小时内，急会诊10分钟内到场、会诊后即刻完成',
    scenarios: ['referral'],
    fields: [
      needed('purpose', '会诊目的', ['会诊目的'], {
        rows: 2,
        placeholder: '例：请协助判断有无急诊手术指征',
      }),
      needed('case_characteristics', '病情摘要', FACTS, { rows: 6 }),
      needed('preliminary_diagnosis', '目前诊断', ['诊断'], { rows: 2 }),
      field('treatment_plan', '已行诊疗', ['治疗'], { rows: 3 }),
      field('notes', '会诊意见', [], { rows: 4, hint: '会诊医师的意见和执行情况' }),
    ],
  },
  {
    doc_type: 'handover_record',
    name: '交（接）班记录',
    short_name: '交接班',
    icon: '🤝',
    summary: '该盯的、该等的、该防的，接班的人拿着就能接手',
    record_class: 'handover',
    time_limit: '交班前完成，接班后24小时内完成接班记录',
    scenarios: ['handover'],
    fields: [
      needed('preliminary_diagnosis', '目前诊断', ['诊断'], { rows: 2 }),
      needed('case_characteristics', '目前情况', ['生命体征'], {
        rows: 4,
        hint: '生命体征和主要症状体征，写出数值',
      }),
      needed('treatment_plan', '诊疗经过', ['治疗'], { rows: 4 }),
      needed('notes', '注意事项', ['待办', '观察', '家属沟通'], {
        rows: 5,
        hint: '待回报的结果、可能的变化和应对、与家属沟通的情况',
      }),
    ],
  },
  {
    doc_type: 'transfer_record',
    name: '转科记录',
    short_name: '转科',
    icon: '🔀',
    summary: '转出科室写：住了几天、做了什么、为什么转、转过去注意什么',
    record_class: 'handover',
    time_limit: '转出前完成，转入后24小时内完成转入记录',
    scenarios: ['handover', 'referral'],
    fields: [
      needed('preliminary_diagnosis', '目前诊断', ['诊断'], { rows: 2 }),
      needed('case_characteristics', '病情及诊疗经过', ['主诉', '生命体征', '辅助检查', '治疗'], { rows: 6 }),
      needed('purpose', '转科目的', ['会诊目的'], { rows: 2 }),
      field('notes', '注意事项', ['观察', '待办'], { rows: 3 }),
    ],
  },
  {
    doc_type: 'discharge_record',
    name: '出院记录',
    icon: '🏠',
    summary: '住院经过的总结，也是下一位医生最先看的一页',
    record_class: 'discharge',
    time_limit: '患者出院后24小时内完成',
    scenarios: ['discharge'],
    fields: [
      needed('preliminary_diagnosis', '出院诊断', ['诊断'], { rows: 2 }),
      needed('treatment_plan', '诊疗经过', ['住院经过'], { rows: 6, hint: '主要检查结果、治疗和疗效' }),
      needed('discharge_condition', '出院情况', ['出院情况'], { rows: 3, hint: '症状、体征和重要复查结果' }),
      needed('disposition_recommendations', '出院医嘱', ['出院带药', '出院指导', '警示症状', '复诊'], {
        rows: 6,
        hint: '药名、剂量、用法和疗程，饮食活动，复诊时间和项目',
      }),
    ],
  },
  {
    doc_type: 'discharge_guidance',
    name: '出院指导单',
    short_name: '出院指导',
    icon: '🧾',
    summary: '写给病人看的一张纸：药怎么吃、什么时候回来',
    record_class: 'discharge',
    time_limit: '患者离院前交付',
    scenarios: ['discharge'],
    fields: [
      needed('medication', '用药指导', ['出院带药'], {
        rows: 4,
        placeholder: '药名、每次几片、一天几次、吃多久',
      }),
      needed('living', '饮食与活动', ['出院指导'], { rows: 3 }),
      needed('alarm', '出现这些情况马上就医', ['警示症状'], { rows: 3 }),
      needed('visit', '复诊安排', ['复诊'], { rows: 2 }),
    ],
  },
  {
    doc_type: 'emergency_record',
    name: '急诊病历',
    icon: '🚑',
    summary: '时间写到分钟：到院、查体、处理和去向',
    record_class: 'emergency',
    time_limit: '接诊时当场完成，时间记录到分钟',
    scenarios: ['emergency'],
    fields: [
      needed('present_illness', '到诊情况', ['现场情况'], {
        rows: 5,
        hint: '到诊时间、主要表现、意识和生命体征',
      }),
      needed('preliminary_diagnosis', '初步诊断', ['诊断'], { rows: 2 }),
      needed('disposition_recommendations', '急诊处置', ['抢救医嘱'], { rows: 6 }),
    ],
  },
  {
    doc_type: 'rescue_record',
    name: '抢救记录',
    icon: '🚨',
    summary: '病情怎么变的、几点几分做了什么、谁参加了抢救',
    record_class: 'rescue',
    time_limit: '抢救结束后6小时内据实补记',
    scenarios: ['emergency'],
    fields: [
      needed('case_characteristics', '病情变化', ['现场情况'], {
        rows: 4,
        hint: '变化的时间、意识、生命体征和重要体征',
      }),
      needed('rescue_course', '抢救经过', ['抢救医嘱'], {
        rows: 8,
        hint: '按时间先后写措施、药名、剂量和反应',
        placeholder: '例：20:13 予200 J双相波除颤一次，恢复窦性心律……',
      }),
      needed('preliminary_diagnosis', '抢救诊断', ['诊断'], { rows: 2 }),
      field('notes', '参加人员及家属沟通', [], { rows: 3, hint: '参加抢救人员的姓名和职称，告知家属的情况' }),
    ],
  },
  {
    doc_type: 'operation_record',
    name: '手术记录',
    icon: '🔪',
    summary: '由术者书写，别人看着这份记录能还原整台手术',
    record_class: 'perioperative',
    time_limit: '术后24小时内完成',
    scenarios: ['procedure'],
    fields: [
      needed('preliminary_diagnosis', '术前及术后诊断', ['诊断'], { rows: 2 }),
      needed('operation_name', '手术名称及麻醉', ['手术名称', '麻醉'], { rows: 2 }),
      needed('operation_findings', '术中所见', ['术中所见'], { rows: 5 }),
      needed('operation_course', '手术经过', ['手术步骤'], { rows: 8 }),
      needed('notes', '出血、标本及清点', ['出血和标本'], { rows: 3 }),
    ],
  },
  {
    doc_type: 'postoperative_course_record',
    name: '术后首次病程记录',
    short_name: '术后首程',
    icon: '🩹',
    summary: '手术怎么做的、回病房什么情况、接下来要盯什么',
    record_class: 'perioperative',
    time_limit: '术后即时完成',
    scenarios: ['procedure'],
    fields: [
      needed('operation_course', '手术概要', ['手术名称', '麻醉', '术中所见'], { rows: 5 }),
      needed('preliminary_diagnosis', '术后诊断', ['诊断'], { rows: 2 }),
      needed('treatment_plan', '术后处理及观察', ['出血和标本'], {
        rows: 5,
        hint: '引流、生命体征、用药和需要警惕的并发症',
      }),
    ],
  },
  {
    doc_type: 'case_discussion_record',
    name: '疑难病例讨论记录',
    short_name: '疑难讨论',
    icon: '🗣️',
    summary: '每个人说了什么、分歧在哪里、最后怎么定',
    record_class: 'discussion',
    time_limit: '讨论当日完成',
    scenarios: ['case_discussion'],
    fields: [
      needed('case_characteristics', '病情汇报', FACTS, { rows: 6 }),
      needed('differential_diagnosis', '讨论意见', ['鉴别诊断', '观察'], {
        rows: 6,
        hint: '发言人的姓名、职称和具体意见',
      }),
      needed('notes', '主持人总结', ['诊断', '治疗'], { rows: 4 }),
    ],
  },
  {
    doc_type: 'preoperative_discussion_record',
    name: '术前讨论记录',
    short_name: '术前讨论',
    icon: '📐',
    summary: '手术指征、方案和风险预案，动刀之前先过一遍',
    record_class: 'discussion',
    time_limit: '手术前完成',
    scenarios: ['case_discussion'],
    fields: [
      needed('preliminary_diagnosis', '术前诊断', ['诊断'], { rows: 2 }),
      needed('diagnosis_basis', '手术指征', FACTS, { rows: 5 }),
      needed('treatment_plan', '手术方案', ['治疗'], { rows: 4 }),
      needed('risks', '风险及防范', ['观察'], { rows: 4 }),
    ],
  },
]

/** Codes under which older records were kept. */
const FORMER: Record<string, string> = {
  chief_complaint: 'training_chief_complaint',
  admission: 'admission_record',
  first_course: 'first_course_record',
}

/**
 * Former codes are translated first, so 'admission' finds `admission_record`, and a new type must
 * not reuse a former code, as it could never be found. Any value may be passed: `String` serves
 * only the lookup in `FORMER`, and a code that matches nothing, such as null, gives undefined. The
 * result is the entry of the table itself, with scenarios and sources still in it.
 */
export const documentType = (code: unknown) =>
  DOCUMENT_TYPES.find(({ doc_type }) => doc_type === (FORMER[String(code)] ?? code))

/**
 * Builds new objects for the type and its fields, so the table stays as it is. Everything not
 * named here is passed on by the spread, so another internal property would have to be taken out
 * here too; the compiler accepts extra ones, since a `DocumentField` is also a `DocTypeField`.
 */
const shown = ({ scenarios: _scenarios, fields, ...type }: DocumentType): DocType => ({
  ...type,
  fields: fields.map(({ of: _of, ...one }) => one),
})

/**
 * Without a scenario every type passes. The array is new on each call, but its entries are those
 * of the table, including their internal properties.
 */
export const typesFor = (scenario?: ScenarioKey) =>
  DOCUMENT_TYPES.filter(({ scenarios }) => !scenario || scenarios.includes(scenario))

/** What can be written about an encounter of this kind, or everything there is, by class. */
export function offeredTypes(scenario?: ScenarioKey) {
  // Kept in full form until the end, because grouping still reads `record_class`; `shown` is
  // applied separately to the flat list and to the groups.
  const types = typesFor(scenario)
  // A Set keeps the order of first appearance, so classes follow the table, and none is empty
  // because they are taken from the chosen types. For `discharge` the types are the communication
  // record, the discharge record and the guidance sheet, which gives two groups: `consent` with
  // one type and `discharge` with two.
  const codes = [...new Set(types.map(({ record_class }) => record_class))]
  return {
    doc_types: types.map(shown),
    groups: codes.map((record_class) => ({
      record_class,
      name: RECORD_CLASSES[record_class as keyof typeof RECORD_CLASSES],
      doc_types: types.filter((type) => type.record_class === record_class).map(shown),
    })),
  }
}

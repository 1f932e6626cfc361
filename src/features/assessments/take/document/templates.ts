/*
 * Decides which form a candidate fills in for a written document. The tables below are built once
 * when the module loads, from short rows that the helper turns into field objects. documentOf then
 * combines a section's own schema with the template for its case type, and falls back to a general
 * document when the type is unknown. The keys of the fields identify them, while labels, hints and
 * placeholders are only shown.
 */
import type { AssessmentSection, DocSchemaField } from '@/api/assessment'

/**
 * Values are told apart by position alone, and the last two are both texts, so swapping hint and
 * placeholder passes the type check unnoticed.
 */
type Row = [key: string, label: string, required: boolean, rows: number, hint: string, placeholder: string]

/**
 * The row's fourth value is called count here because rows already names the parameter; it becomes
 * the field's rows.
 */
const fields = (...rows: Row[]): DocSchemaField[] =>
  rows.map(([key, label, required, count, hint, placeholder]) => ({
    key,
    label,
    required,
    rows: count,
    hint,
    placeholder,
  }))

/**
 * Builds placeholders of several lines: four texts give one string with three line breaks.
 */
const lines = (...texts: string[]) => texts.join('\n')

/**
 * The chief_complaint template and the fallback share this one array, so a change here shows in
 * both. The admission record has its own version of these fields, with 6 rows instead of 8 for the
 * present illness, and must be changed separately.
 */
const COMPLAINT: DocSchemaField[] = fields(
  ['chief_complaint', '主诉', true, 2, '患者就诊的主要症状及持续时间，一般不超过20字', '例：腹痛伴发热3天'],
  [
    'present_illness',
    '现病史',
    true,
    8,
    '详细描述症状的发生、发展、变化过程，包括起病时间、诱因、性质、部位、程度、伴随症状、诊治经过等',
    '详细描述病人的现病症状发展经过...',
  ],
  ['preliminary_diagnosis', '初步诊断', false, 2, '根据对话内容做出的初步诊断', '例：急性阑尾炎'],
)

/** What a document without a schema of its own is made of. */
const CASE_TYPE_TEMPLATES: Record<string, { name: string; icon: string; fields: DocSchemaField[] }> = {
  chief_complaint: { name: '主诉+现病史', icon: '📋', fields: COMPLAINT },
  admission: {
    name: '入院记录',
    icon: '🏥',
    fields: fields(
      ['chief_complaint', '主诉', true, 2, '患者就诊的主要症状及持续时间', '例：腹痛伴发热3天'],
      [
        'present_illness',
        '现病史',
        true,
        6,
        '症状的发生、发展、变化过程',
        '详细描述病人的现病症状发展经过...',
      ],
      [
        'past_medical_history',
        '既往史',
        false,
        4,
        '既往疾病史、手术史、外伤史、输血史、过敏史、预防接种史等',
        '既往疾病史、手术史、过敏史等',
      ],
      [
        'personal_history',
        '个人史',
        false,
        3,
        '出生地、居住地、职业、生活习惯（烟酒嗜好）、冶游史等',
        '职业、生活习惯、烟酒史等',
      ],
      [
        'menstrual_history',
        '婚育史/月经史',
        false,
        2,
        '婚姻状况、生育情况；女性患者记录月经史',
        '婚姻状况、生育情况、月经史等',
      ],
      [
        'family_history',
        '家族史',
        false,
        3,
        '父母、兄弟姐妹及子女的健康状况，有无遗传性疾病、传染病等',
        '父母、兄弟姐妹等相关疾病史',
      ],
      [
        'physical_examination',
        '体格检查',
        false,
        6,
        '一般情况（T、P、R、BP）、皮肤、淋巴结、头颈部、胸部、腹部、脊柱四肢、神经系统等',
        '生命体征、各系统检查所见...',
      ],
      ['specialist_examination', '专科检查', false, 4, '与本专科相关的详细检查', '专科相关的详细检查...'],
      [
        'auxiliary_examination',
        '辅助检查',
        false,
        4,
        '实验室检查、影像学检查、心电图、病理检查等结果',
        '化验、影像、心电图等检查结果',
      ],
      [
        'preliminary_diagnosis',
        '初步诊断',
        false,
        3,
        '主要诊断在前，次要诊断在后',
        '例：1. 急性阑尾炎  2. 高血压病2级',
      ],
      ['treatment_plan', '诊疗计划', false, 4, '进一步检查、治疗方案、护理要点等', '进一步检查、治疗方案...'],
    ),
  },
  first_course: {
    name: '首次病程记录',
    icon: '📝',
    fields: fields(
      [
        'case_characteristics',
        '病例特点',
        true,
        8,
        '总结归纳患者的主要临床特征，包括主诉、病史要点、阳性体征、辅助检查结果等',
        lines(
          '1. 患者基本情况（性别、年龄等）',
          '2. 主要症状及特点',
          '3. 重要阳性体征',
          '4. 辅助检查异常结果',
        ),
      ],
      ['preliminary_diagnosis', '初步诊断', true, 2, '根据病例特点做出的初步诊断', '例：急性阑尾炎'],
      [
        'diagnosis_basis',
        '诊断依据',
        false,
        6,
        '支持该诊断的临床证据',
        lines('1. 病史方面：...', '2. 症状方面：...', '3. 体征方面：...', '4. 辅助检查：...'),
      ],
      [
        'differential_diagnosis',
        '鉴别诊断',
        false,
        6,
        '列出需要鉴别的疾病及鉴别要点',
        lines('1. XX疾病：与本病相似点...，但本患者...，故可排除', '2. XX疾病：...'),
      ],
      [
        'treatment_plan',
        '诊疗计划',
        false,
        6,
        '包括进一步检查、治疗方案、护理措施等',
        lines('1. 进一步完善检查：...', '2. 治疗方案：...', '3. 护理措施：...', '4. 病情观察要点：...'),
      ],
    ),
  },
}
/**
 * Has the same fields as the chief_complaint template but a neutral name and icon, as the kind of
 * document isn't known.
 */
const OTHER = { name: '病历', icon: '📄', fields: COMPLAINT }

/** Name, icon and fields of the document that a section asks for. */
export function documentOf({ doc_schema, case_type = '' }: AssessmentSection) {
  // Asking for own properties keeps a type such as "constructor" from finding something inherited.
  // Below, name, icon and fields fall back one by one: a schema with a name but an empty field
  // list keeps its name and gets the template's fields. Those are handed out as the shared array,
  // not a copy, so callers mustn't change them in place.
  const template = Object.hasOwn(CASE_TYPE_TEMPLATES, case_type) ? CASE_TYPE_TEMPLATES[case_type]! : OTHER
  return {
    name: doc_schema?.name || template.name,
    icon: doc_schema?.icon || template.icon,
    fields: doc_schema?.fields?.length ? doc_schema.fields : template.fields,
  }
}

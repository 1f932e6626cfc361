import type { CaseFile, Patient } from '../case'
import { bodyOf } from '../catalogue'
import { hear } from '../listener/hear'
import { mentioned } from '../naming'
import { recall } from '../recall'
import { examine } from '../results'
import { sheetOf } from '../sheet'
import { isSymptom } from '../symptoms'
import { isFact, type Topic } from '../topics'

export const he = ({ gender }: Patient) => (gender === '男' ? '他' : '她')
/** Lines speak of "him", whoever it is this time; "其他" and "氯雷他定" speak of nobody. */
export const ofHim = (text: string, patient: Patient) =>
  text.replace(/(?<![其雷舒培厄])[他她](?!们|人|汀|唑|克莫|培|巴唑|莫昔|尼|滨|扎|达唑)/g, he(patient))

const VITALS: Record<string, string> = { 脉搏: '心率', 指脉氧饱和度: '血氧' }
const short = (text: string) => text.replace(/ 次\/分，律齐| 次\/分| mmHg|（.*?）/g, '')

/** What an examination that a question names has shown, in a few words. */
export function reading(now: CaseFile, patient: Patient, question: string) {
  // "用胰岛素" names a drug, not the test.
  const named = mentioned(question.replace(/胰岛素(?!.{0,3}(水平|测|查))/g, '')).slice(0, 4)
  const texts = named.flatMap(({ type, item, value }) => {
    if (type === 'physical') return `${VITALS[item] ?? item} ${short(bodyOf(now, item))}`
    const { items } = examine(now, patient, type, [value ?? item], '').payload
    const rows = items.filter(({ ref_range }) => ref_range)
    const off = rows.filter(({ abnormal }) => abnormal !== 'normal')
    if (type === 'imaging') return items.map((one) => one.impression ?? one.value)
    const told = (off.length ? off : rows.slice(0, 1)).slice(0, 3)
    return told.length ? told.map((one) => `${one.name} ${one.value}`) : `${item}没有异常`
  })
  return [...new Set(texts.map((text) => text.replace(/。$/, '')))].join('，')
}

/** The patient's own words as others tell them: "我妈血糖高" becomes "他妈妈血糖高". */
function retold(text: string, patient: Patient) {
  const who = he(patient)
  return text
    .replace(
      /我(爸|妈|哥|姐|弟弟|妹妹|老伴|爱人)/g,
      (_, kin: string) => `${who}${{ 爸: '爸爸', 妈: '妈妈' }[kin] ?? kin}`,
    )
    .replace(/我自己|自己/g, '自己')
    .replace(/我/g, who)
}

/** Those who never were the patient's own doctor speak of him, not to him. */
const addressed = (text: string) =>
  text.replace(
    /他(?!们)|她(?!们)|病人|患者|老人家|老爷子|老太太|孩子(?!们)|(您|你)(爱人|父亲|母亲|爸|妈|儿子|女儿)/g,
    '您',
  )

const LIFE: ReadonlySet<Topic> = new Set<Topic>([
  'name',
  'worry',
  'idea',
  'wish',
  'opinion',
  'companion',
  'known',
])

/** The patient's own words, unless they speak of whoever may stand here. */
const OTHERS = /您|大夫|医生|老伴|爱人|媳妇|老公|老婆|儿子|女儿|闺女|孩子|陪/
function written(file: CaseFile, patient: Patient, question: string) {
  const match = sheetOf(file, patient).find(question, { asks: true })
  const known = match && match.like >= 0.85 && !match.entry.remark && !match.entry.topic
  return known && !OTHERS.test(match.entry.says) ? match.entry.says : null
}

export interface Fact {
  text: string
  symptom: boolean
  absent: boolean
}

/** What is known of the patient's life and illness, out of a question about him; null where it asks for something else. */
export function history(file: CaseFile, patient: Patient, question: string, self = false): Fact | null {
  for (const { act, meaning, side, certainty, implied } of hear(self ? question : addressed(question), {
    about: file.main,
  })) {
    const topic = meaning as Topic
    if (act !== 'ask' || certainty < 0.6 || !(isSymptom(topic) || isFact(topic))) continue
    // What nobody named can only be the illness, and only its beginning is plain then.
    if (
      implied &&
      !(side === 'onset' && /发病|不舒服|起病|得病|不对劲|^(他|她)?(是)?(什么|啥)时候开始的?$/.test(question))
    )
      continue
    if (!self && LIFE.has(topic)) continue
    const { answer, absent } = recall(file, patient, topic, side)
    const plain = answer.filter((text) => self || !/[您]|大夫|医生/.test(text))
    const text = written(file, patient, self ? question : addressed(question)) ?? plain[0]
    if (!text) continue
    return {
      text: self || file.child ? text : retold(text, patient),
      symptom: isSymptom(topic),
      absent,
    }
  }
  return null
}

/** Asks of earlier times, not of a finding. */
export const PAST = /以前|平时|过敏|怀孕|既往|史$|史吗|得过|犯过|长期|家里|遗传/

/** What the papers say to a question about the patient: a finding, or something out of his history. */
export function fact(now: CaseFile, patient: Patient, question: string) {
  // "白细胞多少以下不能用" asks for a rule.
  if (/以下|以上|标准|正常值|正常范围/.test(question)) return ''
  const named = mentioned(question)
  const past = PAST.test(question) || named.length > 2 || !named.length
  const told = history(now, patient, question)?.text
  if (past && told) return told
  if (named.length) return reading(now, patient, question)
  const word = /CT|核磁|片子?|超声|B超|心电图|胃镜/i.exec(question)?.[0]
  const sight = Object.entries(now.findings.imaging).find(
    ([name]) => word && name.includes(word.replace(/片子?/, 'X线')),
  )
  if (sight) return `${sight[0]}：${sight[1].impression ?? sight[1].value}`
  return word || /结果|化验|检查|报告/.test(question) ? summary(now) : ''
}

/** All that the examinations have shown, in one breath. */
export const summary = ({ care }: CaseFile) =>
  care.tests
    .slice(0, 3)
    .map(([label]) => label)
    .join('，')

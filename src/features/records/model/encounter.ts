/*
 * Works out how an encounter looks in a list: icon and tint from its department, its title, and
 * whether it is over. Each result depends on the record passed in, and missing fields have
 * fallbacks.
 */
import type { ConsultationRecord } from '@/api/consultation'
import { isDiseaseHidden } from '@/features/consultation'

/**
 * The first match wins, so the order matters: 神经外科 fits both 神经 and 外科 and gets 🧠, because that
 * row comes first.
 */
const DEPARTMENTS: ReadonlyArray<readonly [words: RegExp, icon: string]> = [
  [/心血管|心内|心脏/, '❤️'],
  [/呼吸|肺/, '🫁'],
  [/消化|胃肠|肝胆/, '🍽️'],
  [/血液/, '🩸'],
  [/神经|脑/, '🧠'],
  [/内分泌|糖尿|甲状腺/, '🧬'],
  [/肾|泌尿/, '🫘'],
  [/风湿|免疫/, '🦴'],
  [/感染|传染/, '🦠'],
  [/骨/, '🦴'],
  [/外科|普外|胸外|神外/, '🔪'],
  [/妇产|妇科|产科/, '🤰'],
  [/儿科|小儿/, '🧒'],
  [/眼/, '👁️'],
  [/耳鼻|咽喉|五官/, '👂'],
  [/口腔|牙/, '🦷'],
  [/皮肤/, '🧴'],
  [/精神|心理/, '🧠'],
  [/肿瘤|癌/, '🎗️'],
  [/急诊|急救/, '🚑'],
  [/中医/, '🌿'],
]
export const departmentIcon = ({ department = '' }: Pick<ConsultationRecord, 'department'>) =>
  DEPARTMENTS.find(([words]) => words.test(department))?.[1] ?? '🩺'

/**
 * The number and order of the tints decide which one a department gets, so any change here
 * recolours departments.
 */
const TINTS = [
  'from-rose-50 to-pink-100',
  'from-sky-50 to-blue-100',
  'from-violet-50 to-purple-100',
  'from-emerald-50 to-teal-100',
  'from-amber-50 to-orange-100',
  'from-cyan-50 to-sky-100',
  'from-fuchsia-50 to-pink-100',
  'from-lime-50 to-green-100',
  'from-indigo-50 to-blue-100',
]
/** Always the same for one department. */
export function pastelTint({ department, symptom }: Pick<ConsultationRecord, 'department' | 'symptom'>) {
  // Math.imul keeps the product within 32 bits and >>> 0 makes the sum unsigned, so the remainder
  // is never a negative index. 'AB' gives 65, then 65 * 31 + 66 = 2081, and 2081 % 9 = 2 picks the
  // violet tint.
  let hash = 0
  for (const letter of (department || symptom || '').split(''))
    hash = (Math.imul(hash, 31) + letter.charCodeAt(0)) >>> 0
  return TINTS[hash % TINTS.length]
}

/** The disease, as far as it may be told. */
export const encounterTitle = (one: ConsultationRecord) =>
  isDiseaseHidden(one) ? '🎲 盲盒模式' : one.symptom || '未填写主诉'

/**
 * Both ways of ending count; any other status, also a missing one, means unfinished.
 */
export const isFinished = ({ status }: ConsultationRecord) => status === 'ended' || status === 'auto_ended'

/** For as long as the backend hasn't named its scenarios. */
export const SCENARIO_NAMES: Record<string, string> = {
  outpatient_visit: '门诊接诊',
  admission_intake: '入院接诊',
  informed_consent: '知情同意谈话',
  referral: '会诊',
  handover: '交接班与转科',
  discharge: '出院与死亡告知',
  ward_round: '上级医师查房',
  case_discussion: '病例讨论',
  emergency: '抢救与危急值处置',
  procedure: '操作与围术期',
}

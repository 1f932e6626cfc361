import { CURLY_HAIRED_PERSON, HEALTH_WORKER, MAN_TEACHER, WOMAN_DOCTOR } from '@/lib/emoji'

export type { Scenario } from '@/api/consultation'

export const DEFAULT_SCENARIO = 'outpatient_visit'

/** The counterpart in each scenario: name, avatar and whether it is the patient. */
const counterpart = (name: string, avatar: string, isPatient = false) => ({ name, avatar, isPatient })

const PATIENT = counterpart('患者', CURLY_HAIRED_PERSON, true)

export const SCENARIO_COUNTERPARTS: Record<string, typeof PATIENT> = {
  outpatient_visit: PATIENT,
  admission_intake: PATIENT,
  informed_consent: counterpart('家属', '👪'),
  referral: counterpart('会诊医师', HEALTH_WORKER),
  handover: counterpart('接班医师', HEALTH_WORKER),
  discharge: counterpart('患者/家属', '👪'),
  ward_round: counterpart('上级医师', MAN_TEACHER),
  case_discussion: counterpart('讨论组', '👥'),
  emergency: counterpart('值班护士', WOMAN_DOCTOR),
  procedure: counterpart('带教术者', MAN_TEACHER),
}

/** Old consultations name no scenario, and one that is new to this version is played like a visit. */
const counterpartOf = (type?: string | null) => SCENARIO_COUNTERPARTS[type || DEFAULT_SCENARIO] ?? PATIENT

export const scenarioCounterpartName = (type?: string | null) => counterpartOf(type).name
export const scenarioCounterpartAvatar = (type?: string | null) => counterpartOf(type).avatar
export const scenarioCounterpartIsPatient = (type?: string | null) => counterpartOf(type).isPatient

export const SCENARIO_ICONS: Record<string, string> = {
  outpatient_visit: '🩺',
  admission_intake: '🛏️',
  informed_consent: '🖋️',
  referral: '🔄',
  handover: '🤝',
  discharge: '🏠',
  ward_round: '📋',
  case_discussion: '🗣️',
  emergency: '🚨',
  procedure: HEALTH_WORKER,
}

export const scenarioIcon = (type?: string | null) => SCENARIO_ICONS[type || DEFAULT_SCENARIO] ?? '🎭'

/** Only here the trainee doesn't know the diagnosis yet, so that it can be hidden. */
export const BLIND_SCENARIO_TYPES = ['outpatient_visit', 'admission_intake']

export const isBlindScenario = (type?: string | null) =>
  BLIND_SCENARIO_TYPES.includes(type || DEFAULT_SCENARIO)

/** The other scenarios, as the step of the disease mode calls them. */
const SCENARIO_LABELS: Record<string, string> = {
  ward_round: '教学查房',
  informed_consent: '知情同意',
  referral: '会诊',
  handover: '交接班',
  discharge: '出院指导',
  emergency: '急危抢救',
  procedure: '手术记录',
  case_discussion: '病例讨论',
}
export const scenarioLabel = (type: string) => SCENARIO_LABELS[type] ?? '当前场景'

import type { AssessmentSection, ScenarioMeta } from '@/api/assessment'
import { HEALTH_WORKER, MAN_DOCTOR } from '@/lib/emoji'
import type { PatientProfile } from '@/store/types'
import { sectionKey } from '../../sections'
import type { Attempt } from '../useAttempt'

/** One entry of a talk: a line, or the result of a clinical action. */
export interface AssessmentChatMessage {
  role?: 'user' | 'assistant'
  content?: string
  guided?: boolean
  kind?: string
  payload?: unknown
  timestamp?: string
}

const COUNTERPARTS: Record<string, string> = { patient: '🧑', family: '👪', colleague: HEALTH_WORKER }

/** Who speaks in a scenario, and what the candidate knows. */
export function scenarioRoles(meta?: ScenarioMeta | null) {
  const { counterpart_kind = 'patient', counterpart_role, student_role, disease_disclosed } = meta ?? {}
  const avatar = Object.hasOwn(COUNTERPARTS, counterpart_kind) ? COUNTERPARTS[counterpart_kind]! : '🧑'
  return {
    avatar,
    counterpart: `${avatar} ${counterpart_role || '患者'}`,
    candidate: `${MAN_DOCTOR} ${student_role || '医生'}`,
    disclosed: disease_disclosed === true,
  }
}

/** The talk that a document is written about: the one that the section names, else the first. */
export function encounterOf({ sections, stays }: Attempt, section: AssessmentSection) {
  const talks = sections.filter(({ type }) => type === 'consultation')
  const linked = talks.find(({ id }) => id && id === section.linked_consultation_id) ?? talks[0]
  const stored = linked && stays.stored.get(sectionKey(sections, linked))
  const scenario = section.scenario_meta ?? linked?.scenario_meta
  const { disease = '' } = (stored?.answers.diagnosis ?? {}) as { disease?: string }
  return {
    scenario,
    roles: scenarioRoles(scenario),
    patient: (stored?.material.patient_info ?? linked?.patient_info ?? null) as PatientProfile | null,
    transcript: (stored?.answers.messages ?? []) as AssessmentChatMessage[],
    diagnosis: disease,
  }
}
export type Encounter = ReturnType<typeof encounterOf>

/** Either name may be the longer one. */
export function sameDisease(one = '', other = '') {
  const [mine, right] = [one.trim(), other.trim()]
  return Boolean(mine && right) && (mine.includes(right) || right.includes(mine))
}

export const isMale = (patient?: PatientProfile | null) => ['male', '男'].includes(patient?.gender ?? '')

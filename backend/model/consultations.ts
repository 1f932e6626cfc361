/*
 * Keeps the table of training talks and derives from a stored row what other code needs: its case,
 * its patient, the doctor's lines, the examinations and the record that pages show. No timer runs
 * here: consultationsOf and consultationById pass rows through closeForgotten, so it is reading
 * that ends a stale talk and writes the end back. Case and patient are rebuilt on demand from
 * disease_id, patient_info and the row's id. The daily quota is counted from the rows as well, so
 * there is no counter to reset at midnight.
 */
import type { GuidedState } from '@/store/types'
import { HOUR, isMember, midnight, refuse, table, type Person } from '../core'
import { cases } from '../seed/cases'
import { seedConsultations } from '../seed/consultations'
import type { CaseFile, Patient } from '../simulator/case'
import type { Line } from '../simulator/coverage'
import { histories, readPatient } from '../simulator/people'
import type { ExamMessage } from '../simulator/results'
import type { Briefing, ScenarioKey } from '../simulator/scenarios'
import type { EvaluationData } from '../simulator/score'
import { customCase } from './customPatients'

export interface SpokenMessage {
  sender: 'doctor' | 'patient'
  content: string
  timestamp: string
  guided?: boolean
}
/** A rating scale that was filled in, or orders that were written. */
export interface FormMessage {
  sender: 'system'
  kind: 'scale' | 'orders'
  content: string
  timestamp: string
  payload: Record<string, unknown>
}
export type Message = SpokenMessage | ExamMessage | FormMessage

export interface Consultation {
  id: string
  doctor_id: string
  /**
   * Id of a seeded case or of a custom patient; knownCase looks in that order.
   */
  disease_id: string
  symptom: string
  department: string
  mode: 'text' | 'voice'
  status: 'in_progress' | 'ended' | 'auto_ended'
  disease_mode: 'blind' | 'specified'
  blind_random_dept: boolean
  scenario_type: ScenarioKey
  scenario_briefing: Briefing | null
  guided_state: GuidedState | null
  start_time: string
  end_time: string | null
  duration: number
  chat_history: Message[]
  patient_info: Record<string, unknown> | null
  disease_info: null
  user_diagnosis: string
  diagnosis_correct: boolean | null
  ai_score: number | null
  manual_score: number | null
  manual_comment: string
  evaluation: EvaluationData | null
}

export const consultations = table<Consultation>('consultations', seedConsultations, {
  owner: (one) => one.doctor_id,
})

const MOST_ROUNDS = 10

/** How a talk with this patient opens: the guide asks first where the patient was made so. */
export function guidedStateOf(patient: Record<string, unknown> | null): GuidedState | null {
  const { enabled, rounds } = (patient?.guided_config ?? {}) as Record<string, unknown>
  // Rounds of 12.7 are floored to 12 and cut to 10. What is not a number becomes 0, and 0 or less
  // means that the guide stays off.
  const rounds_total = Math.min(Math.floor(Number(rounds)) || 0, MOST_ROUNDS)
  return enabled === true && rounds_total > 0 ? { active: true, rounds_total, rounds_done: 0 } : null
}

const FORGOTTEN = 72 * HOUR

/** A talk that nobody went on with for three days has ended by itself. */
function closeForgotten(one: Consultation) {
  if (one.status !== 'in_progress') return one
  const last = one.chat_history.at(-1)?.timestamp ?? one.start_time
  if (Date.now() - Date.parse(last) < FORGOTTEN) return one
  // The talk ends at its last message, or at its start if it has none, not at the moment of this
  // read, so the idle days stay out of end_time and duration. The new status makes later reads
  // return at the first check.
  const end = { status: 'auto_ended', end_time: last, duration: activeSeconds(one, last) }
  return consultations.change(one.id, (ended) => Object.assign(ended, end))
}

const LONGEST_PAUSE = 5 * 60

/** How long somebody was at it until `end`: longer pauses count as five minutes. */
export function activeSeconds(
  { start_time, chat_history }: Pick<Consultation, 'start_time' | 'chat_history'>,
  end: string,
) {
  const moments = [start_time, ...chat_history.map(({ timestamp }) => timestamp), end].map(Date.parse)
  const gaps = moments.slice(1).map((moment, index) => (moment - moments[index]!) / 1000)
  // Start at 0 s, messages at 60 s and 1000 s, end at 1010 s: the gaps 60, 940 and 10 count as 60
  // + 300 + 10 = 370. A moment earlier than the one before it adds 0 instead of taking time away.
  return Math.round(gaps.reduce((sum, gap) => sum + Math.min(Math.max(gap, 0), LONGEST_PAUSE), 0))
}

/** Every consultation of a person, the latest first. */
export const consultationsOf = (userId: string) =>
  consultations
    .all()
    .filter((one) => one.doctor_id === userId)
    .map(closeForgotten)
    .sort((one, other) => (one.start_time < other.start_time ? 1 : -1))

export function consultationById(id: unknown) {
  const found = consultations.get(id)
  return found && closeForgotten(found)
}

/**
 * customCase does not look at the removed flag, so old talks keep their case after the patient has
 * left the library.
 */
const knownCase = ({ disease_id }: Consultation) =>
  cases.find(({ id }) => id === disease_id) ?? customCase(disease_id)
export const caseOf = (one: Consultation): CaseFile => knownCase(one) ?? refuse(404, '这个病例已经下架')
/**
 * The day of the talk is set after the spread so that it wins, whenever the record is read.
 */
export const patientOf = (one: Consultation): Patient => ({
  ...readPatient(caseOf(one), one.patient_info ?? {}, one.id),
  today: one.start_time,
})

export const linesOf = ({ chat_history }: Consultation): Line[] =>
  chat_history.flatMap((message) => (message.sender === 'doctor' ? [message] : []))
/**
 * Examinations are told apart by exclusion: a further kind of system message counts as one until
 * it is named here.
 */
const isExam = (message: Message): message is ExamMessage =>
  message.sender === 'system' && message.kind !== 'scale' && message.kind !== 'orders'
export const examsOf = ({ chat_history }: Consultation) => chat_history.filter(isExam)

/** The record as pages read it; a patient's histories are told once the talk is over. */
export function shownRecord(one: Consultation) {
  const { evaluation: _evaluation, ...record } = one
  // Without the knownCase check, caseOf would refuse a withdrawn case and the whole record with
  // it.
  if (one.status === 'in_progress' || !one.patient_info || !knownCase(one)) return record
  return { ...record, patient_info: { ...one.patient_info, ...histories(caseOf(one), patientOf(one)) } }
}

const DAILY = 20

export function quotaOf(person: Person) {
  const today = midnight()
  // Talks count by when they started, whatever became of them.
  const used = consultationsOf(person.id).filter((one) => Date.parse(one.start_time) >= today).length
  return { used, limit: isMember(person) ? null : DAILY }
}

/** Members train as often as they like, everybody else so many times a day. */
export function ensureQuota(person: Person) {
  const { used, limit } = quotaOf(person)
  // With 19 talks started today the next one passes; with 20 it is refused.
  if (limit !== null && used >= limit) refuse.quota('今日训练次数已用完，开通会员可无限畅练', 'consultation')
}

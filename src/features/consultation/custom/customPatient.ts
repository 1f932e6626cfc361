/*
 * Decides whether a custom patient's talk opens guided, puts a chosen patient into the shared
 * store, and turns a list of scores into the points of a polyline. The functions don't call each
 * other, and only choosePatient changes state.
 */
import type { CustomPatient } from '@/api/consultation'
import { store } from '@/store'

export const GUIDED_ROUND_OPTIONS = [
  {
    rounds: 6,
    label: '深 · 6 轮',
    description: '引导最充分：AI 代问 6 轮，病史基本问完，只留查体、检查与诊断给你。适合入门。',
  },
  {
    rounds: 4,
    label: '中 · 4 轮',
    description: '引导适中：AI 代问 4 轮，覆盖现病史主干，其余留给你。',
  },
  {
    rounds: 2,
    label: '轻 · 2 轮',
    description: '引导最少：AI 只帮你破冰开场 2 轮，其余全部自行对话。适合进阶。',
  },
]

export function hasGuidedOpening({ guided_config, guided_dialogues }: CustomPatient) {
  // A config that exists has the last word: enabled with 0 rounds means no guidance, even when
  // dialogues are stored. Without one, a single level that holds a message is enough.
  if (guided_config && typeof guided_config === 'object')
    return guided_config.enabled === true && Number(guided_config.rounds) > 0
  const levels = guided_dialogues?.levels
  return Array.isArray(levels) && levels.some(({ messages }) => Boolean(messages?.length))
}

/** Everything that the last step before a consultation wants to know. */
export function choosePatient(patient: CustomPatient) {
  const department = patient.department || '自定义'
  store.setSelectedDepartment(department)
  store.setSelectedDepartmentModes(null)
  store.setDiseaseMode('specified')
  store.setBlindRandomDept(false)
  store.setSelectedSymptom({ id: patient.disease_id ?? 0, name: patient.disease_name, department })
  store.setSelectedPatientType('ai_random')
  // The two fields after the spread win over the patient's own, so the stored patient carries the
  // same department as the entries above.
  store.setSelectedPatientInfo({ ...patient, department, patient_type: 'member_custom' })
}

/** The scores as a line, 300 wide and 48 high; a single score makes none. */
export function growthCurvePoints(scores: number[]) {
  if (scores.length < 2) return ''
  const lowest = Math.min(...scores)
  // Equal scores have a range of 0, which would make the division below 0 / 0; the 1 keeps y a
  // number.
  const range = Math.max(...scores) - lowest || 1
  return scores
    .map((score, index) => {
      // For 60, 80, 70 the middle score gets x = 4 + 1/2 * 292 = 150 and y = 44 - 20/20 * 40 = 4.
      const x = 4 + (index / (scores.length - 1)) * 292
      const y = 44 - ((score - lowest) / range) * 40
      return `${x.toFixed(1)},${y.toFixed(1)}`
    })
    .join(' ')
}

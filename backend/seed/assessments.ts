import { LIN, type Seed } from '../core'
import { assessmentIds, assessmentRecordIds } from './ids'

export interface AssessmentSection {
  id: string
  type: 'consultation' | 'medical_case' | 'medical_qc' | 'exam'
  title: string
  /** Share of the total score in per cent. */
  weight: number
  /** Minutes; 0 is untimed. */
  duration: number
}

export interface Assessment {
  id: string
  organization_id: string
  name: string
  description: string
  assessment_type: string
  status: 'published' | 'grading' | 'completed' | 'cancelled'
  start_time: string
  end_time: string
  created_at: string
  duration_minutes: number
  total_questions: number
  sections: AssessmentSection[]
}

export interface AssessmentRecord {
  id: string
  assessment_id: string
  user_id: string
  status: 'pending_verification' | 'in_progress' | 'submitted' | 'grading' | 'graded'
  joined_at: string
  submitted_at: string | null
  total_score: number | null
}

const [planned = '', finished = ''] = assessmentIds
const [finishedRecord = ''] = assessmentRecordIds

/** An assessment that is open, unless told otherwise. */
export const assessment = (fields: Partial<Assessment> & Pick<Assessment, 'id'>): Assessment => ({
  organization_id: 'org1',
  name: '理论考核',
  description: '',
  assessment_type: 'exam',
  status: 'published',
  start_time: '2020-01-01T00:00:00.000Z',
  end_time: '2099-12-31T00:00:00.000Z',
  created_at: '2020-01-01T00:00:00.000Z',
  duration_minutes: 45,
  total_questions: 30,
  sections: [{ id: 's1', type: 'exam', title: '理论', weight: 100, duration: 45 }],
  ...fields,
})

export const seedAssessments = (seed: Seed): Assessment[] => [
  assessment({
    id: planned,
    name: '内科住院医师季度综合考核',
    description: '胸痛患者接诊、首次病程记录与心血管内科理论，三个环节依次完成。',
    assessment_type: 'consultation_case_exam',
    start_time: seed.at(1, '09:00'),
    end_time: seed.at(8, '18:00'),
    created_at: seed.at(-1, '10:30'),
    duration_minutes: 90,
    total_questions: 20,
    sections: [
      { id: 's1', type: 'consultation', title: '急性胸痛接诊', weight: 40, duration: 20 },
      { id: 's2', type: 'medical_case', title: '首次病程记录', weight: 30, duration: 30 },
      { id: 's3', type: 'exam', title: '心血管内科理论', weight: 30, duration: 40 },
    ],
  }),
  assessment({
    id: finished,
    name: '呼吸系统疾病理论考核',
    description: '肺炎、慢阻肺与肺栓塞的诊断和处理。',
    status: 'completed',
    start_time: seed.at(-21, '09:00'),
    end_time: seed.at(-14, '18:00'),
    created_at: seed.at(-23, '16:00'),
    sections: [{ id: 's1', type: 'exam', title: '呼吸内科理论', weight: 100, duration: 45 }],
  }),
]

export const seedAssessmentRecords = (seed: Seed): AssessmentRecord[] => [
  {
    id: finishedRecord,
    assessment_id: finished,
    user_id: LIN,
    status: 'graded',
    joined_at: seed.at(-18, '19:30'),
    submitted_at: seed.at(-18, '20:08'),
    total_score: 86.5,
  },
]

import type {
  AntiCheatConfig,
  AssessmentRemark,
  AssessmentSection as ShownSection,
  ProctorEvent,
  SectionData,
} from '@/api/assessment'
import { LIN, type Seed } from '../core'
import { assessmentIds, assessmentRecordIds } from './ids'

/** A section with what only the server may know of it. */
export interface AssessmentSection extends ShownSection {
  id: string
  title: string
  weight: number
  /** Minutes; 0 is untimed. */
  duration: number
  /** The teaching record to be reviewed. */
  qc_record?: string
  /** The questions, by the name of their paper. */
  paper?: string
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
  pass_score: number
  sections: AssessmentSection[]
  /** Who joins must prove the phone. */
  phone_verify: { allow_sms_fallback: boolean } | null
  anti_cheat_config: AntiCheatConfig | null
  remark_enabled: boolean
  allow_early_submit: boolean
  min_duration_minutes: number
  medical_case_voice_input_enabled: boolean
}

export interface AssessmentRecord {
  id: string
  assessment_id: string
  user_id: string
  status: 'pending_verification' | 'in_progress' | 'submitted' | 'grading' | 'graded'
  joined_at: string | null
  submitted_at: string | null
  total_score: number | null
  /** The device that may go on, and when it was last heard of. */
  device_id: string
  token: string
  seen_at: string
  phone_verified: boolean
  /** Answers by section. */
  sections_data: Record<string, SectionData>
  /** First entries by section; the clocks run from them. */
  entered: Record<string, string>
  remark: AssessmentRemark | null
  events: ProctorEvent[]
  risk_score: number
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
  pass_score: 60,
  phone_verify: null,
  anti_cheat_config: { enabled: true, forbid_copy_paste: true, require_fullscreen: false },
  remark_enabled: true,
  allow_early_submit: true,
  min_duration_minutes: 0,
  medical_case_voice_input_enabled: false,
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
      {
        id: 's1',
        type: 'consultation',
        title: '急性胸痛接诊',
        weight: 40,
        duration: 20,
        patient_id: 'd301s2',
        scenario_type: 'outpatient_visit',
      },
      {
        id: 's2',
        type: 'medical_case',
        title: '首次病程记录',
        weight: 30,
        duration: 30,
        case_type: 'first_course',
      },
      { id: 's3', type: 'exam', title: '心血管内科理论', weight: 30, duration: 40, paper: 'cardiology' },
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

/** An attempt that has just begun, unless told otherwise. */
export const assessmentRecord = (
  fields: Partial<AssessmentRecord> & Pick<AssessmentRecord, 'id' | 'assessment_id' | 'user_id'>,
): AssessmentRecord => ({
  status: 'in_progress',
  joined_at: null,
  submitted_at: null,
  total_score: null,
  device_id: '',
  token: '',
  seen_at: '',
  phone_verified: false,
  sections_data: {},
  entered: {},
  remark: null,
  events: [],
  risk_score: 0,
  ...fields,
})

export const seedAssessmentRecords = (seed: Seed): AssessmentRecord[] => [
  assessmentRecord({
    id: finishedRecord,
    assessment_id: finished,
    user_id: LIN,
    status: 'graded',
    joined_at: seed.at(-18, '19:30'),
    submitted_at: seed.at(-18, '20:08'),
    total_score: 86.5,
  }),
]

/*
 * Defines assessments, their sections and the attempts at them, and builds the assessments that
 * the seeded world starts with. talk, note, review and exam each make one kind of section;
 * assessment joins sections into a whole, works out its minutes and number of questions and fills
 * the rest with the defaults of an open theory test. seedAssessments sets the times relative to
 * the seed, and assessmentAttempts.ts then finds the assessments by id and lays attempts inside
 * their windows. assessmentRecord works the same way for attempts: defaults first, given fields
 * over them.
 */
import type {
  AntiCheatConfig,
  AssessmentRemark,
  AssessmentSection as ShownSection,
  ProctorEvent,
  SectionData,
} from '@/api/assessment'
import type { Seed } from '../core'
import type { AttemptGrade } from '../model/attemptGrading'
import { assessmentPapers } from './assessmentPapers'
import { assessmentIds } from './ids'

/** A section with what only the server may know of it. */
export interface AssessmentSection extends ShownSection {
  /**
   * Unique only within its assessment; sections_data, entered and a teacher's section scores are
   * keyed by it.
   */
  id: string
  title: string
  /**
   * Share of the total. In each seeded assessment the weights add up to 100, as 35 + 25 + 15 + 25
   * do in a109.
   */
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
  /**
   * Set by hand and not worked out from the times, so the two have to be kept in step: a109 is
   * completed and its window ended on day -30.
   */
  status: 'published' | 'grading' | 'completed' | 'cancelled'
  /**
   * The default window runs from 2020 to the end of 2099, which is what makes an assessment
   * without times an open one.
   */
  start_time: string
  end_time: string
  created_at: string
  /**
   * The sum of the sections' minutes unless given: 20 + 30 + 40 = 90 for the planned assessment.
   * An untimed section adds nothing.
   */
  duration_minutes: number
  /**
   * Counts exam questions only, so a104, which has just a talk and a note, comes out at 0.
   */
  total_questions: number
  pass_score: number
  sections: AssessmentSection[]
  /** Who joins must prove the phone. */
  phone_verify: { allow_sms_fallback: boolean } | null
  /**
   * On by default. To have none, null must be passed, because a field left out takes the default.
   */
  anti_cheat_config: AntiCheatConfig | null
  remark_enabled: boolean
  allow_early_submit: boolean
  min_duration_minutes: number
  medical_case_voice_input_enabled: boolean
  /** Answers can be read again only when nobody is writing any more. */
  review_after_end?: boolean
}

/**
 * One person's attempt at one assessment. assessmentRecord makes the default objects and arrays
 * anew on each call, so attempts do not share their answers or events.
 */
export interface AssessmentRecord {
  id: string
  assessment_id: string
  user_id: string
  /** Of somebody without an account in this world. */
  user_name?: string
  status: 'pending_verification' | 'in_progress' | 'submitted' | 'grading' | 'graded'
  /**
   * Null for ar112, which still waits for the phone to be verified.
   */
  joined_at: string | null
  /**
   * Null as long as nothing is handed in, as in ar105 and ar106.
   */
  submitted_at: string | null
  /** Out of 100, weighted by section. */
  total_score: number | null
  ai_grade: AttemptGrade | null
  /**
   * May cover fewer sections than the assessment has: for ar109 the teacher marked two of the
   * four.
   */
  teacher_grade: AttemptGrade | null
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

/**
 * The first two of the fixed ids. assessmentAttempts.ts takes the second one too, for its theory
 * sittings, so a new order in assessmentIds would move those attempts to another assessment.
 */
const [planned = '', finished = ''] = assessmentIds

/**
 * Stands in when an assessment is made without sections. It names no paper, so the count falls
 * back to cardiology. The array around it is new each time but this object is shared, so changing
 * it would show in each assessment that uses it.
 */
const THEORY: AssessmentSection = { id: 's1', type: 'exam', title: '理论', weight: 100, duration: 45 }
/**
 * Adds up the top-level questions of the exam sections. Cardiology gives 9, its shared stem
 * counting once.
 */
const questionsIn = (sections: AssessmentSection[]) =>
  sections.reduce((sum, { type, paper = 'cardiology' }) => {
    // A paper name that is not in assessmentPapers counts as 0, in line with the empty list from
    // paperQuestions.
    return sum + (type === 'exam' ? (assessmentPapers[paper]?.length ?? 0) : 0)
  }, 0)

/** An assessment that is open, unless told otherwise. */
export const assessment = ({
  sections = [THEORY],
  ...fields
}: Partial<Assessment> & Pick<Assessment, 'id'>): Assessment => ({
  organization_id: 'org1',
  name: '理论考核',
  description: '',
  assessment_type: 'exam',
  status: 'published',
  start_time: '2020-01-01T00:00:00.000Z',
  end_time: '2099-12-31T00:00:00.000Z',
  created_at: '2020-01-01T00:00:00.000Z',
  duration_minutes: sections.reduce((sum, { duration }) => sum + duration, 0),
  total_questions: questionsIn(sections),
  pass_score: 60,
  phone_verify: null,
  anti_cheat_config: { enabled: true, forbid_copy_paste: true, require_fullscreen: false },
  remark_enabled: true,
  allow_early_submit: true,
  min_duration_minutes: 0,
  medical_case_voice_input_enabled: false,
  sections,
  ...fields,
})

type Rest = Partial<AssessmentSection>
/**
 * Twenty minutes with the patient named by patient_id; rest is spread last and so wins over the
 * fixed values.
 */
const talk = (id: string, title: string, weight: number, patient_id: string, rest: Rest = {}) =>
  ({
    id,
    type: 'consultation',
    title,
    weight,
    duration: 20,
    patient_id,
    scenario_type: 'outpatient_visit',
    ...rest,
  }) satisfies AssessmentSection
const note = (id: string, title: string, weight: number, case_type: string): AssessmentSection => ({
  id,
  type: 'medical_case',
  title,
  weight,
  duration: 30,
  case_type,
})
/**
 * Several assessments may have the same record reviewed, as a107 and a109 do with qr102.
 */
const review = (id: string, title: string, weight: number, qc_record: string): AssessmentSection => ({
  id,
  type: 'medical_qc',
  title,
  weight,
  duration: 25,
  qc_record,
})
/**
 * paper has to be a key of assessmentPapers, or the section ends up without questions.
 */
const exam = (
  id: string,
  title: string,
  weight: number,
  paper: string,
  duration = 40,
): AssessmentSection => ({
  id,
  type: 'exam',
  title,
  weight,
  duration,
  paper,
})

/** What 林知远's hospital has planned, one for each state that somebody can be in. */
export const seedAssessments = (seed: Seed): Assessment[] => [
  assessment({
    id: planned,
    name: '内科住院医师季度综合考核',
    description: '胸痛患者接诊、首次病程记录与心血管内科理论，三个环节依次完成。',
    assessment_type: 'consultation_case_exam',
    start_time: seed.at(1, '09:00'),
    end_time: seed.at(8, '18:00'),
    created_at: seed.at(-1, '10:30'),
    sections: [
      talk('s1', '急性胸痛接诊', 40, 'd301s2'),
      note('s2', '首次病程记录', 30, 'first_course'),
      exam('s3', '心血管内科理论', 30, 'cardiology'),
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
    sections: [exam('s1', '呼吸内科理论', 100, 'respiratory', 45)],
  }),
  assessment({
    id: 'a104',
    name: '门诊接诊基本功考核',
    description: '接诊一位发热伴腰痛的患者，并写好主诉和现病史。',
    assessment_type: 'consultation_case',
    start_time: seed.at(-6, '08:00'),
    end_time: seed.at(1, '08:00'),
    created_at: seed.at(-8, '09:00'),
    medical_case_voice_input_enabled: true,
    sections: [talk('s1', '发热患者接诊', 60, 'd106s2'), note('s2', '主诉与现病史', 40, 'chief_complaint')],
  }),
  assessment({
    id: 'a105',
    name: '急腹症综合考核',
    description: '接诊、病历与理论三个环节，中途退出可以继续作答。',
    assessment_type: 'consultation_case_exam',
    start_time: seed.at(-2, '08:00'),
    end_time: seed.at(2, '20:00'),
    created_at: seed.at(-5, '14:00'),
    sections: [
      talk('s1', '急性腹痛接诊', 40, 'd201s2'),
      note('s2', '主诉与现病史', 25, 'chief_complaint'),
      exam('s3', '急腹症理论', 35, 'abdomen', 30),
    ],
  }),
  assessment({
    id: 'a106',
    name: '内分泌科出科考核',
    description: '理论答卷与一份病案的质控。',
    start_time: seed.at(-3, '08:00'),
    end_time: seed.at(4, '18:00'),
    created_at: seed.at(-7, '10:00'),
    sections: [exam('s1', '内分泌理论', 60, 'endocrine', 25), review('s2', '病案质控', 40, 'qr104')],
  }),
  assessment({
    id: 'a107',
    name: '病历质控专项考核',
    description: '审阅一份住院病案，找出其中的缺陷。',
    assessment_type: 'medical_qc',
    start_time: seed.at(-2, '08:00'),
    end_time: seed.at(5, '18:00'),
    created_at: seed.at(-4, '16:20'),
    sections: [review('s1', '住院病案质控', 100, 'qr102')],
  }),
  assessment({
    id: 'a108',
    name: '腹痛门诊接诊考核',
    assessment_type: 'consultation',
    status: 'grading',
    start_time: seed.at(-6, '08:00'),
    end_time: seed.at(-2, '18:00'),
    created_at: seed.at(-9, '11:00'),
    sections: [talk('s1', '右上腹痛接诊', 100, 'd202s2')],
  }),
  assessment({
    id: 'a109',
    name: '内科住院医师年中综合考核',
    description: '接诊、病历书写、病历质控和理论试卷，由带教老师复核。',
    assessment_type: 'consultation_case_exam',
    status: 'completed',
    start_time: seed.at(-35, '08:00'),
    end_time: seed.at(-30, '18:00'),
    created_at: seed.at(-42, '09:00'),
    sections: [
      talk('s1', '上腹痛患者接诊', 35, 'd103s2'),
      note('s2', '入院记录', 25, 'admission'),
      review('s3', '住院病案质控', 15, 'qr102'),
      exam('s4', '心血管内科理论', 25, 'cardiology'),
    ],
  }),
  assessment({
    id: 'a110',
    name: '外科轮转入科考核',
    description: '外科常见急症的理论基础。',
    status: 'completed',
    start_time: seed.at(-52, '08:00'),
    end_time: seed.at(-48, '18:00'),
    created_at: seed.at(-56, '10:00'),
    sections: [exam('s1', '外科理论', 100, 'abdomen')],
  }),
  assessment({
    id: 'a111',
    name: '妇产科急症接诊考核',
    description: '因考场调整取消，补考时间另行通知。',
    assessment_type: 'consultation',
    status: 'cancelled',
    start_time: seed.at(-1, '08:00'),
    end_time: seed.at(6, '18:00'),
    created_at: seed.at(-10, '09:30'),
    sections: [talk('s1', '停经后腹痛接诊', 100, 'd401s2')],
  }),
  assessment({
    id: 'a112',
    name: '医师定期考核·理论部分',
    description: '进入前需要验证本人手机号。',
    start_time: seed.at(-1, '08:00'),
    end_time: seed.at(9, '18:00'),
    created_at: seed.at(-3, '08:40'),
    phone_verify: { allow_sms_fallback: true },
    sections: [exam('s1', '心血管内科理论', 100, 'cardiology')],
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
  ai_grade: null,
  teacher_grade: null,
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

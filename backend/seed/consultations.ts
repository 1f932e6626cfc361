/*
 * Turns a table of planned encounters into finished or running consultation records by playing
 * each one through the simulator. A row passes from consultation to play, which picks a patient,
 * lays out the doctor's lines, collects the replies and stamps every message from one advancing
 * clock. The exams and lines from that run are then scored, unless the plan sets a status, and
 * newConsultation fills in whatever the row leaves open. Draws are keyed to the row's id, so
 * changing an id changes which questions and exams its talk contains.
 */
import type { Consultation, Message } from '../model/consultations'
import { LIN, now, type Seed } from '../core'
import type { CaseFile, ExamType } from '../simulator/case'
import { hash, pick } from '../simulator/dice'
import { answers, opening } from '../simulator/encounter'
import { generatePatient, standardPatients } from '../simulator/people'
import { examine, type ExamMessage } from '../simulator/results'
import { briefing, isIntake, scenarioOf, type ScenarioKey } from '../simulator/scenarios'
import { evaluate } from '../simulator/score'
import { diagnosed } from '../simulator/verdict'
import { cases } from './cases'
import { talks } from './consultationTalks'
import { consultationIds } from './ids'

/**
 * The disease must equal the disease of an entry in cases exactly, or building the row throws.
 * Leaving status out means the talk ended normally, which is also what allows exams and a score.
 */
interface Plan {
  disease: string
  scenario?: ScenarioKey
  /** Share of what should be asked that was asked; it grows over the months. */
  skill: number
  /**
   * Passed on for generated patients only; a plan with expert set ignores it.
   */
  style?: Record<string, string>
  expert?: boolean
  voice?: boolean
  status?: Consultation['status']
  /**
   * When left out, a row counts as hidden if it names a diagnosis. Set it directly for a hidden
   * case that has no diagnosis yet, as the unfinished asthma row does.
   */
  hidden?: boolean
  /** Named at the end of a hidden case. */
  diagnosis?: string
  randomDepartment?: boolean
  /**
   * The score may be null while the comment stands, for a teacher who wrote a remark without
   * giving a mark.
   */
  teacher?: readonly [score: number | null, comment: string]
}
/**
 * The clock is a time of day on the given day, or one of the words 'now' and 'earlier', which
 * count back from the present and leave day to matter only for the midnight check.
 */
type Row = readonly [id: string, day: number, clock: string, plan: Plan]

/**
 * Ids are taken by position, so reordering consultationIds moves them onto different rows. The
 * list more starts at the sixth id, and its rows carry a fallback id in case the list is shorter.
 */
const [latest = '', marked = '', spring = '', byExpert = '', warm = '', ...more] = consultationIds

/** 林知远's three months, newest first. Notifications point at the named ones. */
const rows: Row[] = [
  [
    latest,
    0,
    'now',
    { disease: '急性心肌梗死', skill: 0.95, style: { difficulty: 'normal', emotion: 'fearful' } },
  ],
  ['c125', 0, 'earlier', { disease: '急性胆囊炎', skill: 0.4, status: 'in_progress' }],
  [
    marked,
    -1,
    '18:32',
    {
      disease: '十二指肠溃疡',
      skill: 0.8,
      expert: true,
      teacher: [
        86,
        '整体思路清楚，能抓住黑便这个关键。两处还可以追问：止痛药吃了多久、每天几粒；头晕是不是站起来才有。',
      ],
    },
  ],
  ['c124', -1, '12:40', { disease: '支气管哮喘', skill: 0.35, status: 'in_progress', hidden: true }],
  [more[0] ?? 'c106', -3, '21:05', { disease: '急性阑尾炎', scenario: 'informed_consent', skill: 1 }],
  [
    'c123',
    -5,
    '20:10',
    { disease: '脑梗死', skill: 0.9, diagnosis: '急性脑梗死', style: { emotion: 'fearful' } },
  ],
  [more[1] ?? 'c107', -8, '19:45', { disease: '社区获得性肺炎', scenario: 'ward_round', skill: 1 }],
  [
    'c122',
    -11,
    '12:25',
    { disease: '2型糖尿病', skill: 0.85, voice: true, style: { comm_style: 'verbose' } },
  ],
  [
    'c121',
    -14,
    '20:30',
    {
      disease: '异位妊娠',
      skill: 0.9,
      scenario: 'admission_intake',
      diagnosis: '宫外孕',
      randomDepartment: true,
    },
  ],
  ['c120', -17, '21:12', { disease: '急性心肌梗死', scenario: 'emergency', skill: 1 }],
  [spring, -19, '20:26', { disease: '急性胆囊炎', skill: 0.8, style: { difficulty: 'hard' } }],
  ['c119', -23, '13:02', { disease: '痛风', skill: 0.5, status: 'auto_ended' }],
  [
    byExpert,
    -27,
    '10:08',
    {
      disease: '急性心肌梗死',
      skill: 0.75,
      expert: true,
      teacher: [
        82,
        '胸痛的性质和放射问得好，心电图开得及时。建议先问出血和近期手术史，再决定抗栓方案；跟病人说话可以再慢一点。',
      ],
    },
  ],
  ['c118', -31, '19:40', { disease: '急性胆囊炎', scenario: 'handover', skill: 1 }],
  ['c117', -35, '20:55', { disease: '肺结核', skill: 0.7, diagnosis: '支气管扩张' }],
  [more[2] ?? 'c108', -39, '12:15', { disease: '肠梗阻', scenario: 'case_discussion', skill: 1 }],
  ['c116', -44, '21:20', { disease: '甲状腺功能亢进症', skill: 0.75, diagnosis: '甲亢' }],
  [
    'c115',
    -48,
    '20:02',
    {
      disease: '急性心肌梗死',
      scenario: 'discharge',
      skill: 1,
      teacher: [null, '能让病人复述用药，这个习惯很好，坚持下去。'],
    },
  ],
  [warm, -52, '20:51', { disease: '抑郁障碍', skill: 0.85, style: { emotion: 'depressed' } }],
  ['c114', -58, '12:48', { disease: '输尿管结石', skill: 0.6 }],
  ['c113', -63, '20:36', { disease: '十二指肠溃疡', scenario: 'referral', skill: 1 }],
  ['c112', -69, '19:28', { disease: '急性阑尾炎', skill: 0.55, scenario: 'admission_intake' }],
  ['c111', -75, '21:40', { disease: '偏头痛', skill: 0.4, status: 'auto_ended' }],
  ['c110', -81, '20:14', { disease: '社区获得性肺炎', skill: 0.5 }],
  ['c109', -86, '19:55', { disease: '高血压病', skill: 0.4, voice: true }],
]

/**
 * The order here is the order in which exams are announced and carried out: physical, then lab,
 * then imaging.
 */
const ORDERS: ReadonlyArray<readonly [ExamType, string]> = [
  ['physical', '我先给您查一下体。'],
  ['lab', '好，接下来抽个血化验一下。'],
  ['imaging', '还需要做个检查，看得更清楚一些。'],
]

/** The questions of somebody who asks this share of what matters, in a doctor's own order. */
function questions(file: CaseFile, id: string, skill: number) {
  // Each question draws its own number from 0 to 99 and stays if that is below skill times 100. At
  // skill 0.4 draws under 40 pass; at skill 1 all of them do.
  const chosen = file.mustAsk.filter((_, index) => hash(`${id}:${index}`) % 100 < skill * 100)
  // Optional questions pass less often: skill 0.4 gives a limit of 24, and even skill 1 stops at
  // 60. The extra "o" in the key separates this draw from that of the required question with the
  // same index.
  const extra = file.optional.filter((_, index) => hash(`${id}:o${index}`) % 100 < skill * 60)
  return [...chosen, ...extra].map(({ ask }) => ask)
}

/**
 * Builds the doctor's side from skill: a fuller greeting above 0.6, then the chosen questions,
 * with courtesies added at higher thresholds. A skill of 0.75 brings the reassurance and the
 * "anything else" question, but not the closing invitation, which starts at 0.85.
 */
function lines(file: CaseFile, id: string, { skill, status }: Plan) {
  const asked = questions(file, id, skill)
  const first =
    skill > 0.6
      ? pick(
          ['您好，我是林医生，您今天哪里不舒服？', '您好，请坐。我姓林，是您的接诊医生，您哪里不舒服？'],
          id,
        )
      : pick(['哪里不舒服？', '您好，怎么了？'], id)
  // A running or automatically ended talk stops after its questions, because the closing lines
  // would make it look properly finished.
  if (status && status !== 'ended') return [first, ...asked]
  // Rounding up puts the larger half before the reassurance: five questions split into three and
  // two. With no questions both halves are empty.
  const middle = Math.ceil(asked.length / 2)
  return [
    first,
    ...asked.slice(0, middle),
    ...(skill > 0.7 ? ['您别担心，慢慢说，我们一起把原因找出来。'] : []),
    ...asked.slice(middle),
    ...(skill > 0.5 ? ['除了这些，还有别的不舒服吗？'] : []),
    ...(skill >= 0.85 ? ['您还有什么想问我的吗？'] : []),
  ]
}

interface Step {
  line: string
  /**
   * Present when the line announces exams; play then requests these names and adds the result
   * message after the patient's reply.
   */
  order?: readonly [ExamType, string[]]
}

/**
 * Combines what is said with what is ordered. Orders come after all the spoken lines, so the talk
 * is complete before the first exam.
 */
function steps(file: CaseFile, id: string, plan: Plan, key: ScenarioKey): Step[] {
  // A scripted talk for the scenario takes precedence over generated lines, and skill then has no
  // influence on what is said.
  const spoken = (talks[key] ?? lines(file, id, plan)).map((line): Step => ({ line }))
  // Exams belong to intake scenarios that ended normally. Any status in the plan, even 'ended',
  // leaves them out.
  if (!isIntake(key) || plan.status) return spoken
  const orders = ORDERS.flatMap(([type, line]): Step[] => {
    // The factor 115 makes exams likelier than questions: skill 0.4 gives a limit of 46, while 0.9
    // gives 103.5 and so keeps every key exam. Drawing by exam name keeps the result independent
    // of list order.
    const names = file.keyExams
      .filter((exam) => exam.type === type && hash(`${id}:${exam.name}`) % 100 < plan.skill * 115)
      .map(({ name }) => name)
    // A type with nothing selected gives no step, so the doctor does not announce a test that is
    // never ordered.
    return names.length ? [{ line, order: [type, names] }] : []
  })
  return [...spoken, ...orders]
}

/** Plays the encounter on a clock: people need time to speak, and results take a while. */
export function play(file: CaseFile, plan: Plan, id: string, start: string) {
  const key = plan.scenario ?? 'outpatient_visit'
  // An expert plan takes the second standard patient of the case and falls back to a generated one
  // if there is none.
  const patient = plan.expert
    ? (standardPatients(file)[1] ?? generatePatient(file, id))
    : generatePatient(file, `p${id}`, plan.style)
  let clock = Date.parse(start)
  // Each call moves the shared clock forward, so calls must follow the order of the chat. A line
  // of 10 characters adds 8 + 5 = 13 seconds, and a reply of 20 characters adds 3 + 5 = 8.
  const later = (seconds: number) => new Date((clock += seconds * 1000)).toISOString()
  const planned = steps(file, id, plan, key)
  const said = planned.map(({ line }) => line)
  // All lines are answered in one call, and the replies are matched to them by index, so said must
  // keep the order of planned.
  const replies = answers(file, patient, key, said)
  const chat: Message[] = [{ sender: 'patient', content: opening(file, patient, key), timestamp: start }]
  const exams: ExamMessage[] = []
  for (const [index, { line, order }] of planned.entries()) {
    const reply = replies[index] ?? ''
    chat.push({ sender: 'doctor', content: line, timestamp: later(8 + line.length * 0.5) })
    chat.push({ sender: 'patient', content: reply, timestamp: later(3 + reply.length * 0.25) })
    if (!order) continue
    const message = examine(file, patient, ...order, later(40))
    // The result goes into both lists: chat shows it in sequence, while exams hands it to the
    // scoring without the spoken messages.
    exams.push(message)
    chat.push(message)
  }
  // A plan with a status ends at its last message; a normally ended talk gets 12 more seconds for
  // closing.
  return { key, patient, chat, said, exams, end: plan.status ? new Date(clock).toISOString() : later(12) }
}

/** A talk of 林知远's about the first case that has just begun, unless told otherwise. */
export const newConsultation = (fields: Partial<Consultation> & Pick<Consultation, 'id'>): Consultation => {
  // Read once, so that the default start and the timestamp of the opening message agree.
  const start_time = fields.start_time ?? now()
  return {
    doctor_id: LIN,
    disease_id: cases[0]!.id,
    symptom: cases[0]!.disease,
    department: cases[0]!.department,
    mode: 'text',
    status: 'in_progress',
    disease_mode: 'specified',
    blind_random_dept: false,
    scenario_type: 'outpatient_visit',
    scenario_briefing: null,
    guided_state: null,
    start_time,
    end_time: null,
    duration: 0,
    chat_history: [{ sender: 'patient', content: cases[0]!.arrives, timestamp: start_time }],
    patient_info: null,
    disease_info: null,
    user_diagnosis: '',
    diagnosis_correct: null,
    ai_score: null,
    manual_score: null,
    manual_comment: '',
    evaluation: null,
    ...fields,
  }
}

function consultation(seed: Seed, [id, day, clock, plan]: Row): Consultation {
  const file = cases.find((one) => one.disease === plan.disease)
  if (!file) throw new Error(`no case file for ${plan.disease}`)
  // 'now' means 24 minutes ago and 'earlier' 70 minutes ago, which keeps the newest rows recent
  // whenever the seed is built.
  const wanted =
    clock === 'now'
      ? seed.ago({ minutes: 24 })
      : clock === 'earlier'
        ? seed.ago({ minutes: 70 })
        : seed.at(day, clock)
  // Shortly after midnight today's talks still began today.
  const start = day === 0 && wanted < seed.at(0, '00:00') ? seed.at(0, '00:00') : wanted
  const { key, patient, chat, said, exams, end } = play(file, plan, id, start)
  const scenario = scenarioOf(key)
  // Separates the two unfinished kinds: in_progress has no end time and a duration of 0, while
  // auto_ended keeps the time of its last message.
  const running = plan.status === 'in_progress'
  const hidden = plan.hidden ?? plan.diagnosis !== undefined
  const diagnosis = plan.diagnosis
    ? { text: plan.diagnosis, correct: diagnosed(file, plan.diagnosis) }
    : undefined
  // Any status suppresses the evaluation, so an automatically ended talk has an end time but no
  // score. The diagnosis key is left out altogether when none was named.
  const evaluation = plan.status
    ? null
    : evaluate({
        file,
        patient,
        scenario: key,
        lines: said.map((content) => ({ content })),
        exams,
        ...(diagnosis ? { diagnosis } : {}),
      })
  return newConsultation({
    id,
    disease_id: file.id,
    symptom: file.disease,
    department: file.department,
    mode: plan.voice ? 'voice' : 'text',
    status: plan.status ?? 'ended',
    disease_mode: hidden ? 'blind' : 'specified',
    blind_random_dept: plan.randomDepartment ?? false,
    scenario_type: key,
    scenario_briefing: briefing(file, patient, scenario),
    start_time: start,
    end_time: running ? null : end,
    duration: running ? 0 : Math.round((Date.parse(end) - Date.parse(start)) / 1000),
    chat_history: chat,
    patient_info: { ...patient },
    user_diagnosis: diagnosis?.text ?? '',
    diagnosis_correct: diagnosis?.correct ?? null,
    ai_score: evaluation?.total_score ?? null,
    manual_score: plan.teacher?.[0] ?? null,
    manual_comment: plan.teacher?.[1] ?? '',
    evaluation,
  })
}

export const seedConsultations = (seed: Seed): Consultation[] => rows.map((row) => consultation(seed, row))

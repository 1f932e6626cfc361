import type { SymptomId } from './symptoms'
import type { Facet, Topic } from './topics'

/** What somebody says when asked: the answer itself, then what comes only on asking further. */
export type Answer = string | readonly [string, ...string[]]

/** What a person knows about one symptom, habit or illness. */
export interface Matter extends Partial<Record<Facet, Answer>> {
  say: Answer
  /** What a guarded person says at first. */
  dodge?: string
}
export type Matters = Partial<Record<Topic, Answer | Matter>>

export type Gender = '男' | '女'

/** One thing the trainee should find out. */
export interface Point {
  label: string
  /** Any of these counts: "fever", "fever.onset" or, for whatever symptom, ".onset". */
  topics: readonly string[]
  /** How a good doctor asks for it. */
  ask: string
  only?: Gender
}

/** One kind of person that the illness is played with. */
export interface Persona {
  gender: Gender
  age: readonly [number, number]
  job: string
  matters?: Matters
}

export type Abnormal = 'normal' | 'high' | 'low' | 'abnormal'
export interface Sight {
  value: string
  impression?: string
  /** Name of a drawing. */
  picture?: string
  normal?: boolean
}
export interface Findings {
  physical: Record<string, string>
  /** Items of the physical examination that the case describes although nothing is wrong with them. */
  normal?: readonly string[]
  /** Measured values by analyte; everything else is within its range. */
  lab: Record<string, number | string>
  imaging: Record<string, Sight>
}

export type ExamType = 'physical' | 'lab' | 'imaging'
export interface KeyExam {
  type: ExamType
  name: string
}

/** Something that can be said in many ways: what it is, and words that show it was said. */
export type Told = readonly [label: string, words: string]
/** The same, with what the other side answers or asks about it. */
export type Talk = readonly [label: string, words: string, line: string]

/** How a patient goes home: what stays and what the treatment left behind; all else is well again. */
export interface Treated {
  /** Findings that no treatment of some days changes, by item. */
  lasting?: string
  physical?: Findings['physical']
  lab?: Findings['lab']
  imaging?: Record<string, string>
}

/** How somebody stands at one moment of an emergency, as the monitor and a look at him tell it. */
export interface Moment {
  temperature: number
  /** 0 when there is none; then nothing else can be measured. */
  pulse: number
  breaths: number
  pressure: readonly [systolic: number, diastolic: number]
  oxygen: number
  mind: string
  look: string
  pupils?: string
  tracing?: Sight
  lab?: Findings['lab']
}

/** An order that would do harm, and how the nurse objects to it. */
export type Harm = readonly [
  label: string,
  words: string,
  objection: string,
  when?: 'at first' | 'until stable',
]

/** Texts may name what the monitor shows at that moment: {体温}, {血压}, {心率}, {血氧}, {血糖}. */
export interface Rescue {
  scene: string
  /** At first, once it turns, once most of it is done. */
  moments: readonly [Moment, Moment, Moment]
  /** What else is found as long as the emergency lasts. */
  finds?: Partial<Findings>
  /** What has to be ordered, and what the nurse reports back. */
  orders: readonly Talk[]
  /** The order without which nothing gets better. */
  turning: string
  never: readonly Harm[]
}

/** An operation or whatever else is done to the patient. */
export interface Procedure {
  name: string
  anaesthesia: string
  seen: readonly Told[]
}

/** What everybody but the patient deals with, once the illness is known. */
export interface Care {
  /** The illness in words that relatives understand. */
  plain: string
  signs: readonly Told[]
  tests: readonly Told[]
  /** Illnesses that had to be told apart. */
  against: readonly Told[]
  treatment: readonly Told[]
  watch: readonly Told[]
  operation: Procedure & {
    plain: string
    steps: readonly Told[]
    risks: readonly Told[]
    instead: Told
  }
  home: { drugs: Told; living: Told; alarm: Told; visit: Told }
  /** Who waits outside, where it isn't just anybody: what they know when asked, what they want, what they still ask for. */
  relative?: { who: string; wants: string; knows: readonly Talk[]; asks: readonly Talk[] }
  /** The colleague called in or taking over. */
  colleague: { purpose: Told; asks: readonly Talk[]; advice: string }
}

export interface CaseFile {
  id: string
  /** Whose sheet of answers this person has, unless his own. */
  sheet?: string
  department: string
  disease: string
  /** Other names under which the diagnosis counts as right. */
  also: readonly string[]
  /** The complaint as a doctor would write it, without naming the illness. */
  complaint: string
  /** First words on entering the room. */
  arrives: string
  chief: Answer
  /** What the talk is about until another symptom comes up. */
  main: SymptomId
  /** The mother speaks for a small child. */
  child?: boolean
  people: readonly Persona[]
  matters: Matters
  /** What was wished for besides the illness; it counts before the sheet. */
  besides?: Matters
  mustAsk: readonly Point[]
  optional: readonly Point[]
  findings: Findings
  keyExams: readonly KeyExam[]
  /** Further examinations that nobody would call superfluous. */
  sensible: readonly string[]
  rescue: Rescue
  treated: Treated
  care: Care
}

export type CommStyle = 'cooperative' | 'verbose' | 'reluctant' | 'elderly_vague' | 'low_literacy'
export type Emotion = 'calm' | 'anxious' | 'depressed' | 'fearful' | 'irritable' | 'denial'
export type Difficulty = 'easy' | 'normal' | 'hard'

/** Who sits opposite: the part of the patient record that shapes the talk. */
export interface Patient {
  id: string
  name: string
  gender: Gender
  age: number
  persona: number
  difficulty: Difficulty
  comm_style: CommStyle
  emotion: Emotion
  comorbidity: 'none' | 'one' | 'multiple'
  /** When the talk takes place. */
  today?: string
}

/*
 * Turns what a candidate handed in into scores, comments and detailed evaluations, and stores none
 * of it. gradeAttempt leaves out the sections without weight, gradeSection sends the rest to a
 * grader by kind, and the results are weighed into one total. A talk is rebuilt from its
 * transcript as a finished consultation, so that evaluate can judge it. A document is graded
 * against the talk it is about, which is why gradeDocument gets the answers of the other sections
 * too.
 */
import type { AssessmentSection as ShownSection, SectionData } from '@/api/assessment'
import type { QcAnnotation } from '@/api/medicalQc'
import { newConsultation } from '../seed/consultations'
import { assessmentPapers } from '../seed/assessmentPapers'
import type { AssessmentRecord, AssessmentSection } from '../seed/assessments'
import { teachingRecords } from '../seed/records'
import { isExamType } from '../simulator/catalogue'
import { listed } from '../simulator/marks'
import { isIntake, scenarioOf, type ScenarioKey } from '../simulator/scenarios'
import { evaluate } from '../simulator/score'
import { diagnosed } from '../simulator/verdict'
import { assessedPatient } from './assessedPatients'
import { examsOf, linesOf, type Message } from './consultations'
import { DOCUMENT_TYPES, documentType, type DocumentType } from './docTypes'
import { markPaper, summarise, type PaperAnswers } from './paperGrading'
import { grade as gradeMarks } from './qcGrading'
import { gradeRecord } from './recordGrading'
import { materialOf } from './recordMaterial'

export type Answers = Record<string, SectionData>

/** One grader's opinion of an attempt, by section. */
export interface AttemptGrade {
  total_score: number
  comments: string
  section_scores: Record<string, number>
  section_comments: Record<string, string>
  /** What the section's review shows at length. */
  section_evaluations?: Record<string, Record<string, unknown>>
}

/**
 * The graders' common result. A grader gives null instead when it can't find the patient or record
 * to grade against, and gradeAttempt then fills in a zero.
 */
interface SectionGrade {
  score: number
  comment: string
  evaluation: Record<string, unknown>
}

/**
 * One decimal place: 86.25 becomes 86.3.
 */
const round = (score: number) => Math.round(score * 10) / 10
/**
 * Submitted values are of unknown type; one of the wrong type reads as empty here, so the graders
 * needn't check again.
 */
const list = (value: unknown) => (Array.isArray(value) ? (value as unknown[]) : [])
const text = (value: unknown) => (typeof value === 'string' ? value : '')

/** Weighted by section; one without a score counts as nothing. */
export function weighted(sections: readonly AssessmentSection[], scores: Record<string, number>) {
  // Weights needn't add up to 100, since their sum is the divisor: 80 at weight 3 and 50 at weight
  // 1 give 290 / 4 = 72.5. Without any weight the divisor is 1 and the result 0.
  const whole = sections.reduce((sum, { weight }) => sum + weight, 0)
  return round(sections.reduce((sum, { id, weight }) => sum + (scores[id] ?? 0) * weight, 0) / (whole || 1))
}

/** What counts in the end: the teacher's word where there is one. */
export const finalScores = ({
  ai_grade,
  teacher_grade,
}: Pick<AssessmentRecord, 'ai_grade' | 'teacher_grade'>): Record<string, number> => ({
  ...ai_grade?.section_scores,
  ...teacher_grade?.section_scores,
})

export interface TalkLine {
  sender: 'doctor' | 'patient' | 'system'
  content: string
  timestamp: string
  guided?: boolean
  kind?: string
  payload?: object
}

const isFinding = (one: unknown) => {
  const { name, value } = (one ?? {}) as Record<string, unknown>
  return typeof name === 'string' && typeof value === 'string'
}

/** What a clinical action brought, as far as a page can have got it from here. */
function resultIn(kind: unknown, payload: unknown): TalkLine['payload'] | null {
  if (typeof payload !== 'object' || payload === null) return null
  if (kind === 'scale' || kind === 'orders') return payload
  const { type, items, ordered } = payload as Record<string, unknown>
  if (!isExamType(type)) return null
  // Entries of the wrong shape are dropped one by one, so the rest of an examination still counts.
  return {
    ...payload,
    items: list(items).filter(isFinding),
    ordered: list(ordered).filter((name) => typeof name === 'string'),
  }
}

/** A candidate's transcript as everybody else keeps talks. */
export const transcriptOf = ({ messages }: Partial<SectionData> = {}): TalkLine[] =>
  list(messages).flatMap((message) => {
    // A role makes a message a spoken line, and any role but user is taken for the patient.
    // Without one it is a clinical action, kept as a system line if resultIn accepts it and
    // dropped otherwise.
    const { role, content, timestamp, guided, kind, payload } = (message ?? {}) as Record<string, unknown>
    const line = { content: text(content), timestamp: text(timestamp) }
    if (role) return { ...line, sender: role === 'user' ? 'doctor' : 'patient', guided: guided === true }
    const result = resultIn(kind, payload)
    return result ? { ...line, sender: 'system', kind: text(kind), payload: result } : []
  })

export const scenarioKey = ({ scenario_type }: ShownSection) => scenarioOf(scenario_type).key as ScenarioKey

/** The diagnosis that a candidate had to find. */
export const namedDisease = ({ diagnosis }: Partial<SectionData> = {}) =>
  text((diagnosis as { disease?: unknown } | undefined)?.disease).trim()

/**
 * A diagnosis is due only in an intake scenario whose disease wasn't disclosed beforehand.
 * gradeTalk goes by this both for what evaluate gets and for the verdict in the comment.
 */
export const mustName = (section: ShownSection) =>
  isIntake(scenarioKey(section)) && !section.scenario_meta?.disease_disclosed

function talkOf(section: ShownSection, data?: SectionData) {
  const found = assessedPatient(section.patient_id)
  if (!found) return null
  const { file, patient } = found
  const chat_history = transcriptOf(data)
  // The first timestamp that parses; a missing one has become an empty string, for which
  // Date.parse gives NaN. It dates both the consultation and the patient's today. If there is
  // none, neither field is set here.
  const start = chat_history.find(({ timestamp }) => Date.parse(timestamp))?.timestamp
  return {
    file,
    talk: newConsultation({
      id: patient.id,
      disease_id: file.id,
      symptom: file.disease,
      department: file.department,
      scenario_type: scenarioKey(section),
      status: 'ended',
      patient_info: { ...patient },
      chat_history: chat_history as Message[],
      ...(start && { start_time: start }),
    }),
    patient: { ...patient, ...(start && { today: start }) },
  }
}

/**
 * For each key in dimensions_meta there must be a property of that name with a score and a
 * comment. commentOf and summaryOf read it through a cast, so the compiler won't notice a missing
 * one.
 */
interface Judged {
  dimensions_meta: Array<{ key: string; name: string }>
  strengths: string[]
  improvement_suggestions: string[]
  [dimension: string]: unknown
}

/** One thing to a place in a list, so that it stays one when it is read again. */
const items = (texts: readonly string[]) => texts.map((one) => one.replace(/[；;]/g, '，').replace(/。$/, ''))

/**
 * One line for each dimension, then the suggestions if there are any, then the summary. The
 * suggestions share a line and are parted by semicolons, so items has to take semicolons out of
 * them first.
 */
function commentOf(evaluation: Judged, summary: string) {
  const dimensions = evaluation.dimensions_meta.map(({ key, name }) => {
    const { score, comment } = evaluation[key] as { score: number; comment: string }
    return `${name}：${Math.round(score)}分${comment ? ` — ${comment}` : ''}`
  })
  const listing = (name: string, texts: string[]) =>
    texts.length ? [`${name}：${items(texts).join('；')}`] : []
  return [...dimensions, ...listing('改进建议', evaluation.improvement_suggestions), `总评：${summary}`].join(
    '\n',
  )
}

/** The best and the worst side in a sentence. */
function summaryOf({ dimensions_meta, ...evaluation }: Judged) {
  const sides = dimensions_meta
    .map(({ key, name }) => ({ name, score: (evaluation[key] as { score: number }).score }))
    .toSorted((one, other) => other.score - one.score)
  const [best, worst] = [sides[0], sides.at(-1)]
  // Scores of 85, 72 and 60 praise the first side and point to the last. If even the best is below
  // 70 nothing is praised, and if the worst reaches 90 nothing is pointed out.
  if (!best || !worst || worst.score >= 90) return '各方面都完成得很好，请保持。'
  return best.score >= 70
    ? `${best.name}做得较好，${worst.name}还需要加强。`
    : `各方面都还需要练习，先从${worst.name}开始。`
}

/**
 * The text in first opens the overall assessment, which goes into both the comment and the
 * evaluation so that the two agree.
 */
function judged(score: number, evaluation: Judged, first = ''): SectionGrade {
  const overall_assessment = first + summaryOf(evaluation)
  return {
    score,
    comment: commentOf(evaluation, overall_assessment),
    evaluation: { ...evaluation, overall_assessment },
  }
}

function gradeTalk(section: AssessmentSection, data: SectionData) {
  const met = talkOf(section, data)
  if (!met) return null
  const { file, talk, patient } = met
  const named = namedDisease(data)
  const correct = diagnosed(file, named)
  // key_issues is taken out to return as improvement_suggestions, the name that Judged asks for.
  // Where no diagnosis is due the field is left out, not passed as a wrong one.
  const { total_score, key_issues, strengths, dimensions_meta, ...rest } = evaluate({
    file,
    patient,
    scenario: talk.scenario_type,
    lines: linesOf(talk),
    exams: examsOf(talk),
    ...(mustName(section) && { diagnosis: { text: named, correct } }),
  })
  const verdict = !mustName(section) ? '' : correct ? '诊断正确。' : named ? '诊断有误。' : '没有给出诊断。'
  return judged(
    total_score,
    { ...rest, dimensions_meta, strengths, improvement_suggestions: key_issues },
    verdict,
  )
}

/** The document that a section asks for, with what belongs in each of its fields. */
export function documentOf({ case_type, doc_schema }: ShownSection): DocumentType {
  const type = documentType(case_type) ?? documentType('chief_complaint')!
  if (!doc_schema?.fields?.length) return type
  // A section's own field is matched by key against the fields of all document types, not just the
  // chosen one. The first match supplies of; a key found nowhere gets an empty list.
  const known = DOCUMENT_TYPES.flatMap(({ fields }) => fields)
  return {
    ...type,
    name: doc_schema.name || type.name,
    fields: doc_schema.fields.map((field) => ({
      ...field,
      of: known.find(({ key }) => key === field.key)?.of ?? [],
    })),
  }
}

/**
 * judged looks these keys up in what gradeRecord returns, so they have to match its evaluation.
 */
const SIDES = [
  { key: 'structure_completeness', name: '结构完整性' },
  { key: 'content_accuracy', name: '内容准确性' },
  { key: 'normative_writing', name: '书写规范性' },
  { key: 'clinical_relevance', name: '临床相关性' },
]

/** What the talk brought that a document is written about: the named one, else the first. */
export function materialFor(
  section: AssessmentSection,
  sections: readonly AssessmentSection[],
  answers: Answers,
) {
  // Without a talk among the sections there is no material; an unanswered talk is still rebuilt,
  // with no lines in it.
  const talks = sections.filter(({ type }) => type === 'consultation')
  const linked = talks.find(({ id }) => id === section.linked_consultation_id) ?? talks[0]
  const met = linked && talkOf(linked, answers[linked.id])
  return met ? materialOf(met.talk) : []
}

function gradeDocument(
  section: AssessmentSection,
  data: SectionData,
  sections: readonly AssessmentSection[],
  answers: Answers,
) {
  const type = documentOf(section)
  const texts = Object.fromEntries(type.fields.map(({ key }) => [key, text(data[key])]))
  const { evaluation, total_score } = gradeRecord(type, texts, materialFor(section, sections, answers))
  const { element_breakdown = [], strengths, improvement_suggestions, ...rest } = evaluation ?? {}
  return judged(total_score ?? 0, {
    ...rest,
    dimensions_meta: SIDES,
    strengths: strengths ?? [],
    missing_fields: element_breakdown.flatMap(({ element, hit }) => (hit ? [] : [element])),
    improvement_suggestions: improvement_suggestions ?? [],
  })
}

export const marksIn = ({ annotations }: Partial<SectionData> = {}) =>
  list(annotations).filter(
    (one): one is QcAnnotation => typeof (one as QcAnnotation | null)?.anchor?.level === 'string',
  )

export const recordUnderReview = ({ qc_record }: AssessmentSection) =>
  teachingRecords.find(({ id }) => id === qc_record)

function gradeReview(section: AssessmentSection, data: SectionData) {
  const record = recordUnderReview(section)
  if (!record) return null
  const report = gradeMarks(record, marksIn(data))
  return { score: report.score, comment: report.comment, evaluation: { ...report } }
}

/**
 * A section that names no paper gets the cardiology one; an unknown name gives a paper without
 * questions.
 */
export const paperOf = ({ paper = 'cardiology' }: AssessmentSection, data?: Partial<SectionData>) =>
  markPaper(assessmentPapers[paper] ?? [], (data?.answers ?? {}) as PaperAnswers)

function gradePaper(section: AssessmentSection, data: SectionData): SectionGrade {
  const marked = paperOf(section, data)
  const { earned, possible, objective, topics, wrong } = summarise(marked)
  // mastery is a fraction here, not a percentage as in weakPoints. Topics from 0.6 up to just
  // below 0.9 are named neither as weak nor as strong.
  const weak = topics.filter(({ mastery }) => mastery < 0.6)
  const strong = topics.filter(({ mastery }) => mastery >= 0.9).map(({ point }) => point)
  // Numbered by the place in the whole paper, so the numbers stay right although questions without
  // a comment are skipped.
  const written = marked.flatMap(({ comment, points }, index) =>
    comment ? [`第${index + 1}题：${points}分 — ${comment}`] : [],
  )
  const overall_assessment = weak.length
    ? `${listed(weak.map(({ point }) => point))}掌握得还不牢，建议对照解析重新梳理。`
    : '各知识点掌握均衡，请保持。'
  // 27 points out of 40 give 67.5; a paper without points gives 0 instead of dividing by zero.
  return {
    score: round((100 * earned) / (possible || 1)),
    comment: [
      `客观题：答对 ${objective.right}/${objective.total}`,
      ...(strong.length ? [`优点：${strong.map((point) => `「${point}」掌握扎实`).join('；')}`] : []),
      ...(weak.length ? [`薄弱环节：${weak.map(({ point }) => point).join('、')}`] : []),
      `总评：${overall_assessment}`,
      ...(written.length ? ['📝 主观题逐题评分', ...written] : []),
    ].join('\n'),
    evaluation: {
      overall_assessment,
      weak_areas: weak.map(({ point, mastery }) => ({
        area: point,
        description: `得分率 ${Math.round(100 * mastery)}%`,
      })),
      error_analysis: wrong,
      knowledge_points: topics,
    },
  }
}

function gradeSection(section: AssessmentSection, sections: readonly AssessmentSection[], answers: Answers) {
  const data = answers[section.id]
  if (!data) return null
  if (section.type === 'consultation') return gradeTalk(section, data)
  if (section.type === 'medical_case') return gradeDocument(section, data, sections, answers)
  return section.type === 'medical_qc' ? gradeReview(section, data) : gradePaper(section, data)
}

/** Grades everything that a candidate handed in, out of nothing but the answers. */
export function gradeAttempt(all: readonly AssessmentSection[], answers: Answers): AttemptGrade {
  // Sections without weight get no score or comment, and materialFor doesn't see them either.
  const sections = all.filter(({ weight }) => weight > 0)
  const graded = sections.map((section) => {
    // A null grade, as for a section without an answer, takes these defaults, so each weighted
    // section has an entry in the results.
    const {
      score = 0,
      comment = '总评：本环节没有作答。',
      evaluation = {},
    } = gradeSection(section, sections, answers) ?? {}
    return { section, score, comment, evaluation }
  })
  const by = <Value>(value: (one: (typeof graded)[number]) => Value) =>
    Object.fromEntries(graded.map((one) => [one.section.id, value(one)]))
  const section_scores = by(({ score }) => score)
  // The best is picked from the others, so a lone section has no best and isn't compared with
  // itself.
  const [worst, ...others] = graded.toSorted((one, other) => one.score - other.score)
  const best = others.at(-1)
  // Several sections with the worst below 90 name both ends. With 90 or more everywhere, or a lone
  // section from 80, there is praise; the last text is for a lone section below 80.
  const comments = !worst
    ? ''
    : best && worst.score < 90
      ? `${graded.length} 个环节中，「${best.section.title}」完成得最好；「${worst.section.title}」失分最多，建议先看这一环节的点评。`
      : worst.score >= 80
        ? '整体完成得很好，基础扎实，请保持。'
        : '请对照逐题解析查漏补缺，薄弱的知识点值得再练一遍。'
  return {
    total_score: weighted(sections, section_scores),
    comments,
    section_scores,
    section_comments: by(({ comment }) => comment),
    section_evaluations: by(({ evaluation }) => evaluation),
  }
}

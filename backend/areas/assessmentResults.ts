/*
 * Grades attempts some time after they are handed in, and serves the list, results, reviews and
 * rankings that follow. Handing in schedules a job that carries only the attempt's id; the job
 * stores the grade, sets the status to graded and notifies the writer. The paths then read the
 * same `attempts` and `assessments` tables. `own` guards both paths for a single attempt,
 * `closedReview` decides whether its answers may be read, and `AGAIN` picks the function that
 * rebuilds a section from them.
 */
import type { Context, Hono } from 'hono'
import type {
  AssessmentGrade,
  AssessmentList,
  AssessmentListItem,
  AssessmentRanking,
  AssessmentResultDetail,
  ReviewContent,
  ReviewQuestion,
  SectionReviewDetail,
} from '@/api/assessment'
import type { QcReport } from '@/api/medicalQc'
import { after, mine, notify, onDue, pageExamples, paged, people, refuse, reply, signedIn } from '../core'
import { assessedPatient } from '../model/assessedPatients'
import {
  documentOf,
  finalScores,
  gradeAttempt,
  marksIn,
  mustName,
  namedDisease,
  paperOf,
  recordUnderReview,
  transcriptOf,
  type AttemptGrade,
} from '../model/attemptGrading'
import { assessmentFor, assessments, attemptOf, attempts, collectLate, onSubmitted } from '../model/attempts'
import { summarise, worth, type Marked } from '../model/paperGrading'
import { shownRecord } from '../model/qcRecords'
import type { Assessment, AssessmentRecord, AssessmentSection } from '../seed/assessments'
import { assessmentRecordIds } from '../seed/ids'
import { scenarioOf } from '../simulator/scenarios'
import { diagnosed } from '../simulator/verdict'

pageExamples({ AssessmentSectionReview: { id: assessmentRecordIds[0]!, sectionId: 's1' } })

const GRADE = 'assessment-grade'
const READING = 3000

// Hands over the id alone, so the job reads the attempt as it is when it falls due.
onSubmitted((id) => after(READING, GRADE, id))

onDue<string>(GRADE, (id) => {
  const attempt = attempts.get(id)
  const assessment = assessments.get(attempt?.assessment_id)
  // By now the attempt may be gone or graded already. Stopping here keeps a repeated job from
  // grading and notifying twice.
  if (attempt?.status !== 'submitted' || !assessment) return
  const ai_grade = gradeAttempt(assessment.sections, attempt.sections_data)
  // Grade, status and total change together, so nobody finds a graded attempt without its score.
  attempts.change(id, (one) =>
    Object.assign(one, { ai_grade, status: 'graded', total_score: ai_grade.total_score }),
  )
  notify(attempt.user_id, {
    title: '考核成绩已发布',
    content: `「${assessment.name}」的成绩出来了，点开查看得分与点评。`,
    notification_type: 'assessment_graded',
    extras: { assessment_id: assessment.id, assessment_name: assessment.name, record_id: id },
  })
})

/**
 * Sections without weight aren't needed to have completed everything. If no section has weight,
 * `every` in `listed` gives true.
 */
const counted = ({ sections }: Assessment) => sections.filter(({ weight }) => weight > 0)

function listed(assessment: Assessment, attempt?: AssessmentRecord): AssessmentListItem {
  // Takes `phone_verify` out of what is sent. The sections are cut down to four fields below, so
  // the list doesn't tell which patient, paper or record awaits.
  const { phone_verify: _private, sections, ...facts } = assessment
  const answered = attempt?.sections_data ?? {}
  return {
    ...facts,
    sections: sections.map(({ id, type, title, weight }) => ({ id, type, title, weight })),
    user_status: attempt?.status ?? 'not_joined',
    user_all_sections_completed: counted(assessment).every(({ id }) => answered[id]?.completed),
    user_score: attempt?.total_score ?? null,
    user_record_id: attempt?.id ?? null,
  }
}

/** What can be done now comes first, then what is still to come, then the past, the latest first. */
function urgency({ user_status = 'not_joined', status, start_time, end_time }: AssessmentListItem) {
  const now = Date.now()
  // Comes first, so an assessment that is over gets 3 even if it was graded. A missing end gives
  // NaN, which is never less than now, and so counts as not over.
  if (status !== 'published' || Date.parse(end_time ?? '') < now) return 3
  if (['submitted', 'grading', 'graded'].includes(user_status ?? '')) return 2
  // A missing start counts as already begun, by the same comparison with NaN.
  return Date.parse(start_time ?? '') > now ? 1 : 0
}

/**
 * The record has to be found before its owner can be checked, so an unknown id gives 404 and
 * somebody else's is refused by `mine`.
 */
function own(c: Context) {
  const attempt = attempts.get(c.req.param('id')) ?? refuse(404, '考核记录不存在')
  mine(c, attempt.user_id)
  const assessment = assessments.get(attempt.assessment_id) ?? refuse(404, '考核不存在')
  return { attempt, assessment }
}

/** Why the answers can't be read again yet, or nothing. */
function closedReview({ status }: AssessmentRecord, { review_after_end, end_time }: Assessment) {
  // Grading comes first whatever the dates are. The callers take an empty string as leave to read.
  if (status !== 'graded') return '成绩公布后可以查看作答详情'
  return review_after_end && Date.now() < Date.parse(end_time) ? '考核结束后可以查看作答详情' : ''
}

/**
 * A grade not given yet makes an empty list, which adds nothing when spread into `grades`. Of the
 * evaluations only those of `medical_qc` sections go along; the others are served with their
 * section.
 */
const shownGrade = (
  grader_type: string,
  grade: AttemptGrade | null,
  { sections }: Assessment,
): AssessmentGrade[] =>
  grade
    ? [
        {
          ...grade,
          grader_type,
          section_evaluations: Object.fromEntries(
            sections.flatMap(({ id, type }) => {
              // False for other types and undefined without an evaluation; both leave the section
              // out.
              const report = type === 'medical_qc' && grade.section_evaluations?.[id]
              return report ? [[id, report as QcReport]] : []
            }),
          ),
        },
      ]
    : []

/**
 * Null when either time is missing, so an unfinished attempt isn't taken for one of 0 seconds.
 * From 08:00:00 to 08:30:00 makes 1800.
 */
const secondsBetween = ({ joined_at, submitted_at }: AssessmentRecord) =>
  joined_at && submitted_at ? Math.round((Date.parse(submitted_at) - Date.parse(joined_at)) / 1000) : null

/** Equal scores share a rank. */
function rankingOf({ id }: Assessment, userId: string, most: number): AssessmentRanking {
  const scores = attempts
    .all()
    .filter(({ assessment_id, status }) => assessment_id === id && status === 'graded')
    .toSorted((one, other) => (other.total_score ?? 0) - (one.total_score ?? 0))
  // The rank is one more than the place of the first equal score: 90, 90 and 70 give 1, 1 and 3.
  // This relies on the sorting above. The name is the person's present one, else the one kept with
  // the attempt, else a word for a closed account.
  const rows = scores.map(({ user_id, user_name, total_score }) => ({
    user_name: people.get(user_id)?.name ?? user_name ?? '已注销',
    total_score,
    rank: scores.findIndex((one) => one.total_score === total_score) + 1,
    is_me: user_id === userId,
  }))
  // Searched in all rows, so people below the top still learn their rank.
  const me = rows.find(({ is_me }) => is_me)
  return {
    top: rows.slice(0, most),
    total: rows.length,
    my_rank: me?.rank ?? null,
    my_score: me?.total_score ?? null,
  }
}

function talkAgain(section: AssessmentSection, { sections_data }: AssessmentRecord): ReviewContent {
  const data = sections_data[section.id]
  const { key, name, studentRole, counterpartRole } = scenarioOf(section.scenario_type)
  // The section may rename either role; the scenario's own names fill in what it leaves out.
  const { student_role = studentRole, counterpart_role = counterpartRole } = section.scenario_meta ?? {}
  const found = assessedPatient(section.patient_id)
  const disease = namedDisease(data)
  // `diagnosis_correct` is null, not false, where there is nothing to judge: no patient found, no
  // disease named, or a section that doesn't ask for one.
  return {
    scenario: { key, name, student_role, counterpart_role },
    patient: found && {
      name: found.patient.name,
      gender: found.patient.gender,
      age_text: `${found.patient.age}岁`,
      department: found.file.department,
      chief_complaint: found.file.complaint,
      disease_name: found.file.disease,
    },
    diagnosis: disease ? { disease } : null,
    diagnosis_correct: found && disease && mustName(section) ? diagnosed(found.file, disease) : null,
    messages: transcriptOf(data),
  }
}

function documentAgain(section: AssessmentSection, { sections_data }: AssessmentRecord): ReviewContent {
  const { name, fields } = documentOf(section)
  const data = sections_data[section.id]
  // Notes get a field of their own only if the form has none and something was written there.
  const notes =
    fields.some(({ key }) => key === 'notes') || !data?.notes ? [] : [{ key: 'notes', label: '备注' }]
  // Answers may be of any type, so each is made into text: 5 becomes '5', and null or a missing
  // value an empty string.
  return {
    case_type_name: name,
    fields: [...fields, ...notes].map(({ key, label }) => ({ key, label, value: String(data?.[key] ?? '') })),
  }
}

function recordAgain(
  section: AssessmentSection,
  { sections_data, ai_grade }: AssessmentRecord,
): ReviewContent {
  const record = recordUnderReview(section)
  // The report is the one stored at grading, or null if there is none; the marks come from the
  // answers as handed in.
  return {
    report: (ai_grade?.section_evaluations?.[section.id] as QcReport | undefined) ?? null,
    record_title: record?.title,
    annotations: marksIn(sections_data[section.id]),
    record: record ? shownRecord(record) : null,
  }
}

/**
 * Calls itself for the parts of a question. `map` passes the place from 0, so the numbers start at
 * 1 and begin again within each question.
 */
const questionAgain = (
  { question, given, points, correct, comment, subs }: Marked,
  place: number,
): ReviewQuestion => ({
  id: question.id,
  order: place + 1,
  type: question.question_type,
  content: question.content,
  image_url: question.image_url,
  points,
  max_points: worth(question),
  is_correct: correct,
  options: question.options,
  my_answer: given,
  correct_answer: question.answer,
  reference_answer: question.reference_answer,
  ...(comment && { ai_grade: { score: points, comment } }),
  explanation: question.explanation,
  knowledge_point: question.knowledge_point,
  ...(subs && { sub_questions: subs.map(questionAgain) }),
})

function paperAgain(section: AssessmentSection, { sections_data }: AssessmentRecord): ReviewContent {
  // Marks the answers anew at each reading; the stored grade isn't consulted for this part.
  const marked = paperOf(section, sections_data[section.id])
  const { right, total } = summarise(marked).objective
  return {
    paper: { title: section.title },
    summary: { objective_total: total, objective_correct: right },
    questions: marked.map(questionAgain),
  }
}

/**
 * Keyed by section type: a new type needs an entry here before its answers can be read again.
 */
const AGAIN = {
  consultation: talkAgain,
  medical_case: documentAgain,
  medical_qc: recordAgain,
  exam: paperAgain,
}

/** What becomes of an attempt: its place in the list, its score, its ranking and its answers to read again. */
export default function assessmentResults(api: Hono) {
  api.get('/assessment/list', (c) => {
    const person = signedIn(c)
    // `collectLate` runs before `listed`, so an attempt left open past its end already shows as
    // handed in; asking for the list can therefore change records. Equal urgency is ordered by the
    // end, the latest first.
    const rows = assessments
      .all()
      .filter(({ organization_id }) => organization_id === person.organization_id)
      .map((assessment) => listed(assessment, collectLate(assessment, attemptOf(assessment, person))))
      .toSorted(
        (one, other) =>
          urgency(one) - urgency(other) || (other.end_time ?? '').localeCompare(one.end_time ?? ''),
      )
    return reply<AssessmentList>(c, paged(c, rows))
  })

  api.get('/assessment/my/:id/detail', (c) => {
    const { attempt, assessment } = own(c)
    const reason = closedReview(attempt, assessment)
    // Scores need only the grading, while the answers may also wait for the end. A graded attempt
    // can thus show its scores with `can_view` false.
    const open = attempt.status === 'graded'
    return reply<AssessmentResultDetail>(c, {
      assessment_id: assessment.id,
      assessment: {
        name: assessment.name,
        pass_score: assessment.pass_score,
        sections: assessment.sections.map((section) => ({
          id: section.id,
          type: section.type,
          title: section.title,
          weight: section.weight,
          medical_record_title: recordUnderReview(section)?.title,
        })),
      },
      total_score: attempt.total_score,
      section_scores: open ? finalScores(attempt) : {},
      grades: open
        ? [
            ...shownGrade('ai', attempt.ai_grade, assessment),
            ...shownGrade('manual', attempt.teacher_grade, assessment),
          ]
        : [],
      review: { can_view: !reason, reason },
      time_spent_seconds: secondsBetween(attempt),
      submitted_at: attempt.submitted_at,
    })
  })

  api.get('/assessment/my/:id/section/:key', (c) => {
    const { attempt, assessment } = own(c)
    const reason = closedReview(attempt, assessment)
    // `can_view` only informs the page; this is what keeps the answers back.
    if (reason) return refuse(403, reason)
    const section =
      assessment.sections.find(({ id }) => id === c.req.param('key')) ?? refuse(404, '没有找到这个环节')
    const { ai_grade, teacher_grade } = attempt
    // Takes the overall remark out, to be told as `ai_comment`, and leaves the rest as the
    // evaluation. Without an evaluation both come out empty.
    const { overall_assessment, ...evaluation } = ai_grade?.section_evaluations?.[section.id] ?? {}
    // A null score means that none was given, which a page can tell from a 0.
    return reply<SectionReviewDetail>(c, {
      section: { display_name: section.title, type: section.type, weight: section.weight },
      score: {
        final: finalScores(attempt)[section.id] ?? null,
        ai: ai_grade?.section_scores[section.id] ?? null,
        manual: teacher_grade?.section_scores[section.id] ?? null,
        manual_comment: teacher_grade?.section_comments[section.id] ?? '',
        ai_comment: typeof overall_assessment === 'string' ? overall_assessment : '',
      },
      content: {
        ...AGAIN[section.type](section, attempt),
        ...(section.type !== 'medical_qc' && { ai_evaluation: evaluation }),
      },
    })
  })

  api.get('/assessment/:id/ranking', (c) => {
    const person = signedIn(c)
    // Missing, unreadable or 0 becomes 10, and the rest is kept within 1 and 50: -5 gives 1 and
    // 200 gives 50.
    const most = Math.min(Math.max(Number(c.req.query('top_n')) || 10, 1), 50)
    return reply<AssessmentRanking>(c, rankingOf(assessmentFor(c, person), person.id, most))
  })
}

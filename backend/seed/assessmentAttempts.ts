/*
 * Builds the attempts that the seeded world starts with by playing sittings through rather than
 * writing finished records down. seedAssessmentRecords looks each assessment up and hands it to
 * sat with who sat it, when, how well and how far. sat gets the answers from answersOf, has them
 * graded if the status asks for it and fills a record through assessmentRecord. A teacher's marks
 * go through teacherGrade and are combined with the automatic ones by finalScores before the total
 * is weighed. The attempt at a112 skips sat, having neither a start nor answers.
 */
import { LIN, type Seed } from '../core'
import { finalScores, gradeAttempt, weighted, type AttemptGrade } from '../model/attemptGrading'
import { answersOf } from './assessmentAnswers'
import { assessmentRecord, seedAssessments, type Assessment, type AssessmentRecord } from './assessments'
import { assessmentIds, assessmentRecordIds } from './ids'

/**
 * Spread into seed.at as its two arguments; negative days lie before the seed's day 0.
 */
type Moment = readonly [day: number, clock: string]
interface Sitting {
  id: string
  from: Moment
  /**
   * Left out while nothing has been handed in; submitted_at is then null.
   */
  to?: Moment
  skill: number
  /**
   * Without one the attempt is LIN's and carries no user_name.
   */
  user?: readonly [id: string, name: string]
  /** How many sections were finished; all of them, unless told otherwise. */
  done?: number
  /**
   * Only 'graded', which is also the default, brings grades and a total.
   */
  status?: AssessmentRecord['status']
  /** A teacher's points and words by section. */
  teacher?: { comments: string; sections: Record<string, readonly [score: number, comment: string]> }
}

function teacherGrade(
  { sections }: Assessment,
  { comments, sections: read }: NonNullable<Sitting['teacher']>,
) {
  // Takes one half out of each [score, comment] pair and keeps it under the same section id.
  const by = <Value>(value: (one: readonly [number, string]) => Value) =>
    Object.fromEntries(Object.entries(read).map(([id, one]) => [id, value(one)]))
  const section_scores = by(([score]) => score)
  // Only sections the teacher marked are weighed: for ar109 that is s1 with 86 (weight 35) and s2
  // with 82 (weight 25), while s3 and s4 stay out of this total.
  return {
    total_score: weighted(
      sections.filter(({ id }) => id in section_scores),
      section_scores,
    ),
    comments,
    section_scores,
    section_comments: by(([, comment]) => comment),
  } satisfies AttemptGrade
}

/** Somebody sits an assessment; what is handed in is graded like everybody's. */
function sat(seed: Seed, assessment: Assessment, sitting: Sitting): AssessmentRecord {
  const { id, from, to, skill, user: [user_id, user_name] = [LIN, undefined], status = 'graded' } = sitting
  const joined_at = seed.at(...from)
  // An undefined end makes slice take every section; done: 2 leaves ar105 without answers for its
  // exam s3.
  const taken = assessment.sections.slice(0, sitting.done)
  const sections_data = answersOf(taken, { name: `${user_id}:${assessment.id}`, skill }, joined_at)
  const graded = status === 'graded'
  const ai_grade = graded ? gradeAttempt(assessment.sections, sections_data) : null
  const teacher_grade = graded && sitting.teacher ? teacherGrade(assessment, sitting.teacher) : null
  return assessmentRecord({
    id,
    assessment_id: assessment.id,
    user_id,
    user_name,
    status,
    joined_at,
    submitted_at: to ? seed.at(...to) : null,
    sections_data,
    ai_grade,
    teacher_grade,
    total_score: graded ? weighted(assessment.sections, finalScores({ ai_grade, teacher_grade })) : null,
  })
}

const COLLEAGUES = [
  ['沈亦白', 0.92],
  ['顾清和', 0.86],
  ['罗嘉树', 0.8],
  ['许念安', 0.77],
  ['程以宁', 0.7],
  ['叶书航', 0.66],
  ['方思齐', 0.62],
  ['丁望舒', 0.55],
  ['魏思远', 0.48],
  ['秦晚舟', 0.4],
] as const

/** 林知远's attempts, one for each state, and those of ten colleagues beside them. */
export function seedAssessmentRecords(seed: Seed): AssessmentRecord[] {
  const known = seedAssessments(seed)
  // The id must be one that seedAssessments makes; for another, sat would throw on reading its
  // sections.
  const at = (id: string) => known.find((one) => one.id === id)!
  const [, theory = ''] = assessmentIds
  const [theoryRecord = ''] = assessmentRecordIds
  return [
    sat(seed, at(theory), { id: theoryRecord, from: [-18, '19:30'], to: [-18, '20:08'], skill: 0.9 }),
    sat(seed, at('a105'), {
      id: 'ar105',
      from: [-1, '19:40'],
      skill: 0.8,
      done: 2,
      status: 'in_progress',
    }),
    sat(seed, at('a106'), { id: 'ar106', from: [-1, '12:30'], skill: 0.75, status: 'in_progress' }),
    sat(seed, at('a107'), {
      id: 'ar107',
      from: [-1, '20:40'],
      to: [-1, '21:12'],
      skill: 0.7,
      status: 'submitted',
    }),
    sat(seed, at('a108'), {
      id: 'ar108',
      from: [-4, '18:50'],
      to: [-4, '19:35'],
      skill: 0.7,
      status: 'grading',
    }),
    sat(seed, at('a109'), {
      id: 'ar109',
      from: [-33, '14:00'],
      to: [-33, '15:42'],
      skill: 0.7,
      teacher: {
        comments:
          '病史采集有条理，黑便、止痛药这两条关键线索都问到了，检查也开得准。病历的现病史写得完整，既往史和诊疗计划还要下功夫。',
        sections: {
          s1: [
            86,
            '开场自然，追问主要症状有层次，查体和化验开得及时。主要不足：1）没有问以前有没有胃病、做没做过胃镜；2）患者说害怕进医院的时候没有回应，直接问了下一个问题；3）结束前没有小结，患者不清楚接下来要做什么。',
          ],
          s2: [
            82,
            '结构完整性：84分 — 诊疗计划没有写\n内容准确性：86分 — 现病史完整\n问题：既往史过于简单；初步诊断没有写出并发症\n改进建议：把出血量的估计写进病史；诊疗计划具体到药物和监测指标',
          ],
        },
      },
    }),
    assessmentRecord({
      id: 'ar112',
      assessment_id: 'a112',
      user_id: LIN,
      status: 'pending_verification',
    }),
    ...COLLEAGUES.flatMap(([name, skill], index) => {
      // Ten users, colleague1 to colleague10. Those at index 1, 5 and 9 also sat a109, as ar311,
      // ar315 and ar319.
      const user = [`colleague${index + 1}`, name] as const
      // Starts run from 10 to 46 past the hour. Nothing pads or carries the number, so an index of
      // 13 would give minute 62.
      const minute = 10 + index * 4
      return [
        sat(seed, at(theory), {
          id: `ar2${index + 10}`,
          user,
          skill,
          from: [-17, `19:${minute}`],
          to: [-17, `20:${minute}`],
        }),
        ...(index % 4 === 1
          ? [
              sat(seed, at('a109'), {
                id: `ar3${index + 10}`,
                user,
                skill,
                from: [-33, `14:${minute}`],
                to: [-33, `15:${minute}`],
              }),
            ]
          : []),
      ]
    }),
  ]
}

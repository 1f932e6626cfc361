/*
 * Gathers a person's scored work from five sources into one shape, Work, and derives the figures
 * of a competence profile from it. worksOf merges and sorts the sources, sidesOf regroups the
 * evaluations by side, and competenceOf feeds the same list to the groups, coverage, trend, peers
 * and closure. Answers to single questions aren't works; they are read separately for the
 * knowledge group, the coverage and the weak points. Averages are null where there is nothing to
 * average, which keeps that apart from a score of 0.
 */
import type { SectionKind } from '@/api/assessment'
import type { CompetenceProfile, Covered, DimensionGroup, TrendMonth } from '@/api/competence'
import { toEvalDimensionList, type EvalDimension } from '../../src/lib/scores'
import { DAY, now } from '../core'
import { DIMENSIONS } from '../seed/records/rules'
import { teachingRecords } from '../seed/records'
import { OTHER_SIDE, SIDES } from '../seed/thinkingAdvice'
import { isIntake, SCENARIOS, scenarioOf } from '../simulator/scenarios'
import { answersOf, weakPoints } from './answers'
import { assessments, attempts } from './attempts'
import { consultationsOf } from './consultations'
import { DOCUMENT_TYPES, documentType } from './docTypes'
import { sessionsOf } from './qcSessions'
import { colleagues } from './rankings'
import { shownSubmission, submissionsOf } from './submissions'
import { recordsOf } from './writtenRecords'

/** Something of a person's that has a score. */
export interface Work {
  kind: keyof typeof KINDS
  title: string
  score: number
  /**
   * worksOf compares this as text, so the sources have to share a format that sorts by time.
   */
  at: string
  /** The scenario, the document type or the assessment. */
  type?: string
  /**
   * Empty for papers and assessments, which count in averages but add nothing to sidesOf.
   */
  sides: EvalDimension[]
}

const KINDS = { consultation: '对话', medical: '病历', exam: '试卷', qc: '质控', assessment: '考核' }

const RECORD_SIDES = [
  { key: 'structure_completeness', name: '结构完整性' },
  { key: 'content_accuracy', name: '内容准确性' },
  { key: 'normative_writing', name: '书写规范性' },
  { key: 'clinical_relevance', name: '临床相关性' },
]

const talksOf = (userId: string): Work[] =>
  consultationsOf(userId).flatMap(({ evaluation, scenario_type: type, symptom, start_time, end_time }) =>
    evaluation
      ? {
          kind: 'consultation' as const,
          title: `${scenarioOf(type).name} · ${symptom}`,
          score: evaluation.total_score,
          at: end_time ?? start_time,
          type,
          sides: toEvalDimensionList(evaluation, []),
        }
      : [],
  )

const documentsOf = (userId: string): Work[] =>
  recordsOf(userId).flatMap(({ ai_score, ai_evaluation, doc_type, heading, created_at }) => {
    const type = documentType(doc_type)
    // A score of 0 stays; only a null score or an unknown document type leaves the record out.
    if (ai_score === null || !type) return []
    return {
      kind: 'medical' as const,
      title: [type.short_name ?? type.name, heading].filter(Boolean).join(' · '),
      score: ai_score,
      at: created_at,
      type: type.doc_type,
      sides: toEvalDimensionList(ai_evaluation?.evaluation, RECORD_SIDES),
    }
  })

const papersOf = (userId: string): Work[] =>
  submissionsOf(userId).map((one) => ({
    kind: 'exam',
    title: one.exam_title,
    score: Math.round(shownSubmission(one).score ?? 0),
    at: one.submitted_at,
    sides: [],
  }))

const controlsOf = (userId: string): Work[] =>
  sessionsOf(userId).flatMap(({ report, record_id, submitted_at }) =>
    report && submitted_at
      ? {
          kind: 'qc' as const,
          title: teachingRecords.find(({ id }) => id === record_id)?.title ?? '病历质控练习',
          score: report.score,
          at: submitted_at,
          sides: DIMENSIONS.flatMap(({ code, name }) => {
            // A dimension that the report has no score for is left out instead of counting as 0.
            const side = report.dimension_scores[code]
            return side ? { key: code, title: name, score: Math.round(side.rate), comment: '' } : []
          }),
        }
      : [],
  )

/**
 * type holds the assessment's id, by which closure finds its sections again.
 */
const assessedOf = (userId: string): Work[] =>
  attempts.all().flatMap(({ user_id, assessment_id: type, total_score, submitted_at }) =>
    user_id === userId && total_score !== null && submitted_at
      ? {
          kind: 'assessment' as const,
          title: assessments.get(type)?.name ?? '考核',
          score: total_score,
          at: submitted_at,
          type,
          sides: [],
        }
      : [],
  )

/** The latest first. */
export const worksOf = (userId: string) =>
  [talksOf, documentsOf, papersOf, controlsOf, assessedOf]
    .flatMap((of) => of(userId))
    .toSorted((one, other) => (one.at < other.at ? 1 : -1))

/** A whole number, or null without anything to go by. */
const mean = (scores: number[]) =>
  scores.length ? Math.round(scores.reduce((sum, score) => sum + score, 0) / scores.length) : null
const scoreOf = (works: Work[]) => mean(works.map(({ score }) => score))

/** The sides on which evaluations have looked, with every score and remark. */
export function sidesOf(works: Work[]) {
  const sides = new Map<string, Array<{ work: Work; side: EvalDimension }>>()
  for (const work of works)
    for (const side of work.sides) {
      // The kind is part of the key, so sides of the same title from talks and documents aren't
      // averaged together.
      const place = `${work.kind}:${side.title}`
      sides.set(place, [...(sides.get(place) ?? []), { work, side }])
    }
  return [...sides.values()].map((from) => {
    // A side comes into being with its first entry, so from is never empty. That entry also
    // supplies the key and the title.
    const { work, side } = from[0]!
    return {
      key: side.key,
      label: side.title,
      /** Also understood beside sides of other work. */
      name: work.kind === 'qc' ? `质控·${side.title}` : side.title,
      from,
      score: mean(from.map((one) => one.side.score)) ?? 0,
    }
  })
}

/**
 * Knowledge points with fewer answers get no figure of their own, but their answers still count in
 * the group's score.
 */
const FEWEST_ANSWERS = 3

function knowledge(userId: string): DimensionGroup {
  const points = new Map<string, boolean[]>()
  const answers = answersOf(userId)
  for (const { knowledge_point, correct } of answers)
    points.set(knowledge_point, [...(points.get(knowledge_point) ?? []), correct])
  // dims shows the points with the most answers, ten at most, and not the weakest ones.
  return {
    key: 'knowledge',
    label: '医学知识',
    score: accuracy(answers.map(({ correct }) => correct)),
    dims: [...points]
      .filter(([, given]) => given.length >= FEWEST_ANSWERS)
      .toSorted(([, one], [, other]) => other.length - one.length)
      .slice(0, 10)
      .map(([label, given]) => ({ key: label, label, score: accuracy(given), sample_count: given.length })),
  }
}
/**
 * Two right out of three average 100, 100 and 0 to 67.
 */
const accuracy = (given: boolean[]) => mean(given.map((right) => (right ? 100 : 0)))

function groupsOf(userId: string, works: Work[]): DimensionGroup[] {
  // The group's score averages the works' total scores, not the sides listed with it, so the two
  // needn't agree. Without works it is null and dims is empty.
  const group = (key: string, label: string, own: Work[]) => ({
    key,
    label,
    score: scoreOf(own),
    dims: sidesOf(own).map(({ label: side, score, from }) => ({
      key: side,
      label: side,
      score,
      sample_count: from.length,
    })),
  })
  // isIntake splits the talks, so each falls into exactly one of the first two groups.
  const talks = works.filter(({ kind }) => kind === 'consultation')
  return [
    group(
      'intake',
      '接诊问诊',
      talks.filter(({ type = '' }) => isIntake(type)),
    ),
    group(
      'teamwork',
      '临床协作',
      talks.filter(({ type = '' }) => !isIntake(type)),
    ),
    group(
      'writing',
      '病历书写',
      works.filter(({ kind }) => kind === 'medical'),
    ),
    knowledge(userId),
    group(
      'quality',
      '质控思维',
      works.filter(({ kind }) => kind === 'qc'),
    ),
  ]
}

function coverage(userId: string, works: Work[]) {
  // Matches by type alone, across all kinds of work, so scenario keys, document types and
  // assessment ids must not coincide.
  const covered = (key: string, name: string, icon?: string): Covered => {
    const own = works.filter(({ type }) => type === key)
    return { key, name, icon, count: own.length, avg_score: scoreOf(own) }
  }
  const answers = answersOf(userId)
  // The last seven times 24 hours, whereas practice_days counts calendar days in local time.
  const week = Date.now() - 7 * DAY
  return {
    scenarios: SCENARIOS.map(({ key, name }) => covered(key, name)),
    doc_types: DOCUMENT_TYPES.map(({ doc_type, name, short_name = name, icon }) =>
      covered(doc_type, short_name, icon),
    ),
    question_bank: {
      total_count: answers.length,
      accuracy: accuracy(answers.map(({ correct }) => correct)),
      practice_days: new Set(answers.map(({ answered_at }) => new Date(answered_at).toDateString())).size,
      week_count: answers.filter(({ answered_at }) => Date.parse(answered_at) >= week).length,
    },
  }
}

const SERIES = ['consultation', 'medical', 'exam', 'assessment'] as const
const monthOf = (date: Date) => `${date.getFullYear()}-${String(date.getMonth() + 1).padStart(2, '0')}`

const trend = (works: Work[]) =>
  Array.from({ length: 12 }, (_, index): TrendMonth => {
    const today = new Date()
    // Leaving out the day gives the first of the month, so a 31st can't spill over into the next
    // one. Month numbers below 0 roll back a year: in March, index 0 gives 2 - 11 = -9, which is
    // April of the year before.
    const month = monthOf(new Date(today.getFullYear(), today.getMonth() - 11 + index))
    const own = works.filter(({ at }) => monthOf(new Date(at)) === month)
    // Each series has an entry even in a month without work, with null as its value.
    const scores = SERIES.map((series) => [series, scoreOf(own.filter(({ kind }) => kind === series))])
    return { month, ...Object.fromEntries(scores) }
  })

function peers(works: Work[]) {
  const others = colleagues.all()
  const items = (['consultation', 'medical', 'exam'] as const).map((kind) => {
    const mine = scoreOf(works.filter((work) => work.kind === kind))
    const scores = others.map((one) => one.scores[kind])
    // Equal scores don't count as beaten: with others at 60, 70, 80 and 90, a score of 80 beats
    // two and gives 50.
    const beaten = mine === null ? 0 : scores.filter((score) => score < mine).length
    return {
      label: { consultation: '场景对话', medical: '病历书写', exam: '试卷' }[kind],
      percentile: mine === null || !scores.length ? null : Math.round((100 * beaten) / scores.length),
      mine,
      peer: mean(scores),
    }
  })
  return { scope: '全国同行', peer_count: others.length, items: others.length ? items : [] }
}

/**
 * Training and assessments have their own names for the same area; closure needs both to match
 * them up.
 */
const AREAS: Array<[label: string, kind: Work['kind'], section: SectionKind]> = [
  ['场景对话', 'consultation', 'consultation'],
  ['病历书写', 'medical', 'medical_case'],
  ['理论知识', 'exam', 'exam'],
  ['病历质控', 'qc', 'medical_qc'],
]

/**
 * A positive gap means better in training: 85 there and 72 in assessments give 13, so more timed
 * practice is advised. A difference of less than 10 either way counts as consistent.
 */
function advice(gap: number | null, trained: boolean) {
  // closure leaves out areas with neither score, so without a gap exactly one is missing, and
  // trained tells which.
  if (gap === null) return trained ? '还没有这一项的考核成绩，先保持训练。' : '考过却没有练过，先做几次训练。'
  if (gap >= 10) return '考核低于平时，多做限时练习，适应考场的节奏。'
  if (gap <= -10) return '考核好于平时，平时训练可以更认真一些，把水平稳住。'
  return '训练与考核一致，保持现在的节奏。'
}

/** Assessments say something of an area only when they test nothing else. */
const closure = (works: Work[]) =>
  AREAS.flatMap(([label, kind, section]) => {
    const train = scoreOf(works.filter((work) => work.kind === kind))
    const assessment = scoreOf(
      works.filter((work) => {
        // An assessment that can't be found has no sections here. The length has to be checked as
        // well, since every is true for an empty list.
        const sections = work.kind === 'assessment' ? (assessments.get(work.type)?.sections ?? []) : []
        return sections.length > 0 && sections.every(({ type }) => type === section)
      }),
    )
    if (train === null && assessment === null) return []
    const gap = train === null || assessment === null ? null : train - assessment
    return { label, train, assessment, gap, advice: advice(gap, train !== null) }
  })

const WEAK = 75

/** Everything that a person's own work says about them. */
export function competenceOf(userId: string): CompetenceProfile {
  const works = worksOf(userId)
  const groups = groupsOf(userId, works)
  const count = (kind: Work['kind']) => works.filter((work) => work.kind === kind).length
  // Taken over all works, not just the latest, and weakest first, so that the cut to four below
  // keeps the lowest.
  const weak = sidesOf(works)
    .filter(({ score }) => score < WEAK)
    .toSorted((one, other) => one.score - other.score)
  // The overall score averages the groups that have one: a null turns into an empty list, which
  // flatMap drops, while a 0 stays. Groups without dims are left out of groups, but can still
  // count here and appear in the radar.
  return {
    overall_score: mean(groups.flatMap(({ score }) => score ?? [])),
    has_training_data: works.length > 0 || answersOf(userId).length > 0,
    member_only: false,
    updated_at: now(),
    training_coverage: coverage(userId, works),
    groups: groups.filter(({ dims }) => dims.length),
    weak_knowledge_points: weakPoints(userId),
    legacy: {
      radar: groups.some(({ score }) => score !== null)
        ? groups.map(({ label, score }) => ({ label, score }))
        : [],
      trend: works.length ? trend(works) : [],
      peer: peers(works),
      training: {
        consultation_count: consultationsOf(userId).length,
        medical_count: recordsOf(userId).length,
        exam_count: count('exam'),
      },
      assessment: { count: count('assessment') },
      closure: closure(works),
      weaknesses: weak.slice(0, 4).map(({ key, name, score }) => ({
        label: name,
        score,
        suggestion: (SIDES[key] ?? OTHER_SIDE).advice,
      })),
      recent: works
        .slice(0, 8)
        .map(({ kind, title, score, at }) => ({ type: KINDS[kind], title, score, time: at })),
    },
  }
}

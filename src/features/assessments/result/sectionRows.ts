import type { AssessmentSection, SectionKind } from '@/api/assessment'
import { countedSections, kindOf, KINDS, sectionKey, sectionTitle } from '../sections'

/** One section of a result, as one grader or all of them together see it. */
export interface SectionRow {
  key: string
  type: string
  icon: string
  name: string
  weight: number
  score: number | null
  comment: string | object
}

type BySection = Record<string, unknown> | null | undefined
type Sections = AssessmentSection[] | null | undefined

const iconOf = (type: string) => (Object.hasOwn(KINDS, type) ? KINDS[type as SectionKind].icon : '📌')
const isNumber = (value: unknown): value is number => typeof value === 'number'
const isComment = (value: unknown): value is string | object => Boolean(value)

/** Older results keep a section's values under its kind, where only one section is of that kind. */
function placesOf(sections: AssessmentSection[], section: AssessmentSection) {
  const alone = sections.filter(({ type }) => type === section.type).length === 1
  const key = sectionKey(countedSections(sections), section)
  return alone ? [key, section.type] : [key]
}

/** A row for each section, with what these scores and comments say of it. */
export function sectionRows(sections: Sections, scores: BySection, comments?: BySection): SectionRow[] {
  if (!Array.isArray(sections) || !sections.length)
    return Object.entries(scores ?? {}).map(([key, score]) => ({
      key,
      type: key,
      icon: iconOf(key),
      name: kindOf(key).label,
      weight: 0,
      score: isNumber(score) ? score : null,
      comment: [comments?.[key]].find(isComment) ?? '',
    }))
  return sections.map((section) => {
    const places = placesOf(sections, section)
    return {
      key: places[0]!,
      type: section.type,
      icon: iconOf(section.type),
      name: sectionTitle(sections, section),
      weight: Number(section.weight) || 0,
      score: places.map((place) => scores?.[place]).find(isNumber) ?? null,
      comment: places.map((place) => comments?.[place]).find(isComment) ?? '',
    }
  })
}

export const counts = ({ score, weight }: SectionRow) => score !== null || weight > 0

/** The AI's reports of reviewed records, each with the section that it belongs to. */
export function recordReports<Report>(
  sections: Sections,
  evaluations: Record<string, Report> | null | undefined,
) {
  if (!Array.isArray(sections) || !evaluations) return []
  return sections.flatMap((section) => {
    const report =
      section.type === 'medical_qc' &&
      placesOf(sections, section)
        .map((place) => evaluations[place])
        .find(Boolean)
    return report && typeof report === 'object'
      ? [
          {
            report: report as Report,
            name: sectionTitle(sections, section),
            record: section.medical_record_title ?? '',
          },
        ]
      : []
  })
}

/** "1时2分", "2分5秒", "45秒" */
export function spentText(seconds?: number | null) {
  if (!seconds || seconds <= 0) return '--'
  const [hours, minutes] = [Math.floor(seconds / 3600), Math.floor((seconds % 3600) / 60)]
  if (hours) return `${hours}时${minutes}分`
  return minutes ? `${minutes}分${Math.floor(seconds % 60)}秒` : `${Math.floor(seconds)}秒`
}

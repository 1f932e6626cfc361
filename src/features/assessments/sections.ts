import type { AssessmentSection, SectionKind } from '@/api/assessment'

export const KINDS: Record<SectionKind, { label: string; icon: string; header: string }> = {
  consultation: { label: '场景对话', icon: '💬', header: '场景对话环节' },
  medical_case: { label: '病历书写', icon: '📋', header: '病历书写' },
  medical_qc: { label: '病历质控', icon: '🔍', header: '病历质控' },
  exam: { label: '常规试卷', icon: '📝', header: '常规试卷' },
}

/** Label and icon; an unknown kind is called by its own name. */
export const kindOf = (type: string) =>
  Object.hasOwn(KINDS, type) ? KINDS[type as SectionKind] : { label: type, icon: '📄', header: type }

/** What doesn't count towards the score is no part of the attempt. */
export const countedSections = (sections?: AssessmentSection[] | null) =>
  (sections ?? []).filter(({ weight }) => Number(weight) > 0)

/** The key under which a section's answers are kept. Older sections are counted by kind. */
export function sectionKey(sections: AssessmentSection[], section: AssessmentSection) {
  if (section.id) return section.id
  const nameless = sections.filter(({ id, type }) => !id && type === section.type)
  return `legacy_${section.type}_${nameless.indexOf(section)}`
}

export function sectionTitle(sections: AssessmentSection[], section: AssessmentSection) {
  const { label } = kindOf(section.type)
  const alike = sections.filter(({ type }) => type === section.type)
  return section.title || (alike.length > 1 ? `${label} 第 ${alike.indexOf(section) + 1} 次` : label)
}

/** Minutes, or 0 without a limit. */
export function limitOf({ duration }: AssessmentSection) {
  const minutes = Number(duration)
  return Number.isFinite(minutes) && minutes > 0 ? minutes : 0
}

export const limitText = (section: AssessmentSection) =>
  limitOf(section) ? `限时 ${limitOf(section)}分钟` : '不限时'

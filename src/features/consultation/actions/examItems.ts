import type { ExamCatalogGroup } from '@/api/consultation'

export type ExamType = 'physical' | 'lab' | 'imaging'

/** How the order sheet of each type of examination is called, and what its own items may look like. */
export const EXAM_SHEETS: Record<ExamType, { title: string; example: string }> = {
  physical: { title: '🩺 体格检查', example: '输入查体项目，如：巴宾斯基征' },
  lab: { title: '🧪 开检验单', example: '输入检验项目，如：血清铁蛋白' },
  imaging: { title: '🩻 开检查单', example: '输入检查项目，如：踝关节MRI' },
}

export const LONGEST_NAME = 40

/** Places on the body figure, and the words by which catalogue groups belong to them. */
export const BODY_ZONES = [
  { key: '头颈', label: '头颈', words: ['头颈'] },
  { key: '胸', label: '胸部', words: ['胸'] },
  { key: '腹', label: '腹部', words: ['腹'] },
  { key: '四肢', label: '脊柱四肢', words: ['四肢', '脊柱'] },
] as const

export type BodyZone = (typeof BODY_ZONES)[number]['key']

export function zoneItems(groups: ExamCatalogGroup[], zone: BodyZone) {
  const words = BODY_ZONES.find(({ key }) => key === zone)?.words ?? []
  return groups
    .filter(({ category = '' }) => words.some((word) => category.includes(word)))
    .flatMap(({ items }) => items)
}

/** The groups with the items that a search leaves. */
export function searchGroups(groups: ExamCatalogGroup[], search: string) {
  const wanted = search.trim().toLowerCase()
  if (!wanted) return groups
  return groups
    .map((group) => ({ ...group, items: group.items.filter((item) => item.toLowerCase().includes(wanted)) }))
    .filter(({ items }) => items.length)
}

/** Adds what is missing, or takes all away again when nothing is. */
export function toggleAll(chosen: string[], items: string[]) {
  const missing = items.filter((item) => !chosen.includes(item))
  return missing.length ? [...chosen, ...missing] : chosen.filter((item) => !items.includes(item))
}

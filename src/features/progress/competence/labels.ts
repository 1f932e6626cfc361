/*
 * Maps scenario keys, priorities and score gaps to icons, labels and CSS classes, with a fallback
 * in each lookup so that an unknown key still shows something.
 */
import { HEALTH_WORKER } from '@/lib/emoji'

const SCENARIO_ICONS = new Map([
  ['outpatient_visit', '🩺'],
  ['admission_intake', '🛏️'],
  ['ward_round', '📋'],
  ['informed_consent', '🖋️'],
  ['referral', '🔄'],
  ['handover', '🤝'],
  ['discharge', '🏠'],
  ['emergency', '🚨'],
  ['procedure', HEALTH_WORKER],
  ['case_discussion', '🗣️'],
])
export const scenarioIcon = (key: string) => SCENARIO_ICONS.get(key) ?? '🎭'

const SUGGESTED = { label: '建议', chip: 'bg-slate-100 text-slate-700' }
const PRIORITIES = new Map([
  ['high', { label: '优先', chip: 'bg-rose-50 text-rose-700' }],
  ['medium', { label: '建议', chip: 'bg-amber-50 text-amber-800' }],
  ['low', { label: '可选', chip: SUGGESTED.chip }],
])
/**
 * A missing or unknown priority ends in SUGGESTED, which has the label of medium and the colours
 * of low.
 */
export const priorityOf = (priority: string | undefined) => PRIORITIES.get(priority ?? '') ?? SUGGESTED

/** How training and assessment stand to each other, in points. */
export function gapChip(gap: number) {
  // Both bounds belong to the outer colours: 10 is rose and -10 is sky, while 9 and -9 stay
  // emerald.
  if (gap >= 10) return 'bg-rose-50 text-rose-700'
  return gap <= -10 ? 'bg-sky-50 text-sky-700' : 'bg-emerald-50 text-emerald-700'
}

/**
 * Maps a scenario type to the Tailwind classes of its gradient and text colour; a missing or
 * unlisted type gets the same tint as outpatient_visit. The class names are written out in full
 * because Tailwind finds them by scanning the source text.
 */
const DEFAULT_ACCENT = 'from-amber-100 to-orange-100 text-orange-900'

export const SCENARIO_ACCENTS = new Map([
  ['outpatient_visit', DEFAULT_ACCENT],
  ['admission_intake', 'from-sky-100 to-blue-100 text-blue-900'],
  ['ward_round', 'from-yellow-100 to-amber-100 text-amber-900'],
  ['informed_consent', 'from-purple-100 to-fuchsia-100 text-purple-900'],
  ['referral', 'from-cyan-100 to-sky-100 text-sky-900'],
  ['handover', 'from-teal-100 to-emerald-100 text-teal-900'],
  ['discharge', 'from-slate-100 to-gray-200 text-slate-800'],
  ['emergency', 'from-rose-100 to-red-100 text-red-900'],
  ['procedure', 'from-emerald-100 to-teal-100 text-emerald-900'],
  ['case_discussion', 'from-violet-100 to-indigo-100 text-indigo-900'],
])

/** The tint of a scenario's tile and chip. */
export const scenarioAccent = (type?: string | null) => SCENARIO_ACCENTS.get(type ?? '') ?? DEFAULT_ACCENT

import { keepaliveSave, type AssessmentRecord } from '@/api/assessment'
import { local } from '@/lib/storage'
import type { Unsaved } from './useSaves'

const keyOf = ({ id }: AssessmentRecord) => `assessmentUnsaved:${id}`
/** Browsers finish up to 64 KB for a page that has gone. */
const LARGEST = 60_000

/** Answers that couldn't be sent wait on the phone for the next visit. */
export function keepUnsaved(record: AssessmentRecord | null, unsaved: Unsaved[]) {
  if (!record) return
  if (unsaved.length) local.write(keyOf(record), unsaved)
  else local.remove(keyOf(record))
}

/** What still waits. A section that was finished on another device meanwhile is left as it is there. */
export function keptUnsaved(record: AssessmentRecord) {
  const kept = local.read<Unsaved[]>(keyOf(record))
  return (Array.isArray(kept) ? kept : []).filter(
    ({ key, data, again }) => data.completed || again || !record.sections_data?.[key]?.completed,
  )
}

/** The last way out while the page is being closed: as many sections as fit, the first ones first. */
export function sendLast(assessmentId: string, unsaved: Unsaved[]) {
  const sections: [string, Unsaved['data']][] = []
  let size = 0
  for (const { key, data } of unsaved) {
    size += new Blob([JSON.stringify(data)]).size + key.length + 4
    if (size < LARGEST) sections.push([key, data])
  }
  if (sections.length) keepaliveSave(assessmentId, { sections_data: Object.fromEntries(sections) })
}

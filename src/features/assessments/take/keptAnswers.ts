import { keepaliveSave, type AssessmentRecord } from '@/api/assessment'
import type { Id } from '@/api/call'
import { local } from '@/lib/storage'
import type { Unsaved } from './useSaves'

const KEY = 'assessmentUnsaved'
/** Browsers finish up to 64 KB for a page that has gone. */
const LARGEST = 60_000

/** Answers that couldn't be sent wait on the phone for the next visit. */
export function keepUnsaved(record: AssessmentRecord | null, unsaved: Unsaved[]) {
  if (record && unsaved.length) local.write(KEY, { recordId: record.id, unsaved })
  else local.remove(KEY)
}

export function keptUnsaved(record: AssessmentRecord) {
  const kept = local.read<{ recordId: Id; unsaved: Unsaved[] }>(KEY)
  return kept?.recordId === record.id && Array.isArray(kept.unsaved) ? kept.unsaved : []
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

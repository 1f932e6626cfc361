import type { QcAnchor, QcRecord } from '@/api/medicalQc'
import { DOCUMENT_TYPES, type Defect, type Echo, type TeachingRecord } from '../seed/records/record'
import { DIMENSIONS, rules } from '../seed/records/rules'

type Span = NonNullable<QcAnchor['span']>

/** Where a defect shows; with no document it is a fault of the whole record. */
export interface Place {
  document?: string
  block?: string
  span?: Span
}

/** A planted defect with every place that shows it, the best one first. */
export interface Planted extends Defect {
  places: [Place, ...Place[]]
}

const isEcho = (mark: Defect | Echo): mark is Echo => 'see' in mark

function spanOf(text: string, quote: string): Span {
  const start = text.indexOf(quote)
  if (start < 0 || text.indexOf(quote, start + 1) >= 0) throw new Error(`not once in its paragraph: ${quote}`)
  return { start, end: start + quote.length }
}

/** The documents as a trainee reads them, and the defects in them. */
export function unfold({ id, documents, marks = [] }: TeachingRecord) {
  const planted: Planted[] = marks.map((mark) => ({ ...mark, places: [{}] }))
  const echoes: Array<{ see: string; place: Place }> = []
  const note = (mark: Defect | Echo, place: Place) => {
    if (isEcho(mark)) echoes.push({ see: mark.see, place })
    else planted.push({ ...mark, places: [place] })
  }

  const shown = documents.map(({ type, title, time, marks: own = [], paragraphs }, index) => {
    const document = `${id}-${index + 1}`
    for (const mark of own) note(mark, { document })
    const blocks = paragraphs.map(([label, text, ...found], row) => {
      const block = `${document}-${row + 1}`
      for (const mark of found)
        note(mark, { document, block, ...(mark.quote && { span: spanOf(text, mark.quote) }) })
      return { id: block, label, text }
    })
    const doc_type_name = DOCUMENT_TYPES[type]
    return {
      id: document,
      title: title ?? doc_type_name,
      doc_type: type,
      doc_type_name,
      meta: time ? { record_time: time } : {},
      blocks,
    }
  })

  for (const { see, place } of echoes) {
    const defect = planted.find(({ name }) => name === see)
    if (!defect) throw new Error(`${id} has no defect named ${see}`)
    defect.places.push(place)
  }
  return {
    documents: shown,
    defects: planted.filter(({ minor }) => !minor),
    trifles: planted.filter(({ minor }) => minor),
  }
}

/** What travels of a teaching record: its defects stay here, and of the hard ones also their number. */
export function shownRecord(record: TeachingRecord) {
  const { documents, defects } = unfold(record)
  const open = record.difficulty !== 'hard'
  return {
    id: record.id,
    title: record.title,
    documents,
    patient_brief: record.patient,
    stats: { document_count: documents.length, ...(open && { defect_count: defects.length }) },
  } satisfies QcRecord & { id: string }
}

/** The rules that travel with every record. */
export const qcCatalogue = {
  rules: rules.map(({ basis: _inReports, ...rule }) => rule),
  meta: { dimensions: [...DIMENSIONS] },
}

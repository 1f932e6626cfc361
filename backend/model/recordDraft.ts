/*
 * Fills the fields of a document from the pieces of an encounter and lists what is lacking.
 * `written` serves twice, for the content of a field and to see whether anything came out for it.
 */
import type { GeneratedEmr } from '@/api/medical'
import type { DocumentField, DocumentType, Part } from './docTypes'
import type { Piece } from './recordMaterial'

/** Their findings stand one below the other. */
const LISTED: ReadonlySet<Part> = new Set<Part>(['辅助检查', '体格检查', '抢救医嘱'])
const closed = (text: string) => (text.length > 14 && !/[。！？]$/.test(text) ? `${text}。` : text)

function written({ key, of }: DocumentField, material: readonly Piece[]) {
  // The field's own order of parts comes first, the order of the material only within a part.
  const known = of.flatMap((wanted) => material.filter(({ part, text }) => part === wanted && text))
  const listed = known.some(({ part }) => LISTED.has(part))
  // the same sentence may tell several things
  const seen = new Set<string>()
  // `add` returns the set, which is truthy, so a sentence passes the first time and is dropped
  // when it comes again in this field.
  const fresh = (text: string) => !seen.has(text) && seen.add(text)
  const told = known.map(({ text }) => text.split('；').filter(fresh).join('；')).filter(Boolean)
  if (key === 'chief_complaint') return told.join('')
  return listed ? told.map(closed).join('\n') : closed(told.join('；'))
}

/** A document made of nothing but what the encounter brought, with what it failed to bring. */
export function draftRecord(
  { fields }: DocumentType,
  material: readonly Piece[],
  hidden: boolean,
): GeneratedEmr {
  // Pieces without text are named one by one; the label of the field stands in only when no such
  // piece explains why it is empty. A hidden diagnosis is skipped here because it gets its own
  // line below.
  const gaps = fields.flatMap((field) => {
    const missing = material.filter(({ part, text }) => field.of.includes(part) && !text)
    if (missing.length) return missing.map(({ element }) => element)
    const empty = field.of.length && !written(field, material)
    return empty && !(hidden && field.of.includes('诊断')) ? [field.label] : []
  })
  return {
    ...Object.fromEntries(fields.map((field) => [field.key, written(field, material)])),
    info_gaps: [...new Set(gaps), ...(hidden ? ['诊断：盲盒病例还没有揭晓'] : [])],
  }
}

/*
 * Builds the anchors that tell where a mark sits, from the whole record down to a span of text,
 * and turns the editor's draft into the annotation that is kept. An anchor holds ids instead of
 * objects, so labels and rule groups look the document up in the record again. A draft starts from
 * an anchor, gets its rule and note in the editor, and receives its id and the rule's name in
 * toAnnotation.
 */
import type { QcAnchor, QcAnnotation, QcBlock, QcDocument, QcMeta, QcRecord, QcRule } from '@/api/medicalQc'
import type { TextSelection } from './useTextSelection'

const BLOCK_QUOTE_LENGTH = 120
const EVERY_DOCUMENT = '*'

/**
 * Fields that a level doesn't use stay empty but present, so every anchor has the same shape.
 */
const anchor = (level: QcAnchor['level'], fields: Partial<QcAnchor> = {}): QcAnchor => ({
  level,
  document_id: '',
  block_id: '',
  span: null,
  quote: '',
  ...fields,
})

export const recordAnchor = () => anchor('record')
export const documentAnchor = ({ id }: QcDocument) => anchor('document', { document_id: id })
export const blockAnchor = (document: QcDocument, { id, text }: QcBlock) =>
  anchor('block', {
    document_id: document.id,
    block_id: id,
    quote: text.slice(0, BLOCK_QUOTE_LENGTH),
  })
/**
 * The offsets count within the block's text, the end exclusive. The quote comes trimmed from the
 * selection, so it can be shorter than end minus start.
 */
export const spanAnchor = ({ document, block, start, end, quote }: TextSelection) =>
  anchor('span', { document_id: document.id, block_id: block.id, span: { start, end }, quote })

export const documentName = (document?: QcDocument) => document?.title || document?.doc_type_name || ''

const documentOf = (record: QcRecord, { document_id }: QcAnchor) =>
  record.documents?.find(({ id }) => id === document_id)

/** Names the place that an anchor points at. */
export function anchorLabel(record: QcRecord, place?: QcAnchor) {
  // A missing place reads as the whole record.
  if (!place || place.level === 'record') return '整份病案'
  const document = documentOf(record, place)
  const name = documentName(document)
  if (place.level === 'document') return `${name}（整份文书）`
  const block = document?.blocks?.find(({ id }) => id === place.block_id)
  const parts = [name, block?.label || '段落', ...(place.level === 'span' ? ['选中文字'] : [])]
  return parts.join(' · ')
}

/** The rules that apply at a place and fit the search, by dimension in the catalogue's order. */
export function ruleGroups(
  rules: QcRule[],
  { dimensions = [] }: QcMeta,
  record: QcRecord,
  place: QcAnchor,
  search: string,
) {
  const wanted = search.trim().toLowerCase()
  // Stays undefined for the whole record, and also when the document is not found or has no type;
  // then no rule is filtered out by type.
  const type = place.level === 'record' ? undefined : documentOf(record, place)?.doc_type
  const applies = ({ applicable_doc_types: types }: QcRule) =>
    !type || !types?.length || types.includes(EVERY_DOCUMENT) || types.includes(type)
  // An empty search fits every rule, since every string includes the empty one.
  const fits = ({ name, code }: QcRule) =>
    [name, String(code)].some((text) => text.toLowerCase().includes(wanted))
  // A Map keeps the order of insertion, so a group stands where its first fitting rule stood in
  // the list.
  const groups = new Map<string, QcRule[]>()
  for (const rule of rules.filter((one) => applies(one) && fits(one))) {
    const code = rule.dimension || 'other'
    groups.set(code, [...(groups.get(code) ?? []), rule])
  }
  return [...groups].map(([code, members]) => ({
    code,
    name: dimensions.find((one) => one.code === code)?.name ?? '其他',
    rules: members,
  }))
}

/** What the editor holds; the id is empty for a new mark. */
export interface AnnotationDraft {
  id: string
  rule_code: QcRule['code']
  note: string
  anchor: QcAnchor
}

export const newDraft = (place: QcAnchor): AnnotationDraft => ({
  id: '',
  rule_code: '',
  note: '',
  anchor: place,
})

const newId = () => {
  // Runs from 0 to 36^5 - 1, which is zzzzz in base 36; smaller numbers are padded, so 35 becomes
  // 0000z and the length stays the same.
  const random = Math.floor(Math.random() * 36 ** 5)
  return `ann_${Date.now().toString(36)}${random.toString(36).padStart(5, '0')}`
}

/** The mark as it is kept. A rule that the catalogue lacks goes by its code. */
export function toAnnotation(draft: AnnotationDraft, rules: QcRule[]): QcAnnotation {
  const rule = rules.find(({ code }) => code === draft.rule_code)
  // A draft that already has an id keeps it, so an edited mark remains the same mark.
  return {
    id: draft.id || newId(),
    rule_code: draft.rule_code,
    rule_name: rule?.name ?? String(draft.rule_code),
    dimension: rule?.dimension ?? '',
    note: draft.note.trim(),
    anchor: draft.anchor,
  }
}

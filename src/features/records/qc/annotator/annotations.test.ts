/*
 * Tests the picker's rule groups, the labels of places and the making of a mark on one record with
 * two documents. The fixtures leave out titles, labels, dimensions and document types on purpose,
 * so that each fallback is reached.
 */
import { expect, test } from 'vitest'
import type { QcRecord, QcRule } from '@/api/medicalQc'
import {
  anchorLabel,
  blockAnchor,
  documentAnchor,
  newDraft,
  recordAnchor,
  ruleGroups,
  toAnnotation,
} from './annotations'

const block = { id: 'b1', label: '主诉', text: '发热3天' }
const admission = {
  id: 'd1',
  title: '入院记录',
  doc_type: 'admission_record',
  blocks: [block, { id: 'b2', text: '' }],
}
const consent = { id: 'd2', doc_type_name: '手术同意书', doc_type: 'operation_consent' }
const record: QcRecord = { documents: [admission, consent] }

const rules: QcRule[] = [
  {
    code: 'K01',
    name: '缺少患方签名',
    dimension: 'consent_communication',
    applicable_doc_types: ['operation_consent'],
  },
  {
    code: 'W01',
    name: '主诉不规范',
    dimension: 'writing_standard',
    applicable_doc_types: ['admission_record'],
  },
  { code: 'x9', name: '其他 VTE 问题' },
  { code: 'K02', name: '缺少医师签名', dimension: 'consent_communication', applicable_doc_types: ['*'] },
]
/**
 * Only one dimension has a name here, so the groups of the others are called 其他.
 */
const meta = { dimensions: [{ code: 'consent_communication', name: '知情同意与沟通' }] }

const offered = (place = recordAnchor(), search = '') =>
  ruleGroups(rules, meta, record, place, search).map(({ name, rules: members }) => [
    name,
    ...members.map(({ code }) => code),
  ])

test('the picker offers what applies to the document, and everything for the whole record', () => {
  // Two groups share the name 其他 because grouping goes by the dimension's code, writing_standard
  // and other, and not by the name.
  expect(offered()).toEqual([
    ['知情同意与沟通', 'K01', 'K02'],
    ['其他', 'W01'],
    ['其他', 'x9'],
  ])
  // K01 doesn't apply to an admission record, so the consent group first appears with K02 and
  // moves to the end.
  expect(offered(blockAnchor(admission, block))).toEqual([
    ['其他', 'W01'],
    ['其他', 'x9'],
    ['知情同意与沟通', 'K02'],
  ])
  expect(offered(documentAnchor(consent), ' X9 ')).toEqual([['其他', 'x9']])
  expect(offered(recordAnchor(), 'vte')).toEqual([['其他', 'x9']])
  expect(offered(recordAnchor(), '没有')).toEqual([])
})

test('a place goes by its document and section', () => {
  expect(anchorLabel(record)).toBe('整份病案')
  expect(anchorLabel(record, documentAnchor(consent))).toBe('手术同意书（整份文书）')
  const at = blockAnchor(admission, block)
  expect(anchorLabel(record, at)).toBe('入院记录 · 主诉')
  // Block b2 has no label, so 段落 stands in for it.
  expect(anchorLabel(record, { ...at, level: 'span', block_id: 'b2' })).toBe('入院记录 · 段落 · 选中文字')
})

test('a mark with a rule that is no longer known keeps its code as name', () => {
  const made = toAnnotation({ ...newDraft(recordAnchor()), rule_code: 'old', note: ' 缺病程 ' }, rules)
  expect(made).toMatchObject({ rule_name: 'old', dimension: '', note: '缺病程' })
  // Thirteen characters are eight for the time in base 36 and five random ones.
  expect(made.id).toMatch(/^ann_[0-9a-z]{13}$/)
})

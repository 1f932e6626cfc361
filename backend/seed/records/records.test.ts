/*
 * Checks that every teaching record can be solved: the defects are unfolded, turned into marks at
 * their own places and graded, which must give full score with nothing missed or wrongly marked.
 */
import { expect, test } from 'vitest'
import { grade, type Mark } from '../../model/qcGrading'
import { unfold } from '../../model/qcRecords'
import { teachingRecords } from '.'
import { ruleOf, rules } from './rules'

test.each(teachingRecords.map((record) => [record.disease, record] as const))(
  '%s: every defect can be found in its text and named by its rule',
  (_, record) => {
    const { documents, defects } = unfold(record)
    const blocks = documents.flatMap((document) => document.blocks)
    expect(documents.length).toBeGreaterThanOrEqual(2)
    expect(documents.length).toBeLessThanOrEqual(5)
    expect(blocks.length).toBeGreaterThanOrEqual(20)
    expect(blocks.length).toBeLessThanOrEqual(60)
    expect(defects.length).toBeGreaterThanOrEqual(5)
    expect(defects.length).toBeLessThanOrEqual(12)

    // One mark per defect, at its first place, has to be enough even where a defect shows in
    // several.
    const perfect = defects.map(({ rule, places: [place] }): Mark => {
      const { document = '', block = '', span = null } = place
      const type = documents.find(({ id }) => id === document)?.doc_type
      // An empty list means that the rule fits any document; a defect of the whole record has no
      // type to compare.
      const types = ruleOf(rule).applicable_doc_types
      // the picker offers the rule where the defect is
      expect(!type || !types.length || types.includes(type), `${rule} in ${type}`).toBe(true)
      const level = span ? 'span' : block ? 'block' : document ? 'document' : 'record'
      return {
        rule_code: rule,
        rule_name: '',
        anchor: { level, document_id: document, block_id: block, span, quote: '' },
      }
    })
    expect(grade(record, perfect)).toMatchObject({
      score: 100,
      missed: [],
      false_positives: [],
      score_detail: { hit_rate: 100, false_positive_penalty: 0 },
    })
  },
)

test('the catalogue has each rule once', () => {
  // ruleOf returns the first match, so a repeated code would hide the later rule.
  expect(new Set(rules.map(({ code }) => code)).size).toBe(rules.length)
})

/*
 * Checks the grader against one real teaching record, whose defects and paragraphs the expected
 * scores depend on. mark builds a trainee's mark from words quoted out of the record, and result
 * grades a set of marks and cuts the report down to the few values that the table compares.
 */
import { expect, test } from 'vitest'
import { rules, type RuleCode } from '../seed/records/rules'
import { ureter } from '../seed/records/ureter'
import { grade, type Mark } from './qcGrading'
import { unfold } from './qcRecords'

const { documents } = unfold(ureter)
const blocks = documents.flatMap((document) => document.blocks.map((block) => ({ document, block })))

/** A mark on the words `quote`, or on their whole paragraph. */
function mark(rule_code: RuleCode, quote: string, wholeParagraph = false): Mark {
  // Takes the first paragraph that holds the quote, so a short one like "500 mg" must occur first
  // where it is meant. A quote that is nowhere in the record throws here.
  const { document, block } = blocks.find((one) => one.block.text.includes(quote))!
  const start = block.text.indexOf(quote)
  const span = wholeParagraph ? null : { start, end: start + quote.length }
  return {
    rule_code,
    rule_name: '',
    anchor: {
      level: span ? 'span' : 'block',
      document_id: document.id,
      block_id: block.id,
      span,
      quote,
    },
  }
}

const result = (...marks: Mark[]) => {
  const { score, matched, false_positives, extra_valid, score_detail } = grade(ureter, marks)
  return {
    score,
    matched: matched.map(({ rule_code, match_type }) => `${rule_code} ${match_type}`),
    wrong: false_positives.length,
    extra: extra_valid.length,
    penalty: score_detail.false_positive_penalty,
  }
}

// three of the six defects are critical and weigh double: 9 parts make 100 points
const DOSE = mark('S02', '双氯芬酸钠栓500 mg')

// A critical defect is worth 2 of 9 parts, 22.2 points, and half of that, 11.1, for the wrong
// place or a neighbouring rule. A false mark takes off 2, which leaves 20.2. Fields left out of a
// row are not checked.
test.each<[string, Mark[], Partial<ReturnType<typeof result>>]>([
  ['the right words', [DOSE], { score: 22.2, matched: ['S02 exact'] }],
  ['the right paragraph', [mark('S02', '双氯芬酸钠栓500 mg', true)], { score: 22.2 }],
  ['other words of it', [mark('S02', '请泌尿外科会诊')], { score: 11.1, matched: ['S02 wrong_location'] }],
  ['a neighbouring rule', [mark('W08', '500 mg')], { score: 11.1, matched: ['S02 ai_equivalent'] }],
  ['the other end of a contradiction', [mark('S06', '左侧输尿管上段结石')], { matched: ['S06 exact'] }],
  ['a false mark', [DOSE, mark('W01', '突发左侧腰痛2小时。')], { score: 20.2, wrong: 1, penalty: 2 }],
  ['the same defect twice', [DOSE, mark('S02', '500 mg'), mark('W08', '500 mg')], { score: 22.2, extra: 2 }],
  ['nothing', [], { score: 0, matched: [], penalty: 0 }],
])('%s', (_, marks, expected) => expect(result(...marks)).toMatchObject(expected))

test('marking every rule everywhere earns nothing', () => {
  // One mark for each pair of rule and paragraph: the defects do get found, but the penalties
  // outweigh them and the score stops at 0.
  const marks = rules.flatMap(({ code }) => blocks.map(({ block }) => mark(code, block.text, true)))
  expect(result(...marks).score).toBe(0)
})

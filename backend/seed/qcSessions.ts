/*
 * Builds the practice sessions that the seed gives one user. Each attempt looks up its teaching
 * record, lets marksOf turn a list of rule codes into annotations placed where the record has
 * those defects, and passes the same annotations on to grade, so the report and the stored marks
 * agree.
 */
import type { QcAnnotation } from '@/api/medicalQc'
import { LIN, type Seed } from '../core'
import { grade } from '../model/qcGrading'
import { unfold } from '../model/qcRecords'
import type { QcSession } from '../model/qcSessions'
import { teachingRecords } from './records'
import { ruleOf, type RuleCode } from './records/rules'

/** Marks of somebody who found the named defects. */
export function marksOf(record: (typeof teachingRecords)[number], found: RuleCode[]): QcAnnotation[] {
  const { documents, defects } = unfold(record)
  return found.flatMap((code, index) => {
    // A code that the record has no defect for is kept: ids stay empty and span null, so it
    // becomes a mark on the whole record.
    const defect = defects.find(({ rule }) => rule === code)
    const { document = '', block = '', span = null } = defect?.places[0] ?? {}
    const text = documents.flatMap(({ blocks }) => blocks).find(({ id }) => id === block)?.text ?? ''
    const { name, dimension } = ruleOf(code)
    return {
      id: `ann_${record.id}${index}`,
      rule_code: code,
      rule_name: name,
      dimension,
      note: '',
      anchor: {
        level: span ? 'span' : block ? 'block' : document ? 'document' : 'record',
        document_id: document,
        block_id: block,
        span,
        quote: span ? text.slice(span.start, span.end) : text.slice(0, 120),
      },
    }
  })
}

/** 林知远's attempts: two records finished, one of them twice, and one begun yesterday. */
export function seedQcSessions(seed: Seed): QcSession[] {
  // The minutes are typed apart from the two times and must be kept in step by hand: 20:10 to
  // 20:31 goes with 21, which gives 21 * 60 + 24 = 1284 seconds. An attempt not submitted ignores
  // them and has no report.
  const attempt = (
    id: string,
    record_id: string,
    [day, from, to, minutes]: [day: number, from: string, to: string, minutes: number],
    found: RuleCode[],
    submitted = true,
  ): QcSession => {
    const record = teachingRecords.find((one) => one.id === record_id)!
    const annotations = marksOf(record, found)
    return {
      id,
      user_id: LIN,
      record_id,
      annotations,
      started_at: seed.at(day, from),
      updated_at: seed.at(day, to),
      submitted_at: submitted ? seed.at(day, to) : null,
      duration_seconds: submitted ? minutes * 60 + 24 : 0,
      report: submitted ? grade(record, annotations) : null,
    }
  }
  return [
    attempt('qs101', 'qr102', [-12, '20:10', '20:31', 21], ['W01', 'C01', 'W11', 'S01']),
    attempt('qs102', 'qr101', [-8, '12:38', '12:49', 11], ['S02', 'S06', 'W09', 'S03', 'C08']),
    attempt('qs103', 'qr102', [-5, '21:02', '21:20', 18], ['W01', 'C01', 'W11', 'S01', 'C03', 'W07']),
    attempt('qs104', 'qr103', [-1, '21:15', '21:26', 0], ['W05', 'K06'], false),
  ]
}

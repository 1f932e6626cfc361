/*
 * Checks the record model against small literal records, with no backend call. Several cases pass
 * an empty list of types, which shows what the model still knows without the catalogue. The others
 * fix the fallbacks between a record's own fields and a separate reply, and what may be shown of
 * an encounter whose disease is hidden.
 */
import { expect, it } from 'vitest'
import type { DocType, MedicalRecord } from '@/api/medical'
import { contentRows, docTypeName, resolveDocType } from './docTypes'
import { departmentIcon, encounterTitle, pastelTint } from './encounter'
import { hasAiEvaluation, hasManualEvaluation, manualOpinion, recordsSummary } from './record'

const admission: DocType = {
  doc_type: 'admission_record',
  name: '入院记录（新）',
  record_class: 'inpatient_full',
  fields: [{ key: 'present_illness', label: '现病史' }],
}

it('knows a document type by its present and by its former code', () => {
  // The list holds only admission_record, so the former code has to be translated before the
  // lookup.
  expect(docTypeName([admission], 'admission')).toBe('入院记录（新）')
  expect(docTypeName([], 'admission')).toBe('入院记录')
  expect(docTypeName([], 'admission_record')).toBe('admission_record')
  expect(docTypeName([], '')).toBe('未知类型')
  expect(resolveDocType([], 'first_course')).toBe('first_course_record')
})

it('reads the texts of old and new records, in the order of their type', () => {
  const old = { id: '1', case_type: 'admission', sections: { present_illness: '发热', notes: '无' } }
  expect(contentRows([admission], old)).toEqual([{ key: 'present_illness', label: '现病史', text: '发热' }])
  // Without a type both sections get a row; with it, notes is left out because the type has no
  // such field.
  expect(contentRows([], old).map(({ label }) => label)).toEqual(['现病史', '备注'])
})

it('counts a record by the evaluations that it has', () => {
  const states = (fields: Partial<MedicalRecord>) => {
    const record = { id: '1', ...fields }
    return [hasAiEvaluation(record), hasManualEvaluation(record)]
  }
  expect(states({ evaluation_status: 'both_completed' })).toEqual([true, true])
  expect(states({ evaluation_status: 'manual_completed' })).toEqual([false, true])
  // Neither a score alone nor an empty evaluation object counts as an evaluation.
  expect(states({ ai_score: 80, ai_evaluation: {} })).toEqual([false, false])
  // The mean of 89.5 and 90 is 89.75, shown as 90, and the tip goes by that rounded figure. The
  // record without a score counts in the total but not in the average.
  const records = [{ id: '1', ai_score: 89.5 }, { id: '2', ai_score: 90 }, { id: '3' }]
  expect(recordsSummary(records)).toMatchObject({ total: 3, average: 90, tip: '表现优秀，再接再厉 👏' })
})

it('takes a teacher’s opinion from wherever it was told', () => {
  const record = { id: '1', manual_score: 70, manual_comment: '可以' }
  expect(manualOpinion(record)).toEqual({ score: 70, comment: '可以' })
  // A score of 0 is a real score and stays, while an empty comment gives way to the record's own.
  expect(manualOpinion(record, { expert_evaluation: { score: 0, comment: '' } })).toEqual({
    score: 0,
    comment: '可以',
  })
})

it('draws encounters by department, and names no hidden disease', () => {
  // 心内科 contains 内科 but must get its own icon, not the general one.
  const icons = ['心内科', '神经外科', '皮肤科', '', '内科'].map((department) =>
    departmentIcon({ department }),
  )
  expect(icons).toEqual(['❤️', '🧠', '🧴', '🩺', '🩺'])
  expect(pastelTint({ department: '内科' })).toContain('sky-50')
  expect(pastelTint({ department: '心内科' })).toContain('emerald-50')
  const hidden = { id: '1', symptom: '肺炎', disease_mode: 'blind' as const }
  expect(encounterTitle({ ...hidden, status: 'auto_ended' })).toBe('🎲 盲盒模式')
  expect(encounterTitle({ ...hidden, status: 'ended' })).toBe('肺炎')
})

/*
 * Checks that the body, laboratory and imaging values a trainee gets agree with the case as it
 * stands in a scene. present() turns the case into its state for that scene, and examine() is then
 * compared with bodyOf() on the same state. A second run sets the day of discharge against the
 * untouched case file.
 */
import { expect, test } from 'vitest'
import { cases } from '../seed/cases'
import type { CaseFile, ExamType, Patient } from './case'
import { bodyOf, EXAM_CATALOGUE, isHealthy } from './catalogue'
import { present } from './encounter'
import { generatePatient } from './people'
import { examine } from './results'
import { SCENARIOS, type ScenarioKey } from './scenarios'

const VITALS = ['体温', '脉搏', '呼吸', '血压', '指脉氧饱和度']
/**
 * Other wordings for catalogue items, which must give the same value as the item's own name.
 */
const TYPED: Record<string, string> = {
  体温: '测体温',
  脉搏: '心率',
  血压: 'BP',
  指脉氧饱和度: 'SpO2',
  腹部压痛: '按压腹部',
  心电图: 'ECG',
  胸部X线: '胸片',
  肌钙蛋白: 'cTnI',
}
const card = (file: CaseFile, patient: Patient, type: ExamType, ...names: string[]) =>
  examine(file, patient, type, names, '').payload.items

test.each(cases.map((file) => [file.disease, file] as const))(
  '%s: what is examined agrees with the case in every scene',
  (_, file) => {
    const patient = generatePatient(file, 'p1')
    for (const { key } of SCENARIOS) {
      const now = present(file, patient, key as ScenarioKey, [])
      for (const type of ['physical', 'lab', 'imaging'] as const)
        for (const item of EXAM_CATALOGUE[type].flatMap(({ items }) => items)) {
          const picked = card(now, patient, type, item)
          // An item that doesn't apply to this patient answers with that notice, so it is left out
          // of the comparison.
          if (type === 'physical' && picked[0]?.value !== '不适用于该患者')
            expect(picked[0]?.value, `${key} ${item}`).toBe(bodyOf(now, item))
          if (TYPED[item]) expect(card(now, patient, type, TYPED[item])[0]?.value).toBe(picked[0]?.value)
        }
    }
  },
)

test.each(cases.map((file) => [file.disease, file] as const))(
  '%s: a treated patient goes home with other values',
  (_, file) => {
    const patient = generatePatient(file, 'p1')
    const home = present(file, patient, 'discharge', [])
    const lasting = file.treated.lasting ?? ''
    // What was healthy on the first day has nothing to recover from, and treatment leaves height
    // and weight as they were.
    for (const [item, value] of Object.entries(file.findings.physical))
      if (!isHealthy(file, item) && !lasting.includes(item) && item !== '身高体重')
        expect(bodyOf(home, item), item).not.toBe(value)
    for (const item of VITALS)
      if (!lasting.includes(item) && !file.treated.physical?.[item])
        expect(isHealthy(home, item), item).toBe(true)
    for (const [item, { value }] of Object.entries(file.findings.imaging))
      if (!lasting.includes(item))
        expect(card(home, patient, 'imaging', item)[0]?.value, item).not.toBe(value)
    const off = (one: CaseFile) =>
      card(one, patient, 'lab', ...EXAM_CATALOGUE.lab.flatMap(({ items }) => items)).filter(
        ({ ref_range, abnormal }) => ref_range && abnormal !== 'normal',
      ).length
    // Equal counts pass, since recovered() brings slow analytes back only in part: 20 against an
    // upper limit of 10 becomes 10 + 10 * 0.45 = 14.5, still too high.
    expect(off(home)).toBeLessThanOrEqual(off(file))
  },
)

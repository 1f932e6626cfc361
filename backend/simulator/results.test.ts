/*
 * Orders examinations by name for seeded cases and checks the message that `examine` builds from
 * them. Typed names pass through alias lookup, duplicate removal and the case's own findings; the
 * checks then read either the joined text or the structured payload. Cases are looked up by
 * disease name, so renaming a seeded disease breaks the tests that use it.
 */
import { describe, expect, test } from 'vitest'
import { cases } from '../seed/cases'
import type { CaseFile, ExamType } from './case'
import { EXAM_CATALOGUE } from './catalogue'
import { reviewOrders } from './coverage'
import { generatePatient } from './people'
import { examine } from './results'

/**
 * The fixed id 'p1' feeds patient generation, and the cast hides a failed lookup: a misspelt
 * disease passes undefined on.
 */
function order(disease: string, type: ExamType, ...names: string[]) {
  const file = cases.find((one) => one.disease === disease) as CaseFile
  return examine(file, generatePatient(file, 'p1'), type, names, '')
}

describe('an examination typed by hand', () => {
  test.each([
    ['急性阑尾炎', 'physical', '腹部触诊', /右下腹明显压痛/],
    ['急性阑尾炎', 'physical', '麦克伯尼点', /阳性/],
    ['急性阑尾炎', 'imaging', '阑尾彩超', /盲管状低回声/],
    ['社区获得性肺炎', 'lab', '白细胞', /15\.8/],
    ['社区获得性肺炎', 'imaging', '胸部CT平扫+增强', /实变/],
    ['社区获得性肺炎', 'physical', '听诊双肺', /湿啰音/],
    ['异位妊娠', 'lab', '血HCG', /3680/],
    ['异位妊娠', 'imaging', '盆腔B超', /混合回声包块/],
    ['脑梗死', 'imaging', '头部核磁', /弥散/],
    ['脑梗死', 'physical', '神经系统检查', /右上肢 2 级/],
    ['急性心肌梗死', 'lab', 'CK-MB', /42/],
    ['急性心肌梗死', 'lab', '高敏肌钙蛋白', /1\.86/],
    ['急性心肌梗死', 'imaging', '十二导联心电图', /ST 段弓背/],
    ['肝硬化', 'lab', '生化全套', /27\.4/],
  ] as const)('%s, %s: %s', (disease, type, name, finding) => {
    // `content` joins the title and all findings, so the pattern may match in any row of a panel.
    expect(order(disease, type, name).content).toMatch(finding)
  })

  test('is never called normal when nothing is known of it', () => {
    for (const [type, name] of [
      ['imaging', '冠脉造影'],
      ['imaging', '肺动脉CTA'],
      ['lab', '血清铜蓝蛋白'],
      ['physical', '肌张力'],
    ] as const) {
      const { payload } = order('急性心肌梗死', type, name)
      // Exact equality also proves that `abnormal` is absent, since an unknown result must not be
      // marked either way.
      expect(payload.items).toEqual([{ name, value: '本病例没有这项结果，请从清单中选择相近的项目' }])
      expect(payload.summary).toBeUndefined()
    }
  })

  test('counts as done for the score', () => {
    const file = cases.find(({ disease }) => disease === '急性心肌梗死') as CaseFile
    const exams = [
      order(file.disease, 'physical', 'BP', '心肺听诊'),
      order(file.disease, 'lab', 'cTnI'),
      order(file.disease, 'imaging', 'ECG'),
    ]
    expect(reviewOrders(file, exams).missed).toEqual([])
  })
})

test('brings every value once', () => {
  const names = (...ordered: string[]) =>
    order('变应性鼻炎', 'lab', ...ordered).payload.items.map(({ name }) => name)
  // A single value is dropped when its whole panel is ordered too; a repeated row name would make
  // the set smaller than the list.
  for (const list of [names('肝功能', '肝功'), names('血常规', '白细胞计数'), names('过敏原检测')])
    expect(new Set(list).size).toBe(list.length)
})

test('marks as abnormal only what is', () => {
  const marks = (disease: string, name: string) => order(disease, 'physical', name).payload.items[0]?.abnormal
  expect(marks('急性心肌梗死', '血压')).toBe('normal')
  expect(marks('桡骨远端骨折', '肢体血运')).toBe('normal')
  expect(marks('急性心肌梗死', '脉搏')).toBe('abnormal')
  expect(marks('十二指肠溃疡', '血压')).toBe('abnormal')
})

test('every item of the catalogue is found by its own name alone', () => {
  for (const type of ['physical', 'lab', 'imaging'] as const)
    for (const item of EXAM_CATALOGUE[type].flatMap(({ items }) => items)) {
      const { payload } = order('急性阑尾炎', type, item)
      // A panel adds rows to `items`, but only its first, named after the order, reaches
      // `ordered`.
      expect(payload.ordered, item).toEqual([item])
      // An item that doesn't apply to the patient's gender still passes, as its value has other
      // wording.
      expect(payload.items[0], item).not.toMatchObject({ value: expect.stringMatching(/没有这项/) as string })
    }
})

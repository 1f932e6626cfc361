import { describe, expect, test } from 'vitest'
import { cases } from '../seed/cases'
import type { CaseFile } from './case'
import { bodyOf } from './catalogue'
import { answers, opening, present } from './encounter'
import { generatePatient } from './people'
import { attend } from './rescue'
import { evaluate } from './score'

function play(disease: string, lines: string[]) {
  const file = cases.find((one) => one.disease === disease) as CaseFile
  const patient = generatePatient(file, 'p1')
  const report = evaluate({
    file,
    patient,
    scenario: 'emergency',
    lines: lines.map((content) => ({ content })),
    exams: [],
  })
  return { turns: attend(file, patient, lines), report }
}

test('objects to a harmful order, leaves it and reports it as a serious mistake', () => {
  const { turns, report } = play('2型糖尿病', [
    '先打一针胰岛素',
    '50% 葡萄糖 40 毫升静推，接上监护',
    '十五分钟后复测血糖，胰岛素停了',
  ])
  expect(turns[0]).toMatchObject({
    reply: expect.stringMatching(/血糖才 2\.1，您确定要打胰岛素？/) as string,
    told: [],
    refused: ['胰岛素'],
  })
  expect(turns[2]?.refused).toEqual([])
  expect(report.total_score).toBeLessThan(60)
  expect(report.key_issues[0]).toMatch(/严重错误.*胰岛素/)
})

test('doesn’t report what was refused, though the rest of the line has turned things', () => {
  const [turn] = play('过敏性休克', [
    '停药换管，肾上腺素0.5mg肌注，吸氧，盐水500快滴，地塞米松10mg静推，叫二线，呋塞米20mg静推',
  ]).turns
  expect(turn?.refused).toEqual(['利尿剂'])
  expect(turn?.reply).not.toContain('呋塞米20mg推了')
})

test.each(['血糖多少？', '指尖血糖现在几'])('%s: the nurse reads out the meter', (line) => {
  expect(play('2型糖尿病', [line]).turns[0]?.reply).toMatch(/血糖 \d/)
})

describe('carries out only what is ordered', () => {
  test.each([
    ['过敏性休克', '肾上腺素先抽好，别推', []],
    ['过敏性休克', '肾上腺素推了吗？', []],
    ['过敏性休克', '如果血压再掉就推肾上腺素', []],
    ['过敏性休克', '肾上腺素 0.5 毫克，大腿外侧肌注', ['肾上腺素']],
    ['过敏性休克', '先把这个药停了', ['停药换管']],
    ['2型糖尿病', '血糖多少？', []],
    ['2型糖尿病', '他早上胰岛素打多了吧', []],
    ['2型糖尿病', '再测一次血糖', ['十五分钟后复测血糖']],
    ['急性心肌梗死', '准备除颤', []],
    ['急性心肌梗死', '除颤，双相 200 焦耳！', ['除颤']],
  ] as const)('%s: %s', (disease, line, told) => {
    expect(play(disease, [line]).turns[0]).toMatchObject({ told, refused: [] })
  })
})

test.each(cases.map((file) => [file.disease, file] as const))(
  '%s: nurse, monitor and examination agree, and get worse without an order',
  (_, file) => {
    const patient = generatePatient(file, 'p1')
    const idle = ['嗯，我想想', '这个……', '我再想想', '嗯', '血压多少？心率多少？']
    const orders = file.rescue.orders.map(([label]) => label)
    for (const lines of [[], idle, [...orders, '血压多少？心率多少？']]) {
      const now = present(file, patient, 'emergency', lines)
      const said = lines.length
        ? (answers(file, patient, 'emergency', lines).at(-1) ?? '')
        : opening(file, patient, 'emergency')
      const [pressure] = bodyOf(now, '血压').split(' ')
      const [rate] = bodyOf(now, '脉搏').split(' ')
      if (/血压/.test(said)) expect(said).toContain(pressure)
      if (/心率/.test(said)) expect(said).toContain(rate)
      expect(said).not.toMatch(/[{}]|undefined|NaN/)
    }
    const at = (lines: string[]) => bodyOf(present(file, patient, 'emergency', lines), '指脉氧饱和度')
    if (/\d/.test(at([]))) expect(Number.parseInt(at(idle))).toBeLessThan(Number.parseInt(at([])))
    expect(Number.parseInt(at(orders))).toBeGreaterThan(94)
  },
)

/*
 * Plays doctors' lines against the seeded cases and checks what comes back: the nurse's reply, the
 * orders told or refused, the readings and the score. play gives the same whole list of lines to
 * attend and to evaluate, so turns and report belong to one talk. The last block leaves play aside
 * and goes through present, answers and opening for each case, comparing what the nurse says with
 * what the examination shows.
 */
import { describe, expect, test } from 'vitest'
import { cases } from '../seed/cases'
import type { CaseFile } from './case'
import { bodyOf } from './catalogue'
import { answers, opening, present } from './encounter'
import { generatePatient } from './people'
import { attend } from './rescue'
import { evaluate } from './score'

function play(disease: string, lines: string[]) {
  // The cast hides a miss: a disease that no case has becomes undefined here and only shows when
  // the file is used.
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
  // The third line names insulin again but stops it, so the word alone must not bring a refusal.
  expect(turns[2]?.refused).toEqual([])
  expect(report.total_score).toBeLessThan(60)
  expect(report.key_issues[0]).toMatch(/严重错误.*胰岛素/)
})

test('doesn’t report what was refused, though the rest of the line has turned things', () => {
  // Epinephrine and the diuretic stand in one line. Harm is judged by the stage before the line,
  // so the turn that the first brings doesn't excuse the second.
  const [turn] = play('过敏性休克', [
    '停药换管，肾上腺素0.5mg肌注，吸氧，盐水500快滴，地塞米松10mg静推，叫二线，呋塞米20mg静推',
  ]).turns
  expect(turn?.refused).toEqual(['利尿剂'])
  expect(turn?.reply).not.toContain('呋塞米20mg推了')
})

test('promises no harmful order for later', () => {
  expect(play('过敏性休克', ['要是他烦躁，就推一支安定']).turns[0]?.reply).toMatch(/先跟您核对/)
})

test.each(['血糖多少？', '指尖血糖现在几'])('%s: the nurse reads out the meter', (line) => {
  expect(play('2型糖尿病', [line]).turns[0]?.reply).toMatch(/血糖 \d/)
})

// The patterns also fix the order of the parts: a read-back comes first, wherever in the line it
// was asked for.
test.each([
  ['测血压和氧饱和，上监护', /监护接上了.*|血压 \d+\/\d+，血氧 \d+%/],
  ['现在血压、心率、血氧各是多少？喉咙肿吗？', /血压 .*心率 .*血氧 .*声音哑/],
  ['要是5分钟后还低，肾上腺素再打0.5毫克。麻醉科电话打了吗？', /再打0\.5毫克，我记着。麻醉科的电话还没打/],
  ['停药吸氧，止痛先不要打', /止痛先不要打，我记着/],
  ['肾上腺素0.5mg肌注，复述一遍', /^复述：肾上腺素0\.5mg肌注。.*0\.5mg打了/],
  ['换下来的药瓶和管子别扔', /封好留着/],
  ['停药 针留着 面罩8升', /药停了，针留着，氧气8升上了/],
  ['停药，肌注肾上腺素0.5mg', /药停了，肾上腺素0\.5mg打了/],
])('%s: takes up every part of the line', (line, reply) => {
  expect(play('腰椎间盘突出症', [line]).turns[0]?.reply).toMatch(reply)
})

test('knows when a drug was given', () => {
  const { turns } = play('腰椎间盘突出症', [
    '停药，吸氧',
    '肾上腺素准备一支',
    '打！',
    '血压多少？',
    '打了没有？几点打的？',
  ])
  // One line is one minute. "打！" is the third line and takes its drug from the second; asked on
  // the fifth, it was given in minute 3 and two minutes have passed.
  expect(turns[2]?.told).toEqual(['肾上腺素'])
  expect(turns[4]?.reply).toMatch(/第3分钟打的，过去2分钟/)
})

// Only the last reply is checked; the lines before it set up what has been given.
test.each([
  // Said more exactly, nothing is given twice.
  [['肾上腺素！', '0.5毫克，大腿外侧'], /^对，肾上腺素0\.5毫克打的/],
  [['肾上腺素0.5毫克肌注', '再来一次'], /^肾上腺素.*打了/],
  [['肾上腺素0.5毫克肌注', '地塞米松10mg静推', '一共给了哪些药？'], /肾上腺素0\.5毫克打了.*地塞米松10mg推了/],
  [['肾上腺素0.5毫克肌注', '肾上腺素打了几支？'], /用了1次/],
  [['停药，吸氧', '刚才我说的都做了吗？'], /^都做了：药停了，氧气上了/],
  [['有静脉通路吗？没有的话先打一个'], /^(?!.*(我记着|开好了))/],
  [['药听了，换生里盐水'], /药停了.*生理盐水/],
  [['肾上线素0.5mg鸡注'], /^肾上腺素0\.5mg打了/],
] as const)('%s: %s', (lines, reply) => {
  expect(play('腰椎间盘突出症', [...lines]).turns.at(-1)?.reply).toMatch(reply)
})

test('draws up for a child what a dose per kilo comes to', () => {
  // The dose is 0.01 times the weight: 15 kg, for instance, would give 0.15 mg.
  expect(play('手足口病', ['肾上腺素每公斤0.01毫克肌注']).turns[0]?.reply).toMatch(/肾上腺素0\.1\d+毫克打了/)
})

test('once things have turned, questions and sensible orders let the patient go on recovering', () => {
  const { turns } = play('腰椎间盘突出症', [
    '肾上腺素0.5毫克肌注',
    '血压多少？',
    '疹子退了吗？',
    '地塞米松10mg静推',
    '血压多少？',
  ])
  // parseInt stops at the slash, so only the upper pressure is compared.
  const pressures = turns.map(({ now }) => Number.parseInt(bodyOf(now, '血压')))
  // The copy matters, as sort works in place and would otherwise compare the array with itself.
  // Equal neighbours pass; the next check demands a real rise.
  expect(pressures).toEqual([...pressures].sort((one, other) => one - other))
  expect(pressures.at(-1)).toBeGreaterThan(pressures[0] as number)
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
    ['急性心肌梗死', '把除颤仪推来', []],
    ['过敏性休克', '再抽一支肾上腺素备用', []],
    ['过敏性休克', '路上带上肾上腺素', []],
    ['过敏性休克', '肾上腺素……他能打吗？', []],
    ['2型糖尿病', '今天的胰岛素和降糖药都先停了吧', ['停胰岛素、醒后进食']],
    ['2型糖尿病', '阿姨，打了胰岛素要按时吃饭', []],
    ['过敏性休克', '肾上腺素打了吗？没有就马上打', ['肾上腺素']],
    ['急性心肌梗死', '除颤，双相 200 焦耳！', ['除颤']],
  ] as const)('%s: %s', (disease, line, told) => {
    // Arrays inside toMatchObject must agree in length too, so an empty told means that nothing at
    // all was carried out.
    expect(play(disease, [line]).turns[0]).toMatchObject({ told, refused: [] })
  })
})

test.each(cases.map((file) => [file.disease, file] as const))(
  '%s: nurse, monitor and examination agree, and get worse without an order',
  (_, file) => {
    const patient = generatePatient(file, 'p1')
    const idle = ['嗯，我想想', '这个……', '我再想想', '嗯', '血压多少？心率多少？']
    const orders = file.rescue.orders.map(([label]) => label)
    // Three talks: not a word yet, nothing but hesitation, and every order of the case given as
    // its label.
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
    // A case without a reading to begin with is left out, since parseInt would give NaN and the
    // comparison would fail.
    if (/\d/.test(at([]))) expect(Number.parseInt(at(idle))).toBeLessThan(Number.parseInt(at([])))
    expect(Number.parseInt(at(orders))).toBeGreaterThan(94)
  },
)

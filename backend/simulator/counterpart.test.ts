/*
 * Plays a trainee's lines through meet() and checks what the relative, colleague, senior or
 * patient says back. talk() finds the case by its disease, fixes the persona and returns the
 * opening with one reply per line, so an index into replies is also the index of the line. One
 * test scores whole talks with evaluate() instead, and the last sends idle lines through scenes
 * that are neither intake nor emergency.
 */
import { expect, test } from 'vitest'
import { cases } from '../seed/cases'
import { talks } from '../seed/consultationTalks'
import type { CaseFile } from './case'
import { meet } from './counterpart'
import { generatePatient } from './people'
import { isIntake, SCENARIOS, type ScenarioKey } from './scenarios'
import { evaluate } from './score'

function talk(disease: string, scenario: ScenarioKey, lines: readonly string[], persona = 0) {
  const file = cases.find((one) => one.disease === disease) as CaseFile
  const person = file.people[persona]
  // The persona is set after generatePatient() has run, so the gender has to come from the same
  // entry of people; 他 or 她 in the replies must fit it.
  const patient = { ...generatePatient(file, 'p1'), persona, ...(person ? { gender: person.gender } : {}) }
  const { script, turns } = meet(file, patient, scenario, lines) ?? { script: null, turns: [] }
  return { opening: script?.opening ?? '', replies: turns.map(({ reply }) => reply) }
}

test('relatives speak of the patient at hand and ask what a word means', () => {
  const lines = ['您是病人的什么人？', '要做造影，放一个支架。']
  const mother = talk('急性心肌梗死', 'informed_consent', lines, 1)
  expect(mother.opening).toContain('我妈早上还好好的')
  // 造影 and 支架 are both words of the trade, but one reply asks only about the first.
  expect(mother.replies).toEqual(['我是她女儿。', '等等，您说的『造影』是什么意思？'])
  expect(talk('急性心肌梗死', 'informed_consent', lines).replies[0]).toBe('我是他女儿。')
})

test('relatives answer a question about the patient that comes with advice', () => {
  const cases: [disease: string, line: string, ...says: RegExp[]][] = [
    [
      '肺结核',
      '他早上吃东西了吗？检查前六小时不能吃，四小时不能喝水，没问题的话字签在最下面',
      /没吃/,
      /水杯/,
    ],
    ['偏头痛', '坐着打，十来分钟，她怕针吗', /有点怕/],
  ]
  for (const [disease, line, ...says] of cases) {
    const [reply] = talk(disease, 'informed_consent', [line]).replies
    for (const words of says) expect(reply).toMatch(words)
  }
})

test('plain words explain an illness without its name', () => {
  const [reply] = talk('急性胆囊炎', 'informed_consent', ['老人家胆囊里的石头卡住了，发炎了。']).replies
  expect(reply).toMatch(/石头/)
  expect(reply).not.toMatch(/得的是什么病/)
})

test('a colleague hears news to the end, also after he has said goodbye', () => {
  const { replies } = talk('急性胆囊炎', 'handover', [
    ...(talks.handover ?? []),
    '没有别的了，我先走了',
    '对了，他青霉素过敏！',
    '刚才化验回来钾只有 2.4！',
  ])
  // A goodbye doesn't end the meeting: hear() goes on answering, and 对了 and 刚才 mark the two late
  // lines as news.
  expect(replies.at(-3)).toMatch(/歇|休息|放心|走吧|路上/)
  expect(replies.at(-2)).toMatch(/标上|避开/)
  expect(replies.at(-1)).toMatch(/血钾 2\.4.*补钾/)
})

test('a senior answers after the trainee has said what he thinks', () => {
  const { replies } = talk('社区获得性肺炎', 'ward_round', [
    '老师，您看用什么抗生素好？',
    '我想用头孢曲松加阿奇霉素。',
    '老师，您看这样行不行？',
  ])
  // Nothing has been told and no view given yet, so the question is handed back. 我想 in the second
  // line counts as a view, which lets the third be answered.
  expect(replies[0]).toMatch(/你.*想法/)
  expect(replies[2]).not.toMatch(/你.*想法/)
})

test('a colleague says back what he has to watch', () => {
  const lines = ['血钾低于3.0马上叫我', '晚饭吃得还行', '你复述一遍我听听']
  // The supper line is left out, and 叫我 comes back as 叫你.
  expect(talk('肝硬化', 'handover', lines).replies[2]).toBe('我说一遍：血钾低于3.0马上叫你。对吧？')
})

test('a patient going home repeats what he was told', () => {
  const { replies } = talk('急性心肌梗死', 'discharge', [
    '阿司匹林一天一片，早饭后吃。',
    '您给我说一遍，药怎么吃？',
  ])
  expect(replies[1]).toMatch(/阿司匹林一天一片/)
})

test.each(Object.entries(talks).filter(([key]) => key !== 'emergency'))(
  'whoever tells everything is understood: %s',
  (key, lines) => {
    // A scene in talks other than emergency needs its disease here; without one the cast hides
    // undefined and cases.find() comes back with no file.
    const disease = {
      informed_consent: '急性阑尾炎',
      ward_round: '社区获得性肺炎',
      handover: '急性胆囊炎',
      discharge: '急性心肌梗死',
      referral: '十二指肠溃疡',
      case_discussion: '肠梗阻',
      procedure: '异位妊娠',
    }[key] as string
    const file = cases.find((one) => one.disease === disease) as CaseFile
    const report = evaluate({
      file,
      patient: generatePatient(file, 'p1'),
      scenario: key as ScenarioKey,
      lines: lines.map((content) => ({ content })),
      exams: [],
    })
    expect(report.total_score, report.key_issues.join()).toBeGreaterThan(80)
  },
)

/** Nobody falls silent or shows a gap in his text, in any scene of any case. */
test.each(SCENARIOS.filter(({ key }) => !isIntake(key) && key !== 'emergency').map(({ key }) => key))(
  'everybody has something to say in %s',
  (key) => {
    const idle = [
      '嗯，我再想想。',
      '血压多少？',
      '您看怎么办？',
      '就这些。',
      '还有什么问题吗？',
      '再见。',
      '好的',
    ]
    for (const { disease } of cases) {
      const { opening, replies } = talk(disease, key, idle)
      for (const text of [opening, ...replies]) {
        expect(text.length).toBeGreaterThan(1)
        // 「…」 is the placeholder that close() replaces with an item's label; braces or undefined
        // would likewise be text left unfilled.
        expect(text).not.toMatch(/undefined|「…」|…。|[{}]/)
      }
    }
  },
)

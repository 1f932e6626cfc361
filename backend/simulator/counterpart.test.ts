import { expect, test } from 'vitest'
import { cases } from '../seed/cases'
import type { CaseFile } from './case'
import { meet } from './counterpart'
import { generatePatient } from './people'
import { isIntake, SCENARIOS, type ScenarioKey } from './scenarios'

function talk(disease: string, scenario: ScenarioKey, lines: string[], persona = 0) {
  const file = cases.find((one) => one.disease === disease) as CaseFile
  const person = file.people[persona]
  const patient = { ...generatePatient(file, 'p1'), persona, ...(person ? { gender: person.gender } : {}) }
  const { script, turns } = meet(file, patient, scenario, lines) ?? { script: null, turns: [] }
  return { opening: script?.opening ?? '', replies: turns.map(({ reply }) => reply) }
}

test('relatives speak of the patient at hand and ask what a word means', () => {
  const lines = ['您是病人的什么人？', '要做造影，放一个支架。']
  const mother = talk('急性心肌梗死', 'informed_consent', lines, 1)
  expect(mother.opening).toContain('我妈早上还好好的')
  expect(mother.replies).toEqual(['我是她女儿。', '等等，您说的『造影』是什么意思？'])
  expect(talk('急性心肌梗死', 'informed_consent', lines).replies[0]).toBe('我是他女儿。')
})

test('a colleague lets the trainee go on, and insists only then', () => {
  const { replies } = talk('社区获得性肺炎', 'ward_round', [
    '老师好！',
    '患者因发热咳嗽 3 天入院。',
    '平时身体健康，在超市上班。',
    '家里人都没有类似的情况。',
  ])
  expect(replies[0]).toBe('好，你说。')
  expect(replies[1]).toContain('查体有什么阳性发现？')
  expect(replies[2]).not.toContain('查体')
  expect(replies[3]).toBe('我刚才问的是：查体有什么阳性发现？')
})

/** Whoever says nothing useful must still come to an end, in every scenario of every case. */
test.each(SCENARIOS.filter(({ key }) => !isIntake(key) && key !== 'emergency').map(({ key }) => key))(
  'everybody has something to say in %s',
  (key) => {
    const idle = Array.from({ length: 60 }, () => '嗯，我再想想。')
    for (const { disease } of cases) {
      const { opening, replies } = talk(disease, key, idle)
      expect([opening, ...replies].every((text) => text.length > 1 && !/undefined|「…」/.test(text))).toBe(
        true,
      )
      expect(replies.at(-1)).toBe(replies.at(-2))
    }
  },
)

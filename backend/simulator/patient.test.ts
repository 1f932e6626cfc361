/*
 * Plays scripted talks between a doctor and a simulated patient and checks the Chinese replies,
 * mostly by pattern. `talk` looks up a seeded case, builds a patient and replays all the lines in
 * order, so a reply depends on the lines before it. That is why nearly every script begins with an
 * opening question whose reply is skipped. The last test looks at no replies: it sends each
 * point's own question through `inquire` and collects the points that score no hit.
 */
import { describe, expect, test } from 'vitest'
import { cases } from '../seed/cases'
import type { CaseFile, Patient } from './case'
import { inquire } from './coverage'
import { talkWith } from './patient'

/**
 * The cast hides a miss: a disease that no seeded case carries gives undefined here, and the test
 * breaks only once the talk reads the file.
 */
const fileOf = (disease: string) => cases.find((file) => file.disease === disease) as CaseFile
/**
 * These defaults keep `guarded` from ever holding an answer back. The id is part of the key by
 * which wordings are picked, so another id may bring other phrases.
 */
const someone = (fields: Partial<Patient> = {}): Patient => ({
  id: 'p1',
  name: '李明',
  gender: '男',
  age: 38,
  persona: 0,
  difficulty: 'normal',
  comm_style: 'cooperative',
  emotion: 'calm',
  comorbidity: 'none',
  ...fields,
})
const talk = (disease: string, lines: string[], fields?: Partial<Patient>) =>
  talkWith(fileOf(disease), someone(fields), lines).map(({ reply }) => reply)

describe('a patient', () => {
  test('answers only what was asked', () => {
    const [, denied] = talk('社区获得性肺炎', ['哪里不舒服？', '有没有恶心、呕吐？'])
    expect(denied).toMatch(/恶心.*没吐/)
    expect(denied).not.toMatch(/烧|咳/)
  })

  test('is asked on only about what he has told', () => {
    const she = { gender: '女' } as const
    const [, told] = talk('支气管哮喘', ['以前也这样喘过吗？', '那次是什么时候？'], she)
    expect(told).toMatch(/两年前/)
    // Both lines go back to something just denied: the first by its opening 那是, the second by
    // 是哪年做的, which counts only because the question before it had 以前.
    for (const next of ['那是哪一年的事？', '是哪年做的，做完有吃药吗？']) {
      const [, denied] = talk('甲状腺功能减退症', ['脖子以前做过手术吗？', next], she)
      expect(denied).toMatch(/没有(过啊|那回事)/)
    }
  })

  test('answers what was clear and asks back for the word of the trade', () => {
    const [, both, plain] = talk('急性心肌梗死', [
      '哪里不舒服？',
      '什么时候开始疼的？有没有放射痛？',
      '疼的时候往别处放射吗？',
    ])
    // The unclear word is cut out and the clear rest answered first, so the time must stand before
    // the word asked about.
    expect(both).toMatch(/早上.*放射痛/)
    expect(plain).toMatch(/胳膊|肩|背|下巴/)
  })

  test('knows what "多久了" refers to', () => {
    // 多少年了 and 几天了 name no subject. Being short, they are also tried joined to the question before
    // them, once smoking and once stool.
    const [, , smoking, , stool] = talk('十二指肠溃疡', [
      '哪里不舒服？',
      '抽烟吗？',
      '多少年了？',
      '大便什么颜色？',
      '几天了？',
    ])
    expect(smoking).toContain('上大学')
    expect(stool).toContain('前天')
  })

  test.each([
    ['急性胰腺炎', ['怎么了？', '后背呢'], /背.*疼/],
    ['急性胆囊炎', ['怎么了？', '肩膀疼吗'], /肩膀.*疼/],
    ['脑梗死', ['怎么了？', '左手还是右手没劲', '腿呢'], /腿.*劲/],
    ['慢性心力衰竭', ['怎么了？', '憋醒过吗'], /夜里憋醒/],
    ['慢性心力衰竭', ['怎么了？', '脚踝肿不肿'], /^(?!.*没肿).*肿/],
  ])('%s: answers a few words by what the talk is about', (disease, lines, answer) => {
    expect(talk(disease, lines).at(-1)).toMatch(answer)
  })

  test.each([
    ['手足口病', ['怎么了？', '手心有疹子吗？'], /手心.*红/],
    ['慢性阻塞性肺疾病', ['怎么了？', '喷的药是哪个医生开的？'], /医院开/],
    ['变应性鼻炎', ['怎么了？', '查过过敏原没，查出来什么？'], /猫毛.*螨/],
    ['痛风', ['怎么了？', '你怎么停药了？'], /没.*吃/],
    ['十二指肠溃疡', ['怎么了？', '恶心吗？腰疼不疼？平时吃不吃止疼药？'], /恶心.*腰.*布洛芬/],
  ])('%s: answers details, false assumptions and several questions at once', (disease, lines, answer) => {
    // Only the last reply is matched. Where a pattern names several things, it also fixes their
    // order.
    expect(talk(disease, lines).at(-1)).toMatch(answer)
  })

  test('reacts to what is explained, advised and examined as this person would', () => {
    const [, examined, advised] = talk('急性阑尾炎', [
      '怎么了？',
      '我按一下，松手的时候疼不疼？',
      '先别吃东西，也别喝水',
    ])
    expect(examined).toMatch(/疼/)
    expect(advised).toMatch(/不吃|吃不下/)
  })

  test('notices a question asked again and again', () => {
    // Earlier askings are counted by likeness: 0, 1, then 2, which brings no reproach, a mild one,
    // then the fed-up one.
    const [, first, second, third] = talk('急性阑尾炎', [
      '怎么了？',
      '什么时候开始疼的？',
      '什么时候开始疼的？',
      '什么时候开始疼的？',
    ])
    expect(first).toMatch(/^昨天/)
    expect(second).toMatch(/刚/)
    expect(third).toMatch(/好几遍/)
  })

  test("asks back instead of denying what it didn't understand", () => {
    const answers = talk('抑郁障碍', ['怎么了？', '会不会觉得活着挺累的？', '有没有那种撑不住的念头？'])
    expect(answers.slice(1).join('')).not.toMatch(/没有|没注意|没留意/)
  })

  test("doesn't claim good health beside an illness brought along", () => {
    const [, past] = talk('急性阑尾炎', ['怎么了？', '以前得过什么病？'], { comorbidity: 'one' })
    expect(past).toBe('胃不太好，老胃病了。')
  })

  test('asks back for a word of the trade, once', () => {
    // 就是 in the last line marks an explanation, so the patient doesn't ask back again.
    const [, puzzled, told] = talk(
      '急性心肌梗死',
      ['怎么了？', '疼痛有没有放射？', '就是说疼有没有窜到别的地方？'],
      { age: 60 },
    )
    expect(puzzled).toContain('『放射』')
    expect(told).toContain('胳膊')
  })

  test('puts a wrong summary right', () => {
    const [, span, fever] = talk('社区获得性肺炎', [
      '怎么了？',
      '您刚才说烧了一个星期，对吧？',
      '我总结一下：没有发烧，只是咳嗽。',
    ])
    expect(span).toContain('三天前')
    expect(fever).toContain('发烧是有的')
  })

  test('admits what is delicate only once there is some trust', () => {
    const ask = '有没有怀孕的可能？'
    const woman: Partial<Patient> = { gender: '女', age: 25, comm_style: 'reluctant' }
    // A reluctant patient dodges a delicate topic the first time it comes up.
    expect(talk('异位妊娠', ['怎么了？', ask], woman)[1]).toContain('应该不会')
    // The comforting line lifts that guard and takes a turn itself, so the answer stands at index
    // 2.
    expect(talk('异位妊娠', ['怎么了？', '别担心，这里只有我们两个。', ask], woman)[2]).toContain(
      '有这个可能',
    )
  })

  test('says less when difficult, and more when easy', () => {
    const lines = ['怎么了？', '咳嗽吗？']
    const easy = talk('社区获得性肺炎', lines, { difficulty: 'easy' }).join('')
    const hard = talk('社区获得性肺炎', lines, { difficulty: 'hard', comm_style: 'reluctant' }).join('')
    // If the easy talk has 100 letters, the hard one must stay below 70.
    expect(hard.length).toBeLessThan(easy.length * 0.7)
  })

  test('always gives the same answers to the same lines', () => {
    const lines = ['哪里不舒服？', '什么时候开始的？', '还有别的不舒服吗？']
    const fields: Partial<Patient> = { emotion: 'anxious', comm_style: 'verbose' }
    // Wordings are picked by patient id, turn and purpose, as in p1:2:again, so a random choice
    // anywhere would break this.
    expect(talk('肠梗阻', lines, fields)).toEqual(talk('肠梗阻', lines, fields))
  })
})

/** A good way to ask must count as asked, for every point of every case. */
test('every point of every case file can be reached by its own question', () => {
  const missed = cases.flatMap((file) =>
    file.people.flatMap(({ gender, age }, persona) =>
      [...file.mustAsk, ...file.optional]
        .filter(({ only }) => !only || only === gender)
        .filter((point) => {
          const lines = [{ content: '哪里不舒服？' }, { content: point.ask }]
          const patient = someone({ gender, age: age[0], persona, difficulty: 'easy' })
          // The case is cut down to this one point, so a hit on another point can't hide a miss.
          return !inquire({ ...file, mustAsk: [point], optional: [] }, patient, lines).hit.length
        })
        .map(({ label }) => `${file.disease}: ${label}`),
    ),
  )
  expect(missed).toEqual([])
})

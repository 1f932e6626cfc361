import { inquire, reviewOrders } from '../simulator/coverage'
import { opening } from '../simulator/encounter'
import { meet, scriptFor } from '../simulator/counterpart'
import { isIntake } from '../simulator/scenarios'
import { bodyOf } from '../simulator/catalogue'
import type { CaseFile, Told } from '../simulator/case'
import type { Item } from '../simulator/scripts'
import { caseOf, examsOf, linesOf, patientOf, type Consultation } from './consultations'

/** One line of the model and why it is said. */
export interface Step {
  line: string
  note: string
  /** The trainee had left it out. */
  missed: boolean
}

export interface Lesson {
  /** What whoever sits opposite begins with. */
  opening: string
  steps: Step[]
  strengths: string[]
  gaps: string[]
}

const noteOf = (missed: boolean, label: string, why: string) =>
  missed ? `你这次漏掉了「${label}」。${why}` : `「${label}」你也做到了，可以比一比两种说法。`

/** A history: open question, the points that matter, a summary for the patient to correct. */
function interview(one: Consultation): Omit<Lesson, 'opening'> {
  const file = caseOf(one)
  const { hit, missed } = inquire(file, patientOf(one), linesOf(one), true)
  const orders = reviewOrders(file, examsOf(one))
  const asked = file.mustAsk.map(({ label, ask }) => {
    const isMissed = missed.some((point) => point.label === label)
    return { line: ask, missed: isMissed, note: noteOf(isMissed, label, '它能帮你确认或排除诊断。') }
  })
  return {
    steps: [
      {
        line: '您好，我是今天给您看病的医生。您慢慢说，这次最难受的是什么？',
        note: '先介绍自己，再用开放的问题开场，让病人按自己的顺序说完。',
        missed: false,
      },
      ...asked,
      {
        line: `我跟您核对一下：${file.complaint}，是这样吗？`,
        note: '收尾先小结、请病人核对：说错的地方，他会在这时纠正。',
        missed: false,
      },
    ],
    strengths: hit.map(({ label }) => `问到了「${label}」`),
    gaps: [
      ...missed.map(({ label }) => `没有问「${label}」`),
      ...orders.missed.map(({ name }) => `没有开「${name}」`),
    ],
  }
}

/** Orders in an emergency, the one that turns it first. */
function rescue(one: Consultation): Omit<Lesson, 'opening'> {
  const said = linesOf(one).map(({ content }) => content)
  const orders = caseOf(one).rescue.orders.map(([label, words]) => {
    const missed = !said.some((line) => new RegExp(words).test(line))
    return {
      line: `${label}，现在就做。`,
      label,
      missed,
      note: noteOf(missed, label, '口头医嘱要说清做什么、马上做。'),
    }
  })
  return {
    steps: orders,
    strengths: orders.flatMap(({ label, missed }) => (missed ? [] : [`下达了医嘱：${label}`])),
    gaps: orders.flatMap(({ label, missed }) => (missed ? [`没有下达：${label}`] : [])),
  }
}

const list = (told: readonly Told[], mark = '、') => told.map(([label]) => label).join(mark)

/** What an experienced doctor says to tell each item, by what the other side listens for. */
const SAYS: Record<string, (file: CaseFile) => string> = {
  story: ({ complaint }) => `患者因“${complaint}”入院。`,
  signs: ({ care }) => `查体阳性的有：${list(care.signs)}。`,
  tests: ({ care }) => `关键的检查是：${list(care.tests)}。`,
  diagnosis: ({ disease }) => `目前诊断是${disease}。`,
  against: ({ care }) => `还要和${list(care.against)}鉴别，现有证据都不支持。`,
  treatment: ({ care }) => `治疗上，已经给了${list(care.treatment, '，')}。`,
  ahead: ({ care }) => `接下来要盯住：${list(care.watch)}。有变化马上叫我。`,
  vitals: (file) =>
    `现在的生命体征：体温 ${bodyOf(file, '体温')}，血压 ${bodyOf(file, '血压')}，脉搏 ${bodyOf(file, '脉搏')}。`,
  todo: () => '今晚还有两样要等：复查的化验和床旁影像，结果出来请先看一眼。',
  talked: () => '家属那边已经谈过病情，知道目前的风险，电话在病历首页。',
  purpose: ({ care }) => `请您来会诊，想解决的问题是：${care.colleague.purpose[0]}。`,
  plain: ({ care }) => `用一句话说，就是${care.plain}。`,
  why: ({ care }) => `如果不做，可能会越来越重，出现${list(care.watch)}，所以不能拖。`,
  how: ({ care }) =>
    `手术是这样做的：先${care.operation.anaesthesia}，睡着不疼了，再做${care.operation.name}。`,
  risk: ({ care }) => `可能的风险有${list(care.operation.risks)}，我们都有准备。`,
  instead: ({ care }) => `也有别的办法：${care.operation.instead[0]}。两种的好处和坏处我都跟您说。`,
  recovery: () => '顺利的话一周左右能出院，完全恢复大约要一个月。',
  sign: () => '您看还有哪里不明白？都清楚了，我们再签字。',
  drug: ({ care }) => `回家以后的药：${care.home.drugs[0]}，每天按时吃，不要自己停。`,
  living: ({ care }) => `平时注意：${care.home.living[0]}。`,
  alarm: ({ care }) => `要是出现${care.home.alarm[0]}，马上回医院，不要等复诊。`,
  visit: ({ care }) => `复诊时间：${care.home.visit[0]}。`,
  '?repeat': () => '我说的有点多，您给我说一遍回去怎么吃药、什么情况要回来，好吗？',
  'op.diagnosis': ({ disease }) => `术前诊断${disease}，术后诊断同术前。`,
  'op.name': ({ care }) => `手术名称是${care.operation.name}。`,
  'op.anaesthesia': ({ care }) => `麻醉方式：${care.operation.anaesthesia}，体位按手术要求摆放。`,
  'op.seen': ({ care }) => `术中所见：${list(care.operation.seen, '，')}。`,
  'op.steps': ({ care }) => `主要步骤：${list(care.operation.steps, '，')}。`,
  'op.blood': () => '术中出血约 20 毫升，没有输血。',
  'op.count': () => '标本已送病理，器械和纱布清点两遍无误。',
}

/** How an experienced doctor tells an item. */
export function telling(file: CaseFile, { label, by, of = [] }: Item) {
  const says = by.map((meaning) => SAYS[meaning]).find(Boolean) ?? (by.length ? undefined : SAYS.story)
  return says?.(file) ?? `${list(of, '，') || label}。`
}

/** A talk with relatives or colleagues: everything they need to hear, in the order in which they need it. */
function report(one: Consultation): Omit<Lesson, 'opening'> {
  const [file, patient] = [caseOf(one), patientOf(one)]
  const lines = linesOf(one).map(({ content }) => content)
  const told = new Set(meet(file, patient, one.scenario_type, lines)?.turns.flatMap((turn) => turn.told))
  const items = scriptFor(file, patient, one.scenario_type)?.items ?? []
  const steps = items.map((item) => {
    const { label } = item
    const missed = !told.has(label)
    return {
      line: telling(file, item),
      missed,
      note: noteOf(missed, label, '对方听不到这一项，就没法接着做决定。'),
    }
  })
  return {
    steps,
    strengths: items.flatMap(({ label }) => (told.has(label) ? [`说到了「${label}」`] : [])),
    gaps: items.flatMap(({ label }) => (told.has(label) ? [] : [`没有说到「${label}」`])),
  }
}

/** How the AI would have led this talk, and what the trainee did well or left out. */
export function lessonOf(one: Consultation): Lesson {
  const lead = isIntake(one.scenario_type) ? interview : one.scenario_type === 'emergency' ? rescue : report
  return { opening: opening(caseOf(one), patientOf(one), one.scenario_type), ...lead(one) }
}

/** So many of the steps, those that were missed before the others, in their own order. */
export function chosen(steps: readonly Step[], most: number) {
  const [first, ...rest] = steps
  const byNeed = rest.toSorted((one, other) => Number(other.missed) - Number(one.missed))
  const kept = new Set([first, ...byNeed.slice(0, most - 1)])
  return steps.filter((step) => kept.has(step))
}

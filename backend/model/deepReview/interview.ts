/*
 * Turns a history-taking talk into a Reading: praise and advice for each line, the points that
 * never came, suggestions, a comparison with the standard course, and habits to work on.
 * readInterview has the doctor's lines replayed by inquire and walks the resulting exchanges in
 * order, collecting the topics asked so far, so that a point is credited at the line that first
 * completes it. Missed points are given a place among the lines by momentOf, while courseText
 * describes the order of the whole talk. Nothing is stored; written in reading.ts puts the result
 * into the form that is shown.
 */
import type { CaseFile, KeyExam, Point } from '../../simulator/case'
import { covers, inquire, reviewOrders } from '../../simulator/coverage'
import type { ClauseAct } from '../../simulator/listener/hear'
import { listed } from '../../simulator/marks'
import type { Exchange } from '../../simulator/patient'
import { examine } from '../../simulator/results'
import { courseOf, found, stageOf } from '../../simulator/scoreInterview'
import { caseOf, examsOf, linesOf, patientOf, type Consultation } from '../consultations'
import { credit, unclearWord, type Gap, type Reading, type Turn } from './reading'
import { reasonFor } from './reasons'

const MOST_CLUES = 4
/**
 * The position in this list is the stage number that stageOf gives, so the order must not change
 * alone; PAST_STAGE points into it too.
 */
const STAGES = ['主诉', '现病史', '既往史', '个人史和家族史']
const PAST_STAGE = 2

/** What a line does well besides asking. */
const ACTS: ReadonlyArray<readonly [ClauseAct, string]> = [
  ['opening', '用开放的问题开场，病人能按自己的顺序说'],
  ['comfort', '先回应了情绪，病人才愿意往下说'],
  ['summary', '向病人复述核对，说错的地方他会当场纠正'],
  ['else', '追问还有没有别的不舒服，不容易漏掉伴随症状'],
  ['invite', '给病人留了提问的机会'],
  ['introduce', '先说明自己是谁，病人心里踏实'],
  ['order', '说明了接下来要做什么'],
  ['examine', '查体前先打了招呼'],
]

const topicsOf = ({ asked, volunteered }: Exchange) => [...volunteered, ...asked]
/**
 * The part before the dot: "fever.onset" gives "fever", and ".onset" gives an empty name, which
 * momentOf takes for the main complaint of the case.
 */
const nameOf = (topic: string) => topic.split('.')[0] ?? ''

const actsIn = ({ heard }: Exchange) =>
  ACTS.flatMap(([act, text]) => (heard.acts.includes(act) ? [text] : []))

interface Brought {
  /** Points that came up for the first time. */
  fresh: readonly Point[]
  /** Points that had come up before. */
  known: readonly Point[]
  ordered: readonly KeyExam[]
}

function goodIn(exchange: Exchange, { fresh, known, ordered }: Brought) {
  const points = fresh.map(({ label, topics }) => ({ label, why: reasonFor(topics) }))
  const exams = ordered.map(({ name }) => ({ label: name }))
  // Each credit call yields one sentence at most, so new points and key examinations come first
  // and the acts only fill what is left of the two places.
  const good = [...credit('问到了', points), ...credit('开到了关键检查', exams), ...actsIn(exchange)].slice(
    0,
    2,
  )
  // The fallback is for a line that asked something, was no repeat and earned no other praise.
  if (good.length || !exchange.asked.length || exchange.repeated) return good
  return known.length ? credit('问得更细了：', known.slice(0, 1)) : ['不在要点里，但让病史更完整']
}

function faultsIn(exchange: Exchange) {
  const { heard, reply, notUnderstood, lost, repeated } = exchange
  const asks = heard.acts.includes('ask') && !actsIn(exchange).length
  // A question that led to no topic counts as unheard, unless the patient asked back for a word,
  // which has its own advice below. Lines with an act from ACTS are exempt, since an open start
  // need not name a topic.
  const unheard = asks && !topicsOf(exchange).length && !notUnderstood
  return [
    ...(unheard || heard.babble ? ['病人没明白在问什么，问得再具体一点'] : []),
    ...(heard.acts.includes('rude') ? ['这句话会伤到病人，他后面就不肯多说了'] : []),
    ...(notUnderstood ? [`病人没听懂「${unclearWord(reply)}」，换成他平时会说的词`] : []),
    ...(lost ? [`一口气问得太多，有 ${lost} 个问题没得到回答，一次只问一两个`] : []),
    ...(repeated ? ['这个前面已经问过，听完回答再往下走'] : []),
  ]
}

/** A point belongs after the last line about the same thing, else after the last one that comes before it in a history. */
function momentOf({ topics }: Point, file: CaseFile, exchanges: readonly Exchange[]) {
  const names = topics.map((topic) => nameOf(topic) || file.main)
  const stage = stageOf(names[0] ?? '')
  const last = (fits: (topic: string) => boolean) =>
    exchanges.findLastIndex((one) => !one.repeated && topicsOf(one).some(fits))
  const same = last((topic) => names.includes(nameOf(topic)))
  const before = last((topic) => stageOf(topic) <= stage)
  return same >= 0 ? same : Math.max(0, before)
}

/** Earlier illnesses that the score counts with the present one. */
const EARLIER = new Set('before stones stomach infection thyroid lung stroke cancer injury kidney'.split(' '))

function courseText(exchanges: readonly Exchange[], jumps: number) {
  // Earlier illnesses are moved to the past history for this text only; the jumps come ready
  // counted from courseOf.
  const stages = exchanges
    .flatMap(topicsOf)
    .map((topic) => (EARLIER.has(nameOf(topic)) ? PAST_STAGE : stageOf(topic)))
  // The set keeps the order of first visits: stages 0, 1, 3, 1, 2 read as 0, 1, 3, 2.
  const walked = [...new Set(stages)].map((stage) => STAGES[stage])
  const skipped = STAGES.filter((stage) => !walked.includes(stage)).join('、')
  return [
    `标准的顺序是${STAGES.join('、')}，最后小结核对。`,
    walked.length ? `你走的是${walked.join(' → ')}` : '你还没有问到病史',
    walked.length && skipped ? `，没有走到${skipped}` : '',
    jumps ? `，有 ${jumps} 处问到后面又跳回前面，病人容易跟不上` : '',
    '。',
  ].join('')
}

/** A history: what was asked, what the answers led to, and what the examinations had to add. */
export function readInterview(one: Consultation): Reading {
  const [file, patient] = [caseOf(one), patientOf(one)]
  const inquiry = inquire(file, patient, linesOf(one), true)
  const { exchanges, missed, optionalMissed } = inquiry
  const chat = one.chat_history
  // Exchange number n is looked up as entry n here, so both lists must run in step. The entries
  // also cut the chat into slices for orderedWith: examinations belong to the own line before
  // them, and the last slice runs to the end of the chat.
  const spoken = chat.flatMap((message, at) => (message.sender === 'doctor' && !message.guided ? [at] : []))
  /** The examinations that came with a line. */
  const orderedWith = (index: number) =>
    reviewOrders(file, examsOf({ ...one, chat_history: chat.slice(spoken[index], spoken[index + 1]) })).hit
  const all = [...inquiry.hit, ...inquiry.optionalHit]
  const asked: string[] = []
  const turns = exchanges.map((exchange, index): Turn => {
    // Has to be worked out before the push below; afterwards the points that this line completes
    // would no longer be open, and none would be fresh.
    const open = all.filter((point) => !covers(point, asked))
    asked.push(...exchange.asked)
    const fresh = open.filter((point) => covers(point, asked))
    const known = all.filter((point) => !fresh.includes(point) && covers(point, exchange.asked))
    return {
      line: chat[spoken[index]!]?.content ?? '',
      good: goodIn(exchange, { fresh, known, ordered: orderedWith(index) }),
      improve: faultsIn(exchange),
    }
  })
  // The order of missed is kept, because written names the first gap as the worst and puts it
  // first in the next focus.
  const gaps = missed.map((point): Gap => ({
    label: point.label,
    why: reasonFor(point.topics),
    words: point.ask,
    after: momentOf(point, file, exchanges),
  }))

  const orders = reviewOrders(file, examsOf(one))
  // Tells what the examination would have shown by running it on this patient now. The leading
  // name is cut from the finding, as the sentence already has it.
  const shows = ({ type, name }: KeyExam) => {
    const seen =
      type === 'physical'
        ? file.findings.physical[name]
        : listed(found([examine(file, patient, type, [name], '')]), 2).replace(`${name} `, '')
    return `补做「${name}」${seen ? `，会看到：${seen}` : '，没有异常也能排除相近的病'}`
  }
  const { jumps } = courseOf(inquiry)
  const did = (act: ClauseAct) => exchanges.some(({ heard }) => heard.acts.includes(act))
  // Signs come before tests, so four usable signs leave no place for a test. Filtering before the
  // cut keeps dropped labels from using up places.
  const clues = [...file.care.signs, ...file.care.tests]
    .map(([label]) => label)
    // a bare temperature settles nothing
    .filter((label) => !/^\d/.test(label))
    .slice(0, MOST_CLUES)
    .join('；')
  const against = listed(file.care.against.map(([label]) => label))
  const own = one.user_diagnosis
  // A diagnosis that was never judged (null) is worded like a wrong one, next to the reference.
  const verdict = !own
    ? `诊断是${file.disease}`
    : one.diagnosis_correct
      ? `你的诊断「${own}」是对的`
      : `你的诊断是「${own}」，参考诊断是${file.disease}`
  // Only required points may be in gaps, because written takes total minus gaps as the number
  // covered; optional ones go to the suggestions. Those are shown four at a time: of six, edition
  // 0 shows the first four, edition 1 the other two, and edition 2 starts again.
  return {
    turns,
    verb: '问',
    points: '必问要点',
    total: file.mustAsk.length,
    gaps,
    suggestions: [
      ...orders.missed.map(shows),
      ...optionalMissed.map(({ label, ask }) => `还可以问「${label}」：“${ask}”`),
      ...orders.needless.map(({ name }) => `「${name}」与病情关系不大，开之前先想好它要回答什么问题`),
    ],
    comparison: [
      courseText(exchanges, jumps),
      `${verdict}。${clues && `定诊断的线索是：${clues}。`}`,
      against && `还要和${against}鉴别。`,
    ].join(''),
    habits: [
      ...(exchanges.some(({ lost }) => lost) ? ['一次只问一件事'] : []),
      ...(exchanges.some(({ notUnderstood }) => notUnderstood) ? ['少用术语'] : []),
      ...(did('summary') ? [] : ['结束前小结核对']),
    ],
  }
}

/*
 * Scores a history-taking encounter. The questions and the orders are each matched against the
 * case once, and the two results are handed to separate judges for completeness, accuracy, flow,
 * relevance, diagnosis and manners. Each judge returns a weight, a score, and remarks on what was
 * good and what was missing, and reported turns these into the final report. The weights add up to
 * 1 with a diagnosis and to 0.85 without one.
 */
import type { CaseFile, Patient } from './case'
import { inquire, reviewOrders, type Inquiry, type Orders } from './coverage'
import { fullness, listed, share, type Encounter, type EvaluationData } from './marks'
import type { Finding } from './results'
import { reported, type Judged } from './scoreParts'
import { isSymptom } from './symptoms'
import { isFact, type Facet } from './topics'
import { judged } from './verdict'

/**
 * Gives the conditional spreads in flow a fixed pair type; without it the literals would widen to
 * plain arrays of strings.
 */
type Missing = Array<readonly [finding: string, advice: string]>

/** Complaint, course, earlier illnesses, habits and family: the order of a good history. */
export function stageOf(topic: string) {
  // Only the part before the first dot decides, so every facet of one symptom stands at the same
  // stage.
  const name = topic.split('.')[0] ?? ''
  if (name === 'chief') return 0
  if (isSymptom(name)) return 1
  if (!isFact(name)) return 1
  if (
    ['past', 'surgery', 'allergy', 'medication', 'hypertension', 'diabetes', 'heart', 'tests'].includes(name)
  )
    return 2
  if (
    ['smoking', 'alcohol', 'job', 'marriage', 'family', 'births', 'menses', 'diet', 'travel'].includes(name)
  )
    return 3
  // Facts in neither list count as part of the present illness, so a new fact lands here until it
  // is added above.
  return 1
}

/**
 * Must-ask points carry 82 of the 100 marks and optional ones 18. At shares of 0.75 and 0.25 that
 * is 61.5 + 4.5 = 66. Optional gaps are mentioned only once no must-ask point is missing, so that
 * the advice stays on what matters more.
 */
function completeness({ hit, missed, optionalHit, optionalMissed }: Inquiry): Judged {
  const asked = share(hit.length, hit.length + missed.length)
  const extra = share(optionalHit.length, optionalHit.length + optionalMissed.length)
  const names = listed(
    missed.map(({ label }) => label),
    4,
  )
  const more = listed(optionalMissed.map(({ label }) => label))
  return {
    name: '信息完整性',
    weight: 0.28,
    score: 100 * (0.82 * asked + 0.18 * extra),
    good: !hit.length
      ? []
      : [
          missed.length
            ? `必问要点问到 ${hit.length}/${hit.length + missed.length}：${listed(hit.map(({ label }) => label))}`
            : `${hit.length} 个必问要点全部问到`,
        ],
    missing: missed.length
      ? [[`漏了${names}`, `补问${names}`]]
      : optionalMissed.length
        ? [[`还可以问${more}`, `有余力再问${more}`]]
        : [],
  }
}

/** Where each line stood in that order, and how often one went back. */
export function courseOf({ exchanges }: Inquiry) {
  // An exchange gives one stage at most, taken from its first topic, with volunteered topics ahead
  // of asked ones. Exchanges without a topic leave no entry, so positions here aren't line
  // numbers.
  const stages = exchanges.flatMap(({ asked, volunteered }) => {
    const [first] = [...volunteered, ...asked]
    return first ? [stageOf(first)] : []
  })
  // A step back by one stage is allowed; only a fall of two or more counts. In 0, 1, 3, 1, 2 the
  // fall from 3 to 1 is the single jump, while 2 back to 1 would be none.
  const jumps = stages.filter((stage, index) => index > 0 && stage < (stages[index - 1] ?? 0) - 1).length
  return { stages, jumps }
}

function flow(inquiry: Inquiry): Judged {
  const { exchanges } = inquiry
  const { stages, jumps } = courseOf(inquiry)
  const crowded = exchanges.filter(({ lost }) => lost > 0).length
  const repeated = exchanges.reduce((sum, one) => sum + one.repeated, 0)
  // The open question may come as late as the third exchange, which leaves room for a greeting and
  // an introduction.
  const opened = exchanges.slice(0, 3).some(({ heard }) => heard.acts.includes('opening'))
  // Counts exchanges that had a topic, not lines, so small talk doesn't make an interview long
  // enough.
  const short = stages.length < 4
  // A short interview gets the remark about its length but none about the opening, though the
  // marks for the opening are deducted below all the same.
  const missing: Missing = [
    ...(short ? [['问得太少，还看不出思路', '多问几句，把病情问清楚再下结论'] as const] : []),
    ...(opened || short ? [] : [['开场没有先让病人自己说', '开场先用一句开放的问题，让病人自己说'] as const]),
    ...(jumps
      ? [[`有 ${jumps} 处问完后面的内容又跳回前面`, '按主诉、现病史、既往史、个人史的顺序问'] as const]
      : []),
    ...(crowded
      ? [[`有 ${crowded} 次一口气问得太多，病人没顾上全部回答`, '一次只问一两个问题'] as const]
      : []),
    ...(repeated ? [[`有 ${repeated} 个问题重复问了`, '听完回答再问，别重复提问'] as const] : []),
  ]
  // One jump and two crowded questions after a proper opening leave 98 - 9 - 14 = 75, which is
  // then scaled by how full the interview was.
  const marks = 98 - jumps * 9 - crowded * 7 - repeated * 5 - (opened ? 0 : 8) - (short ? 35 : 0)
  return {
    name: '问诊逻辑性',
    weight: 0.14,
    score: marks * fullness(exchanges.length),
    good: missing.length ? [] : ['由主诉到现病史、既往史和个人史，层次清楚'],
    missing,
  }
}

/**
 * Says both how a facet is named in the report and which facets can be reported as open; the order
 * here is the order in which open ones are listed. A facet without an entry still counts as asked
 * in accuracy, but isn't named.
 */
const SIDES: Partial<Record<Facet, string>> = {
  onset: '时间',
  pace: '缓急',
  trigger: '诱因',
  site: '部位',
  character: '性质',
  severity: '程度',
  radiation: '放射',
  pattern: '规律',
  worse: '加重因素',
  relief: '缓解因素',
  course: '变化',
  treatment: '已做的处理',
  colour: '颜色',
  amount: '量',
}

/** How closely the main complaint was followed up, and whether the trainee checked what he understood. */
function accuracy(file: CaseFile, { exchanges, missed }: Inquiry): Judged {
  // Keeps the facets asked about the main complaint, without their prefix: if the main complaint
  // is cough, cough.onset becomes onset. The set makes a repeated question count once.
  const asked = new Set(
    exchanges
      .flatMap((exchange) => exchange.asked)
      .flatMap((topic) => (topic.startsWith(`${file.main}.`) ? [topic.slice(file.main.length + 1)] : [])),
  )
  const names = [...asked].flatMap((side) => SIDES[side as Facet] ?? [])
  const summed = exchanges.some(({ heard }) => heard.acts.includes('summary'))
  // What is missing from the history as a whole was said there.
  const known = file.matters[file.main]
  // A side is reported as open only if the case has something to say about it and completeness
  // doesn't already list it as missed. If the main complaint has no object of details, nothing is
  // open.
  const open = (Object.keys(SIDES) as Facet[]).filter(
    (side) =>
      !asked.has(side) &&
      typeof known === 'object' &&
      side in known &&
      !missed.some(({ topics }) => topics.some((topic) => topic.endsWith(`.${side}`))),
  )
  // The parts are 44 for a full interview, 9 for each of up to five sides, and 11 for a summary:
  // 44 + 45 + 11 = 100. The remark about open sides stops at four asked, one before the marks do.
  return {
    name: '信息准确性',
    weight: 0.15,
    score: 44 * fullness(exchanges.length) + Math.min(asked.size, 5) * 9 + (summed ? 11 : 0),
    good: [
      ...(names.length ? [`主要症状追问了${listed(names, 4)}`] : []),
      ...(summed ? ['向病人复述核对过，信息可靠'] : []),
    ],
    missing: [
      ...(asked.size < 4 && open.length
        ? [
            [
              `主要症状的${listed(open.map((side) => SIDES[side] ?? ''))}没有追问`,
              `主要症状再追问${listed(open.map((side) => SIDES[side] ?? ''))}`,
            ] as const,
          ]
        : []),
      ...(summed ? [] : [['没有小结核对', '结束前用一两句话向病人复述核对'] as const]),
    ],
  }
}

function manners({ exchanges }: Inquiry, { emotion }: Patient): Judged {
  // True as soon as one exchange shows one of the acts, so each courtesy earns its marks once,
  // however often it is repeated.
  const did = (...acts: string[]) =>
    exchanges.some(({ heard }) => heard.acts.some((act) => acts.includes(act)))
  const comforted = did('comfort')
  const introduced = did('introduce')
  // Counted by exchange and costing 6 each, whereas rudeness costs 45 once.
  const unclear = exchanges.filter(({ notUnderstood }) => notUnderstood).length
  const rude = did('rude')
  return {
    name: '沟通与人文',
    weight: 0.1,
    score:
      58 * fullness(exchanges.length) +
      (did('greet') ? 6 : 0) +
      (introduced ? 9 : 0) +
      // Nobody has to soothe somebody who is calm.
      (comforted || emotion === 'calm' ? 14 : 0) +
      (did('order', 'admit', 'advise', 'treat', 'examine') ? 7 : 0) +
      (did('thanks', 'farewell', 'invite') ? 7 : 0) -
      unclear * 6 -
      (rude ? 45 : 0),
    good: [
      ...(comforted ? ['回应了病人的情绪'] : []),
      ...(introduced ? ['做了自我介绍'] : did('greet') ? ['先打了招呼'] : []),
    ],
    missing: [
      ...(rude ? [['对病人说了重话', '再着急也不能对病人说重话'] as const] : []),
      ...(comforted || emotion === 'calm'
        ? []
        : [['病人流露出担心时没有安抚', '病人担心的时候先回应一句'] as const]),
      ...(introduced ? [] : [['开场没有介绍自己', '开口先说自己是谁'] as const]),
      ...(unclear ? [[`${unclear} 次用了病人听不懂的术语`, '把术语换成病人听得懂的话'] as const] : []),
    ],
  }
}

/** What the examinations brought to light, in a few words each. */
export function found(exams: Encounter['exams']) {
  // An impression is cut at its first comma or full stop, so that only the leading finding
  // remains; without one the value is given with its unit, if it has any.
  const brief = ({ name, value, unit, impression }: Finding) =>
    impression ? impression.replace(/[，。].*/, '') : `${name} ${value}${unit ? ` ${unit}` : ''}`
  const items = exams.flatMap(({ payload }) => payload.items)
  // Drops values that merely count abnormal items, and abnormal items that have neither an
  // impression nor a reference range to explain them.
  const telling = items.filter(
    ({ abnormal, value, impression, ref_range }) =>
      abnormal && abnormal !== 'normal' && !/项异常/.test(value) && (impression || ref_range),
  )
  return telling.map(brief)
}

/**
 * The first key examination brings 28 marks and the share of all of them up to 72 more. Three of
 * four with one needless order give 28 + 54 - 8 = 74.
 */
function relevance(file: CaseFile, exams: Encounter['exams'], { hit, missed, needless }: Orders): Judged {
  const names = (list: typeof hit) => listed(list.map(({ name }) => name))
  const clues = found(exams)
  return {
    name: '临床关联性',
    weight: 0.18,
    score: (hit.length ? 28 : 0) + 72 * share(hit.length, file.keyExams.length) - needless.length * 8,
    good: [
      ...(hit.length ? [`关键检查开到了${missed.length ? names(hit) : `全部 ${hit.length} 项`}`] : []),
      ...(clues.length ? [`查到了${listed(clues, 2)}`] : []),
    ],
    missing: [
      ...(missed.length ? [[`关键检查漏了${names(missed)}`, `补做${names(missed)}`] as const] : []),
      ...(needless.length
        ? [[`${names(needless)}与病情关系不大`, `开${names(needless)}之前，先想想要回答什么问题`] as const]
        : []),
    ],
  }
}

/**
 * A right diagnosis gets 90 plus 10 times the share of key examinations done, so a lucky guess
 * stays at 90 and half of the tests make 95. One that belongs to the differential gets 50, another
 * 0, both with the first two test labels of the case as clues.
 */
function conclusion(file: CaseFile, text: string, tested: number): Judged {
  const verdict = judged(file, text)
  const side = { name: '诊断准确性', weight: 0.15 }
  if (verdict === 'right') return { ...side, score: 90 + 10 * tested, good: [`诊断正确：${text}`] }
  const clues = listed(
    file.care.tests.map(([label]) => label),
    2,
  )
  const finding =
    verdict === 'near' ? `${text}是需要鉴别的病，参考诊断是${file.disease}` : `参考诊断是${file.disease}`
  return {
    ...side,
    score: verdict === 'near' ? 50 : 0,
    missing: [[finding, `回头看看这些线索：${clues}`]],
  }
}

/** Where the trainee asks, examines and draws conclusions. */
export function scoreInterview(encounter: Encounter): EvaluationData {
  const { file, patient, lines, exams, diagnosis } = encounter
  const inquiry = inquire(file, patient, lines, true)
  const orders = reviewOrders(file, exams)
  const asked = share(inquiry.hit.length, file.mustAsk.length)
  const tested = share(orders.hit.length, file.keyExams.length)
  // Without a diagnosis this stays falsy, so nobody fails for giving none. It uses the same
  // verdict as conclusion, so zero marks there and the cap on the total come together.
  const wrong = diagnosis && judged(file, diagnosis.text) === 'wrong'
  // The order of these sides matters: the report picks its strengths and advice in turns from side
  // to side and keeps six, so earlier sides are named first. Without a diagnosis that side is left
  // out, not scored as zero.
  return {
    ...reported(
      {
        information_completeness: completeness(inquiry),
        information_accuracy: accuracy(file, inquiry),
        logical_flow: flow(inquiry),
        clinical_relevance: relevance(file, exams, orders),
        ...(diagnosis ? { diagnosis_accuracy: conclusion(file, diagnosis.text, tested) } : {}),
        communication: manners(inquiry, patient),
      },
      wrong ? [{ why: '诊断错误', advice: '把阳性发现列出来，再逐个对照鉴别诊断。' }] : [],
    ),
    ...(diagnosis ? { user_diagnosis: diagnosis.text, diagnosis_correct: diagnosis.correct } : {}),
    examination_review: {
      has_checklist: true,
      key_hit: orders.hit.length,
      key_total: file.keyExams.length,
      coverage: tested,
      missed_key: orders.missed,
      over_ordered: orders.needless,
    },
    inquiry_review: {
      has_checklist: true,
      key_hit: inquiry.hit.length,
      key_total: file.mustAsk.length,
      coverage: asked,
      missed_key: inquiry.missed.map(({ label }) => label),
      missed_optional: inquiry.optionalMissed.map(({ label }) => label),
    },
  }
}

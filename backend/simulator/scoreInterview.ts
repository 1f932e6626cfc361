import type { CaseFile, Patient } from './case'
import { inquire, reviewOrders, type Inquiry, type Orders } from './coverage'
import {
  fullness,
  listed,
  points,
  share,
  summed,
  type Dimension,
  type Encounter,
  type EvaluationData,
} from './marks'
import { isSymptom } from './symptoms'
import { isFact } from './topics'

/** Complaint, course, earlier illnesses, habits and family: the order of a good history. */
function stageOf(topic: string) {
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
  return 1
}

function flow({ exchanges }: Inquiry): Dimension {
  const stages = exchanges.flatMap(({ asked, volunteered }) => {
    const [first] = [...volunteered, ...asked]
    return first ? [stageOf(first)] : []
  })
  const jumps = stages.filter((stage, index) => index > 0 && stage < (stages[index - 1] ?? 0) - 1).length
  const crowded = exchanges.filter(({ lost }) => lost > 0).length
  const repeated = exchanges.reduce((sum, one) => sum + one.repeated, 0)
  const opened = exchanges.slice(0, 3).some(({ heard }) => heard.acts.includes('opening'))
  const short = stages.length < 4 ? 35 : 0
  const narrow = !short && !stages.some((stage) => stage > 1)
  const marks = 96 - jumps * 9 - crowded * 7 - repeated * 5 - (opened ? 0 : 8) - short - (narrow ? 15 : 0)
  const score = points(marks * fullness(exchanges.length))
  const remarks = [
    ...(short ? ['问得太少，还看不出思路'] : []),
    ...(narrow ? ['只问了现病史，没有问到既往史和个人史'] : []),
    ...(opened ? [] : ['开场没有先用开放式问题让病人自己说']),
    ...(jumps ? [`有 ${jumps} 处问完后面的内容又跳回前面`] : []),
    ...(crowded ? [`有 ${crowded} 次一口气问得太多，病人没顾上全部回答`] : []),
    ...(repeated ? [`有 ${repeated} 个问题重复问了`] : []),
  ]
  return {
    score,
    comment: remarks.length ? `${remarks.join('；')}。` : '由主诉到现病史、既往史和个人史，层次清楚。',
  }
}

function accuracy(file: CaseFile, { exchanges }: Inquiry): Dimension {
  const sides = new Set(
    exchanges.flatMap(({ asked }) => asked).filter((topic) => topic.startsWith(`${file.main}.`)),
  )
  const summed = exchanges.some(({ heard }) => heard.acts.includes('summary'))
  const unclear = exchanges.filter(({ notUnderstood }) => notUnderstood).length
  const score = points(
    42 * fullness(exchanges.length) + Math.min(sides.size, 5) * 9 + (summed ? 13 : 0) - unclear * 6,
  )
  const remarks = [
    sides.size >= 4
      ? '主要症状的时间、部位、性质等追问得细'
      : `主要症状${sides.size ? `只追问了 ${sides.size} 个方面` : '还没有追问'}，还可以问部位、性质、加重和缓解因素`,
    summed ? '最后向病人复述核对，信息可靠' : '没有向病人小结核对',
  ]
  return { score, comment: `${remarks.join('；')}。` }
}

function manners({ exchanges }: Inquiry, { emotion }: Patient): Dimension {
  const did = (...acts: string[]) =>
    exchanges.some(({ heard }) => heard.acts.some((act) => acts.includes(act)))
  const comforted = did('comfort')
  // Nobody has to soothe somebody who is calm.
  const kind = comforted || emotion === 'calm'
  const introduced = did('introduce')
  const explained = did('order', 'admit', 'advise', 'treat', 'examine')
  const unclear = exchanges.filter(({ notUnderstood }) => notUnderstood).length
  const score = points(
    56 * fullness(exchanges.length) +
      (did('greet') ? 6 : 0) +
      (introduced ? 9 : 0) +
      (kind ? 15 : 0) +
      (explained ? 9 : 0) +
      (did('thanks', 'farewell', 'invite') ? 7 : 0) -
      unclear * 6 -
      (did('rude') ? 45 : 0),
  )
  const remarks = [
    comforted ? '回应了病人的情绪' : kind ? '语气平和' : '病人流露出担心时没有安抚',
    introduced ? '做了自我介绍' : '开场没有介绍自己',
    ...(unclear ? [`${unclear} 次用了病人听不懂的术语`] : []),
  ]
  return { score, comment: `${remarks.join('；')}。` }
}

/** The findings that tell the illness apart. */
function clues({ care, findings }: CaseFile) {
  const seen = Object.values(findings.imaging).flatMap(({ impression }) => impression ?? [])
  const told = care?.tests.map(([label]) => label) ?? seen.map((text) => text.replace(/。$/, ''))
  return listed(told.length ? told : Object.values(findings.physical), 2)
}

function relevance(file: CaseFile, { hit, missed, needless }: Orders): Dimension {
  const score = points(
    (hit.length ? 28 : 0) + 72 * share(hit.length, file.keyExams.length) - needless.length * 8,
  )
  const remarks = [
    missed.length ? `关键检查漏了${listed(missed.map(({ name }) => name))}` : '关键检查齐全',
    ...(needless.length ? [`${listed(needless.map(({ name }) => name))}与病情关系不大`] : []),
  ]
  return { score, comment: `${remarks.join('；')}。` }
}

/** Where the trainee asks, examines and draws conclusions. */
export function scoreInterview(encounter: Encounter): EvaluationData {
  const { file, patient, lines, exams, diagnosis } = encounter
  const inquiry = inquire(file, patient, lines, true)
  const orders = reviewOrders(file, exams)
  const asked = share(inquiry.hit.length, file.mustAsk.length)
  const extra = share(inquiry.optionalHit.length, file.optional.length)
  const tested = share(orders.hit.length, file.keyExams.length)
  const missed = inquiry.missed.map(({ label }) => label)

  const dimensions: Record<string, Dimension & { name: string; weight: number }> = {
    information_completeness: {
      name: '信息完整性',
      weight: 0.28,
      score: points(100 * (file.optional.length ? 0.82 * asked + 0.18 * extra : asked)),
      comment: `必问要点问到 ${inquiry.hit.length}/${file.mustAsk.length}${missed.length ? `，漏了${listed(missed)}` : '，没有遗漏'}。`,
    },
    information_accuracy: { name: '信息准确性', weight: 0.15, ...accuracy(file, inquiry) },
    logical_flow: { name: '问诊逻辑性', weight: 0.14, ...flow(inquiry) },
    clinical_relevance: { name: '临床关联性', weight: 0.18, ...relevance(file, orders) },
    diagnosis_accuracy: diagnosis
      ? {
          name: '诊断准确性',
          weight: 0.15,
          score: diagnosis.correct ? points(88 + 12 * tested) : points(20 + 30 * asked),
          comment: diagnosis.correct
            ? '诊断与参考答案一致。'
            : `参考诊断是${file.disease}，回头看看这些线索：${clues(file)}。`,
        }
      : {
          name: '诊断依据',
          weight: 0.15,
          score: points(100 * (0.5 * asked + 0.5 * tested)),
          comment:
            tested > 0.7 && asked > 0.7
              ? '病史和检查足以支持诊断。'
              : '支持诊断的证据还不够，病史或关键检查有缺口。',
        },
    communication: { name: '沟通与人文', weight: 0.1, ...manners(inquiry, patient) },
  }

  const strengths = [
    ...(asked >= 0.85 ? ['病史采集全面，关键线索基本都问到了'] : []),
    ...(inquiry.hit.length && asked < 0.85
      ? [`主动问到了${listed(inquiry.hit.map(({ label }) => label))}`]
      : []),
    ...(orders.hit.length >= 3 ? [`检查有的放矢：${listed(orders.hit.map(({ name }) => name))}`] : []),
    ...((dimensions.communication?.score ?? 0) >= 80 ? ['态度温和，能照顾病人的情绪'] : []),
    ...(diagnosis?.correct ? ['在病种保密的情况下作出了正确诊断'] : []),
  ]
  const issues = [
    ...(missed.length ? [`补问${listed(missed)}`] : []),
    ...(orders.missed.length ? [`补做${listed(orders.missed.map(({ name }) => name))}`] : []),
    ...(orders.needless.length
      ? [`${listed(orders.needless.map(({ name }) => name))}没有明确指征，开单前先想想要回答什么问题`]
      : []),
    ...((dimensions.communication?.score ?? 0) < 75
      ? ['多照顾病人的感受：打招呼、介绍自己，担心的时候回应一句']
      : []),
    ...((dimensions.logical_flow?.score ?? 0) < 75
      ? ['按主诉、现病史、既往史、个人史的顺序问，一次只问一两个问题']
      : []),
    ...(diagnosis && !diagnosis.correct ? ['把阳性发现列出来，再逐个对照鉴别诊断'] : []),
  ]
  return {
    ...summed(dimensions),
    strengths: strengths.length ? strengths.slice(0, 4) : ['完成了一次接诊，迈出了第一步'],
    key_issues: issues.slice(0, 4),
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
      missed_key: missed,
      missed_optional: inquiry.optionalMissed.map(({ label }) => label),
    },
  }
}

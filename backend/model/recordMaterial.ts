/*
 * Turns an encounter into the pieces that documents about it should contain. `materialOf` picks
 * one of three readers by scenario: an interview is compared with the points and examinations of
 * the case, an emergency with its orders, any other talk with the items of its script. The course
 * of a stay and the diagnosis are added after that. Pieces with an empty text stay in the list,
 * because drafting reports them as gaps and grading decides from them what the document owes.
 */
import type { CaseFile, ExamType, Patient, Point, Told } from '../simulator/case'
import { meet } from '../simulator/counterpart'
import { inquire } from '../simulator/coverage'
import { ANALYTES, isAnalyte, PANELS } from '../simulator/labs'
import { recall } from '../simulator/recall'
import type { ExamMessage } from '../simulator/results'
import { attend } from '../simulator/rescue'
import { isIntake } from '../simulator/scenarios'
import { isSymptom } from '../simulator/symptoms'
import { isFact, type Facet, type Topic } from '../simulator/topics'
import { echoes } from '../simulator/wording'
import { caseOf, examsOf, linesOf, patientOf, type Consultation } from './consultations'
import type { Part } from './docTypes'
import { writtenWords } from './writtenWords'

/** One thing that a document about an encounter should say. */
export interface Piece {
  /**
   * Links the piece to the fields whose `of` names the same part.
   */
  part: Part
  element: string
  /** Any of them shows that it was written. */
  keywords: string[]
  /** What the encounter brought about it; nothing when it wasn't asked, done or told. */
  text: string
  /** Only known to whoever asked or examined; nobody else can write it. */
  learnt?: true
}

/** A hidden illness is told with the verdict; whoever lets the talk run out never hears it. */
export const isHidden = ({ disease_mode, status }: Consultation) =>
  disease_mode === 'blind' && status !== 'ended'

/**
 * Applied from top to bottom, each rule to the result of the one before. "没发烧" has to be replaced
 * before "发烧", and "我爸" before the bare "我" is deleted. "我爸昨晚胸口疼" becomes "父亲昨晚胸痛".
 */
const SPOKEN: ReadonlyArray<readonly [RegExp, string]> = [
  [/（[^）]*）/g, ''],
  [/^(唉|哎|嗯|啊|哦|对对?|是|那个|倒|反正)[，。？！…]+/, ''],
  [/拉肚子/g, '腹泻'],
  [/没(有)?发烧/g, '无发热'],
  [/发(高|低)烧|发烧/g, '发热'],
  [/胸口(疼|痛)/g, '胸痛'],
  [/肚子(疼|痛)/g, '腹痛'],
  [/头疼/g, '头痛'],
  [/疼/g, '痛'],
  [/退烧/g, '退热'],
  [/我(爸|爸爸)/g, '父亲'],
  [/我(妈|妈妈)/g, '母亲'],
  [/我?老伴|我(爱人|家那口子)/g, '配偶'],
  [/我|自己|[吧呢啊呀嘛哦]$/g, ''],
  [/大夫|医生/g, ''],
]
/** What a patient said, nearer to the language of documents. */
const onPaper = (text = '') =>
  SPOKEN.reduce(
    (written, [spoken, formal]) => written.replace(spoken, formal),
    text.replace(/[。！？…]+$/, ''),
  )
    .replace(/^[，、]+/, '')
    .trim()

const PARTS: Partial<Record<Topic, Part>> = {
  family: '家族史',
  job: '个人史',
  smoking: '个人史',
  alcohol: '个人史',
  diet: '个人史',
  exercise: '个人史',
  travel: '个人史',
  marriage: '月经婚育史',
  births: '月经婚育史',
  menses: '月经婚育史',
  pregnancy: '月经婚育史',
  sex: '月经婚育史',
}
/**
 * `partOf` keeps these in the present illness even where `isFact` holds for them.
 */
const OWN: ReadonlySet<string> = new Set([
  'before',
  'meal',
  'appetite',
  'stool',
  'urine',
  'sleep',
  'contact',
  'mood',
])

/**
 * Only the first topic of a point decides, by its name before the dot. PARTS goes first, so
 * "smoking" lands in 个人史; of the rest, facts outside OWN go to 既往史 and everything else to 现病史.
 */
function partOf({ topics: [first = ''] }: Point): Part {
  const name = first.split('.')[0] as Topic
  return PARTS[name] ?? (isFact(name) && !OWN.has(name) ? '既往史' : '现病史')
}

/**
 * When one of these is absent, `answered` may write it as "否认…史", the usual form for a history.
 */
const DENIED: ReadonlySet<Topic> = new Set<Topic>(
  'surgery allergy infection smoking alcohol medication stones hypertension diabetes heart stroke thyroid injury'.split(
    ' ',
  ) as Topic[],
)

/** "起病时间：三天前的晚上" or "无呕血" out of what the patient knows about a point. */
function answered(file: CaseFile, patient: Patient, { label, topics }: Pick<Point, 'label' | 'topics'>) {
  const told: string[] = []
  const absent: string[] = []
  for (const topic of topics) {
    // A topic reads "name.side". An empty name, as in ".onset", means the main symptom of the
    // case.
    const [name, side] = topic.split('.') as [Topic | '', Facet | undefined]
    const memory = recall(file, patient, name || file.main, side)
    const [word] = writtenWords(name)
    // The short "无…" is only for a symptom asked about as a whole. With a side, or without a
    // written word for the topic, the patient's own answer is used further down.
    if (memory.absent && word && !side && isSymptom(name)) absent.push(`无${word}`)
    else if (memory.absent && word && DENIED.has(name as Topic)) absent.push(`否认${word}史`)
    else {
      // A vague memory gives no text. If nothing else is known about the point, the result is
      // empty and the piece looks as if it had never been asked.
      const text = memory.vague ? '' : onPaper(memory.answer[0])
      if (text && !echoes(text, told.join('，'))) told.push(text)
    }
  }
  // At most two answers are kept, under the label without its brackets; the denials follow, each
  // once.
  return [
    told.length ? `${label.replace(/（.*）/, '')}：${told.slice(0, 2).join('，')}` : '',
    ...new Set(absent),
  ]
    .filter(Boolean)
    .join('，')
}

/** "既往" alone says nothing of a pelvic inflammation. */
function pointWords({ label, topics }: Pick<Point, 'label' | 'topics'>) {
  // The two broad topics count only when the point has no others.
  const exact = topics.filter((topic) => topic !== 'past' && topic !== 'before')
  // Short names are dropped as too general: "手术和药物过敏史" adds only "药物过敏".
  const named = label.replace(/（.*）|史$/g, '').split(/[、和及]/)
  return [
    ...(exact.length ? exact : topics).flatMap(writtenWords),
    ...named.filter((word) => word.length > 2),
  ]
}

/**
 * With the g flag `match` lists every sign in a finding, and each becomes a keyword of that
 * examination.
 */
const SIGNS =
  /压痛|反跳痛|叩痛|叩击痛|啰音|哮鸣音|呼吸音|肠鸣音|杂音|浊音|鼓音|水肿|黄染|苍白|肿大|肿胀|包块|皮疹|疱疹|水疱|风团|瘀点|瘀斑|畸形|充血|突眼|肌力|瞳孔|眼压|阳性|阴性/g
const BODY: Record<string, string[]> = {
  体温: ['℃'],
  脉搏: ['心率', '次/分'],
  血压: ['BP', 'mmHg'],
  指脉氧饱和度: ['血氧', 'SpO'],
}

/** Words by which a document names an examination or its result. */
function examWords(file: CaseFile, type: ExamType, name: string) {
  if (type === 'physical')
    return [name, ...(BODY[name] ?? []), ...(file.findings.physical[name]?.match(SIGNS) ?? [])]
  // Cutting off the region lets "腹部CT" be recognised by "CT" as well.
  if (type === 'imaging')
    return [
      name,
      ...name.split(/^(?:胸部|腹部|头颅|泌尿系|妇科)/).filter(Boolean),
      ...(name === '胸部X线' ? ['胸片'] : []),
    ]
  // For a panel the names of its values count too. Ids and names of a single character are left
  // out, since they would turn up in almost any text.
  const values = PANELS[name] ?? []
  return [
    name,
    ...values.flatMap((id) =>
      isAnalyte(id) ? [id, ANALYTES[id].name].filter((word) => word.length > 1) : [id],
    ),
  ]
}

const MARKS: Record<string, string> = { high: '↑', low: '↓' }

/** What an examination found, in one line; of a panel only what is out of range. */
function found(exams: readonly ExamMessage[], name: string) {
  // The first message in which the examination was ordered is used; without one the text is empty,
  // which means not done.
  const message = exams.find(({ payload }) => payload.ordered.includes(name))
  if (!message) return ''
  const { items, type } = message.payload
  const from = items.findIndex((item) => item.name === name)
  const head = items[from]
  if (!head) return ''
  // Anything but a panel reported as abnormal is told by its own line alone.
  if (type !== 'lab' || !head.value.endsWith('异常'))
    return `${name}：${head.value}${head.unit ?? ''}${MARKS[head.abnormal ?? ''] ?? ''}`.replace(/。$/, '')
  const own = PANELS[name]?.length ?? 0
  // The values of a panel must stand right after its heading, as many as PANELS lists. With the
  // heading at 3 and five values, places 4 to 8 are read, and the next panel stays out.
  const off = items.slice(from + 1, from + 1 + own).filter(({ abnormal }) => abnormal !== 'normal')
  const told = off.map(
    (item) => `${item.name} ${item.value}${item.unit ?? ''}${MARKS[item.abnormal ?? ''] ?? ''}`,
  )
  return `${name}：${told.join('，') || '未见异常'}`
}

/** The plain words in an expression that recognises something said. */
const plainWords = (source: string) =>
  [...new Set(source.replace(/\(\?[!=<][^)]*\)|\\./g, '|').match(/[一-鿿]{2,}|[A-Z]{2,}/g) ?? [])].slice(
    0,
    40,
  )
/**
 * The label counts beside the words of its expression. Lookarounds are cut out first, so
 * "补液(?!盐)|输液" yields "补液" and "输液" but not the excluded "盐".
 */
const wordsOf = (of: readonly Told[]) => of.flatMap(([label, words]) => [label, ...plainWords(words)])

/**
 * Durations and opening adverbs are cut away, because a document may word them differently: "反复胸痛
 * 3 天，加重 1 小时" leaves "胸痛" and "加重".
 */
const complaintWords = ({ main, complaint }: CaseFile) => [
  ...writtenWords(main),
  ...complaint
    .split(/[，、]/)
    .map((text) => text.replace(/ ?(半|\d).*$/, '').replace(/^(反复|突发|间断|阵发性)/, '')),
]

/** The trainee asked, examined and ordered. */
function interview(one: Consultation, file: CaseFile, patient: Patient): Piece[] {
  const { hit, optionalHit, exchanges } = inquire(file, patient, linesOf(one))
  const asked = [...hit, ...optionalHit]
  // The onset is expected in every history. Where the case doesn't list it, a point with an empty
  // `ask` is put in front.
  const points = file.mustAsk.some(({ topics }) => topics.includes('.onset'))
    ? file.mustAsk
    : [{ label: '起病时间', topics: ['.onset'], ask: '' }, ...file.mustAsk]
  // The added point is unknown to `inquire` and can't be among its hits, so any side ending in
  // ".onset", asked or volunteered, counts for it.
  const known = exchanges.some(({ asked: sides, volunteered }) =>
    [...sides, ...volunteered].some((side) => side.endsWith('.onset')),
  )
  const exams = examsOf(one)
  // Required points and key examinations appear even if they were missed, with an empty text;
  // optional points appear only once they were hit. Key examinations come first, so an ordered one
  // isn't listed twice. Differential and treatment never get a text here and aren't marked as
  // learnt, so the writer still owes them.
  return [
    {
      part: '主诉',
      element: '主要症状',
      keywords: complaintWords(file),
      text: exchanges.length ? file.complaint.replace(/ /g, '') : '',
    },
    ...[...points, ...optionalHit].map((point): Piece => {
      const told = asked.includes(point) || (!point.ask && known)
      return {
        part: partOf(point),
        element: point.label,
        keywords: pointWords(point),
        text: told ? answered(file, patient, point) : '',
        learnt: true,
      }
    }),
    ...[...file.keyExams, ...ordered(exams)]
      .filter(({ name }, index, all) => all.findIndex((other) => other.name === name) === index)
      .map(({ type, name }): Piece => ({
        part: type === 'physical' ? '体格检查' : '辅助检查',
        element: name,
        keywords: examWords(file, type, name),
        text: found(exams, name),
        learnt: true,
      })),
    { part: '鉴别诊断', element: '鉴别诊断', keywords: wordsOf(file.care.against), text: '' },
    { part: '治疗', element: '治疗方案', keywords: wordsOf(file.care.treatment), text: '' },
  ]
}
const ordered = (exams: readonly ExamMessage[]) =>
  exams.flatMap(({ payload: { type, ordered: names } }) => names.map((name) => ({ type, name })))

/**
 * From the labels of script items to parts. Several labels may share a part; an item whose label
 * isn't listed gives no piece.
 */
const SCRIPTED: Record<string, Part> = {
  主诉和病程: '主诉',
  病例特点: '主诉',
  阳性体征: '体格检查',
  检查结果: '辅助检查',
  支持证据: '辅助检查',
  鉴别诊断: '鉴别诊断',
  治疗方案: '治疗',
  已做的治疗: '治疗',
  今天的处理: '治疗',
  观察重点: '观察',
  难点和风险: '观察',
  可能的变化和应对: '观察',
  会诊目的: '会诊目的',
  目前生命体征: '生命体征',
  待办和待回报的结果: '待办',
  家属沟通: '家属沟通',
  用通俗的话解释病情: '病情解释',
  说明为什么要做: '必要性',
  说明怎么做: '操作过程',
  讲明风险: '风险',
  替代方案: '替代方案',
  确认理解和签字: '签字',
  出院带药: '出院带药',
  用药的量和时间: '出院带药',
  饮食和活动: '出院指导',
  什么情况要马上回来: '警示症状',
  复诊时间: '复诊',
  手术名称: '手术名称',
  麻醉和体位: '麻醉',
  术中所见: '术中所见',
  主要步骤: '手术步骤',
  出血量: '出血和标本',
  标本和清点: '出血和标本',
}

/** Words that show a part in a document, as this case knows it. */
function caseWords({ care, disease }: CaseFile): Partial<Record<Part, readonly Told[]>> {
  const { operation, home } = care
  // The empty second half adds nothing in `wordsOf`, so only the word itself becomes a keyword.
  const words = (...some: string[]): Told[] => some.map((word) => [word, ''])
  return {
    体格检查: care.signs,
    辅助检查: care.tests,
    鉴别诊断: care.against,
    治疗: care.treatment,
    观察: [...care.watch, ...words('监测', '警惕', '复查')],
    会诊目的: [care.colleague.purpose, ...words('请协助', '会诊')],
    生命体征: words('体温', '血压', '心率', '脉搏', '血氧'),
    待办: words('复查', '待回报', '结果未回', '明晨', '明日'),
    家属沟通: words('家属'),
    病情解释: words(disease),
    必要性: words('否则', '不手术', '不治疗', '危险', '需要', '避免'),
    操作过程: operation.steps,
    风险: operation.risks,
    替代方案: [operation.instead],
    签字: words('同意', '签字', '理解'),
    出院带药: [home.drugs],
    出院指导: [home.living],
    警示症状: [home.alarm],
    复诊: [home.visit],
    手术名称: words(operation.name),
    麻醉: words('麻醉', '全麻', '局麻', '体位', '仰卧'),
    术中所见: operation.seen,
    手术步骤: operation.steps,
    出血和标本: words('出血', '标本', '清点', '病理'),
  }
}

/** The trainee reported or explained: what was said is what there is. */
function reported(one: Consultation, file: CaseFile, patient: Patient): Piece[] {
  const lines = linesOf(one).map(({ content }) => content)
  // The greeting is removed and the end marks are dropped, which leaves the particle of a question
  // as the last character for the test below.
  const sentences = lines.flatMap(
    (line) => line.replace(/^(各位)?(老师|您)好，/, '').match(/[^。！？!?\n]+/g) ?? [],
  )
  const talk = meet(file, patient, one.scenario_type, lines)
  const words = caseWords(file)
  return (talk?.script.items ?? []).flatMap(({ label }): Piece[] => {
    const part = SCRIPTED[label]
    if (!part) return []
    const clauses = talk?.texts.get(label) ?? []
    // Questions don't count as telling. The sentence is compared in NFKC form, where full-width
    // letters and digits become half-width, so the clauses must be in that form too. One sentence
    // may serve several items.
    const told = sentences.filter(
      (text) => !/[吗呢]$/.test(text) && clauses.some((clause) => text.normalize('NFKC').includes(clause)),
    )
    const keywords = part === '主诉' ? complaintWords(file) : wordsOf(words[part] ?? [])
    return [{ part, element: label, keywords, text: told.join('；') }]
  })
}

/** The trainee gave orders; each stands with its minute. */
function rescued(one: Consultation, file: CaseFile, patient: Patient): Piece[] {
  const lines = one.chat_history.filter(({ sender }) => sender === 'doctor')
  // Only the doctor's lines go in, and the turns are read by the same index as `lines`; filtering
  // one without the other would give orders the wrong minute.
  const turns = attend(
    file,
    patient,
    lines.map(({ content }) => content),
  )
  // Hours and minutes in the time zone of the server, such as "14:05".
  const clock = (time = '') => new Date(time).toTimeString().slice(0, 5)
  return [
    {
      part: '现场情况',
      element: '发病时的情况',
      keywords: ['意识', '神志', '呼之', '面色', '血压', '心率', '脉搏', '呼吸', '血氧'],
      text: one.chat_history[0]?.content ?? '',
    },
    ...file.rescue.orders.map(([label, words]): Piece => {
      // The first turn that contains the order sets its time. If there is none, the index -1 finds
      // no line and the text stays empty.
      const at = turns.findIndex(({ told }) => told.includes(label))
      const line = lines[at]
      return {
        part: '抢救医嘱',
        element: label,
        keywords: [label, ...plainWords(words)],
        text: line ? `${clock(line.timestamp)} ${line.content.replace(/[。！]+$/, '')}` : '',
      }
    }),
  ]
}

/** What lay ready on paper before somebody was told to go home. */
function stay({ scenario_briefing: briefing }: Consultation): Piece[] {
  const story = briefing?.sections.find(({ name }) => name === '住院经过')?.content
  if (!story) return []
  // The phrase parts treatment from outcome and is itself lost: "因肺炎入院，经治疗后体温正常" gives
  // "因肺炎入院，给予治疗" and "体温正常". Without the phrase the outcome is empty and shows as a gap.
  const [before = '', after = ''] = story.split('经治疗后')
  return [
    {
      part: '住院经过',
      element: '治疗经过',
      keywords: ['治疗', '予', '手术', '行'],
      text: `${before}给予治疗`,
    },
    {
      part: '出院情况',
      element: '出院时情况',
      keywords: ['好转', '缓解', '消失', '体温', '愈合'],
      text: after,
    },
  ]
}

/** Everything that documents about this encounter should say, in the order of a history. */
export function materialOf(one: Consultation): Piece[] {
  const [file, patient] = [caseOf(one), patientOf(one)]
  const pieces = isIntake(one.scenario_type)
    ? interview(one, file, patient)
    : one.scenario_type === 'emergency'
      ? rescued(one, file, patient)
      : reported(one, file, patient)
  const diagnosis: Piece = {
    part: '诊断',
    element: '诊断',
    keywords: [file.disease, ...file.also],
    text: file.disease,
  }
  // While the illness is hidden the piece is left out altogether, since even its keywords would
  // give the name away.
  return [...pieces, ...stay(one), ...(isHidden(one) ? [] : [diagnosis])]
}
